/*
 * Gathers who can receive a message in each map and who sends one, from scenes, level scripts and
 * other sources, and at the end compares both. Receivers are kept by map, event and ID. Messages
 * wait in a list, because their receiver may come from a source that is read later, so Check
 * belongs after the last Add. What can be judged at once goes to the mistakes while reading; IDs
 * of table rows and positions are handed on to References and Places, which have checks of their
 * own.
 */
#include "sample/checks/Levels.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/core/Node.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MobSpawnTrigger.h"

#include <algorithm>

namespace sample {

using engine::Json;

namespace {

/// Arguments that name rows; the event's name counts as the first word.
constexpr struct {
    EventDefine event;
    // Counted after the text is split: in "PlayQTE(1,2,7)" word 3 is 7.
    std::size_t word;
    const char* table;
} Targets[] = {
    {EventDefine::Story, 1, "StoryConfig.StoryIdList"},
    {EventDefine::Story, 2, "StoryConfig.StoryIdList"},
    {EventDefine::Mission_Chat, 1, "ChatStoryConfig.dataList"},
    {EventDefine::Chat_TXT_Delay, 1, "ChatStoryConfig.dataList"},
    {EventDefine::Chatbubble_TXT_Delay, 1, "ChatStoryConfig.dataList"},
    {EventDefine::CreatMonsterRoundRole, 2, "RoleBaseConfig.dataList"},
    {EventDefine::AI, 2, "AIConfigX.data"}, // numbers below 0 name no row, but switch the will off and on
    {EventDefine::PlayQTE, 3, "QTEConfig.data"},
    {EventDefine::PlayQTE, 4, "QTEConfig.data"},
    {EventDefine::PlayQTE, 5, "QTEConfig.data"},
    {EventDefine::AddBuff, 2, "BuffDataConfig.data"},
    {EventDefine::RoleUseSkill, 2, "SkillConfig.baseData"},
};

/// Calls with each text in members that hold messages.
template<class F>
void EachMessage(const Json& json, F&& visit, bool isMessage = false) {
    if (json.is_object()) {
        for (const auto& [name, member] : json.items()) {
            const std::string lower = base::ToLower(name);
            // The nearest name decides, and a list hands it on to its elements: the texts in
            // "endMsg": ["..."] are visited, the one in "message": {"title": "..."} is not.
            EachMessage(member, visit, lower.find("message") != std::string::npos || lower.ends_with("msg"));
        }
    } else if (json.is_array()) {
        for (const Json& element : json) EachMessage(element, visit, isMessage);
    } else if (isMessage && json.is_string()) {
        visit(json.get<std::string>());
    }
}

/// Whether a checkpoint of that kind can be made with the row.
bool Fits(const base::ClassInfo& kind, const base::ClassInfo& row) {
    // Tries it out: a checkpoint on a node of its own gets a freshly made row and is asked for it,
    // and a base::Error means no. The static_cast relies on the caller having checked the kind.
    // The node is destroyed after either answer, so that the trial leaves none behind.
    engine::Node* node = engine::Node::Create("Checkpoint");
    auto* checkpoint = static_cast<CheckpointBase*>(node->Add(kind));
    const std::shared_ptr<void> data = row.Create();
    bool fits = true;
    try {
        checkpoint->SetData(base::ObjectRef(data.get(), &row, {}, data).AsShared<CheckpointConfigItem>());
        checkpoint->GetData();
    } catch (const base::Error&) {
        fits = false;
    }
    engine::DestroyNow(node);
    return fits;
}

} // namespace

// Notes the classes of all components on the node, since any of them may take the operation. Of
// two objects with one ID the first stays the receiver, and the second is told as a mistake. ID 0
// means none and is passed over.
template<class T>
void Levels::AddReceivers(const std::string& file, int map, EventDefine event, const engine::Node& scene) {
    for (const T* object : scene.AllBelow<T>(true)) {
        if (object->ID == 0) continue;
        Receiver receiver{object->GetNode()->Name(), {}};
        for (const engine::Component* component : object->GetNode()->Components())
            receiver.classes.push_back(base::ClassRegistry::OfType(typeid(*component)));
        const auto [first, isNew] = maps_[map].try_emplace({event, object->ID}, receiver);
        if (!isNew)
            mistakes_.Add(file,
                          base::Format("{0} has the ID {1} of {2}", receiver.name, object->ID, first->second.name));
    }
}

void Levels::AddScene(const std::string& file, int map, const engine::Node& scene) {
    AddReceivers<SceneObject>(file, map, EventDefine::SceneObject, scene);
    // Kept under another event, so a MarkSceneObject may have the same ID as a SceneObject.
    AddReceivers<MarkSceneObject>(file, map, EventDefine::MarkObj, scene);
    for (const MobSpawnTrigger* spawner : scene.AllBelow<MobSpawnTrigger>(true)) CheckSpawner(file, map, *spawner);
}

void Levels::CheckSpawner(const std::string& file, int map, const MobSpawnTrigger& spawner) {
    const std::string& name = spawner.GetNode()->Name();
    const auto& points = spawner.GetNode()->Children();
    if (spawner.MobRoles.empty()) mistakes_.Add(file, name + ": it has no MobRoles, so nobody comes");
    constexpr int FirstRole = 10; // below it nothing is made
    for (const MobSpawnData& entry : spawner.MobRoles)
        if (entry.RoleStaticID < FirstRole)
            mistakes_.Add(file, name + ": one of its MobRoles has no RoleStaticID from 10 on, so nobody comes");
    // An entry with a RoundRole can do without a child; a single one without it makes a child
    // necessary.
    if (points.empty() &&
        std::ranges::any_of(spawner.MobRoles, [](const MobSpawnData& entry) { return entry.RoundRole.empty(); }))
        mistakes_.Add(file, name + ": its monsters have no place, as a child would be");
    for (const engine::Node* point : points) {
        const base::Vec3 place = point->Position();
        // No height is given, so only walls count against the point, not hills.
        places_.AddUse(file, name + "/" + point->Name(), map, place.x, place.z);
    }
}

void Levels::AddScript(const std::string& file, int map, const Json& script) {
    AddMessages(file, script, map);
    for (const char* member : {"trigger", "objID", "sceneObjId"})
        EachMember(script, member, [&](const Json& id) {
            if (id != 0) calls_.push_back({file, member, map, EventDefine::MarkObj, id.get<int>(), ""});
        });
    const Json checkpoints = script.value("checkpoints", Json::array());
    // The reason for two loops: a receiver needs the kinds of all its namesakes, so these are
    // gathered first. Two rows "Gate" with the IDs 3 and 4 then both take what either kind takes.
    std::map<std::string, std::vector<const base::ClassInfo*>> nodes; // which checkpoints of one name share
    for (const Json& row : checkpoints) {
        const std::string name = row.value("Name", ""), kindName = row.value("cpType", "");
        const base::ClassInfo *kind = base::ClassRegistry::Find(kindName),
                              *rowClass = base::ClassRegistry::Find(row.value("class", ""));
        // The kind is judged before Fits is called, which casts to CheckpointBase without asking.
        if (!kind || !kind->IsA(base::ClassOf<CheckpointBase>()) || kind->IsAbstract())
            mistakes_.Add(file, base::Format("{0}, cpType: there is no checkpoint {1}", name, kindName));
        else if (!rowClass || !Fits(*kind, *rowClass))
            mistakes_.Add(file, base::Format("{0}: its class is none of a {1}", name, kindName));
        else
            nodes[name].push_back(kind);
        if (kindName == "CheckpointDianti") { // a lift, which never moves without these
            // Noted even when it is 0: no object is entered with that ID, so Check tells of a
            // missing dianti. For the same reason pointID goes to AddNeed, as AddUse would drop a
            // 0.
            calls_.push_back({file, name + ", dianti", map, EventDefine::MarkObj, row.value("dianti", 0), ""});
            references_.AddNeed(file, name + ", pointID", row.value("pointID", 0), "ScenePointConfig.data");
        }
    }
    for (const Json& row : checkpoints) {
        const std::string name = row.value("Name", "");
        // A refused row still gets its receiver, with the kinds of its accepted namesakes, if any.
        // Of two rows with one ID the first stays.
        maps_[map].try_emplace({EventDefine::Stage, row.value("ID", 0)}, Receiver{name, nodes[name]});
    }
}

void Levels::AddMessages(const std::string& file, const Json& json, int map) {
    EachMessage(json, [&](const std::string& text) {
        // "SceneObject(2,Active)" becomes SceneObject, 2 and Active.
        const std::vector<std::string_view> words = base::SplitAny(text, "(,)"); // as the client takes it apart
        const auto event = words.empty() ? std::nullopt : base::EnumOf<EventDefine>().Parse(words[0], true);
        if (!event) { // without brackets it may be a text for the player
            if (text.find('(') != std::string::npos) mistakes_.Add(file, text + ": there is no such event");
            return;
        }
        const auto is = static_cast<EventDefine>(*event);
        const auto id = [&](std::size_t word) {
            // A missing word, or one that is no number, gives 0, which AddUse passes over.
            return word < words.size() ? base::ParseInt32(words[word]).value_or(0) : 0;
        };
        for (const auto& target : Targets)
            if (target.event == is) references_.AddUse(file, text, id(target.word), target.table);
        if (is == EventDefine::MapCopy && id(1) != 2 && id(1) != 4)
            mistakes_.Add(file, text + ": only MapCopy(2) and MapCopy(4) are the victory");
        // Only these three events go to a receiver with an ID; the others are done with here.
        if (is != EventDefine::SceneObject && is != EventDefine::MarkObj && is != EventDefine::Stage) return;
        if (words.size() > 2)
            calls_.push_back({file, text, map, is, id(1), std::string(words[2])});
        else
            mistakes_.Add(file, text + ": it names no operation, such as Active");
    });
}

std::vector<const Levels::Receiver*> Levels::Find(const Call& call) const {
    std::vector<const Receiver*> found;
    // For a certain map this finds one receiver at most, for any map one from each that has the
    // ID. The pointers lead into maps_ and hold as long as nothing is removed there.
    for (const auto& [map, receivers] : maps_)
        if (const auto receiver = receivers.find({call.event, call.id});
            (call.map == map || call.map == AnyMap) && receiver != receivers.end())
            found.push_back(&receiver->second);
    return found;
}

void Levels::Check() {
    for (const Call& call : calls_) {
        const std::vector<const Receiver*> receivers = Find(call);
        // One class on the node is enough to take the operation and, for a message to any map, one
        // of the receivers.
        const auto takes = [&](const Receiver* receiver) {
            return std::ranges::any_of(receiver->classes,
                                       [&](const base::ClassInfo* type) { return type->HasOperation(call.operation); });
        };
        const char* what = call.event == EventDefine::SceneObject ? "SceneObject"
                           : call.event == EventDefine::MarkObj   ? "MarkSceneObject"
                                                                  : "checkpoint";
        const std::string where = call.map == AnyMap ? "any map" : "map " + std::to_string(call.map);
        if (receivers.empty())
            mistakes_.Add(call.file,
                          base::Format("{0}: there is no {1} with the ID {2} in {3}", call.text, what, call.id, where));
        else if (!call.operation.empty() && std::ranges::none_of(receivers, takes))
            mistakes_.Add(call.file,
                          base::Format("{0}: {1} takes no {2}", call.text, receivers[0]->name, call.operation));
    }
}

} // namespace sample
