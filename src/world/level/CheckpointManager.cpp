/*
 * Loads and closes the level script of a map and passes events on to its checkpoints and marked
 * objects. LoadMapCp builds the script below a lasting root, and UnloadMapCp has to run before the
 * next load. Stage events find their target in cps, MarkObj events in objects, and both end in a
 * call by name on the node.
 */
#include "world/level/CheckpointManager.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "resources/tables/OtherConfig.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/scene/EventArguments.h"
#include "world/scene/ScenesManager.h"

using ClientLogic::Debug;
using engine::Node;

namespace {

/// The second argument names the operation; those after it reach it as one list of texts.
void CallOperation(Node& node, const base::VariantList& param) {
    // Stage(7,Play,a,b) calls Play with a single argument, the list of a and b. Without further
    // texts the list is empty but still passed.
    base::VariantList texts;
    for (std::size_t i = 2; i < param.size(); ++i) texts.emplace_back(param[i].Print());
    const std::string operation = param[1].Print();
    if (node.Call(operation, base::VariantList(1, base::Variant(std::move(texts)))) == 0)
        Debug::LogErrorFormat("{0} has no receiver on {1}", operation, node.Name());
}

} // namespace

int CheckpointManager::OnCreate() {
    root = Node::Create(std::string(CHECKPOINT_NAME));
    // The root outlives scene changes, so scripts are removed by UnloadMapCp and not by the scene.
    root->KeepAcrossSceneLoads();
    Man::Event().Register(EventDefine::Stage, {this, &CheckpointManager::OnEventMessageCheckpoint});
    Man::Event().Register(EventDefine::MarkObj, {this, &CheckpointManager::OnEventMessageMarkobj});
    return 1;
}

void CheckpointManager::LoadMapCp(int mapID) {
    const int stageID = OtherConfig::Instance().GetStageID(mapID);
    // 0 stands for a map without a level script.
    if (stageID == 0) return;
    try {
        const auto row = CheckpointConfig::Instance().GetData(stageID);
        if (!row) return;
        if (newMapCp) return Debug::LogError("not delete old checkpoint");

        root->SetName(std::string(CHECKPOINT_NAME) + (Man::Scene() ? std::to_string(Man::Scene()->mapInfo.ID) : ""));
        newMapCp = Node::Create(row->Name, root.Get());
        cps = newMapCp->Add<CheckpointMap>()->SetData(*row);
        // Init comes after all checkpoints are built and registered, so one may rely on the
        // others.
        for (CheckpointBase* checkpoint : newMapCp->AllBelow<CheckpointBase>()) checkpoint->Init();
    } catch (const std::exception& error) {
        // After an error newMapCp stays set, so UnloadMapCp can still clean up the part that was
        // built.
        Debug::LogWarningFormat("stage_id:{0}, ex:{1}", stageID, error.what());
    }
}

void CheckpointManager::UnloadMapCp() {
    if (!newMapCp) return;
    // Also those that a repeated id keeps out of the registry have started things.
    std::vector<CheckpointBase*> built = newMapCp->AllBelow<CheckpointBase>(true);
    std::ranges::sort(built, std::greater(), &CheckpointBase::InstanceId);
    for (CheckpointBase* checkpoint : built) base::Guard("checkpoint", [&] { checkpoint->Cleanup(); });
    // The nodes go last, since each Cleanup still works on them.
    engine::DestroyNow(std::exchange(newMapCp, nullptr));
}

// A checkpoint's node stands two levels below the root. The root's name may carry the map id
// behind CHECKPOINT_NAME, so the name is searched and not compared.
bool CheckpointManager::IsTrueCheckpoint(const Node* node) {
    const Node* top = node && node->Parent() ? node->Parent()->Parent() : nullptr;
    return top && top->Name().find(CHECKPOINT_NAME) != std::string::npos;
}

MarkSceneObject* CheckpointManager::getSceneObject(int id) const {
    const auto found = objects.find(id);
    return found == objects.end() ? nullptr : found->second.Get();
}

void CheckpointManager::RegisterObject(MarkSceneObject& obj) {
    // The first living object of an id keeps it; an entry whose object is gone is replaced. Id 0
    // is not registered.
    if (obj.ID != 0 && !getSceneObject(obj.ID)) objects[obj.ID] = &obj;
}

void CheckpointManager::UnregisterObject(const MarkSceneObject& obj) { objects.erase(obj.ID); }

void CheckpointManager::OnEventMessageCheckpoint(EventDefine /*messageID*/, const base::VariantList& param) {
    const std::optional<int> id = IntArgument(param, 0);
    if (!id || param.size() < 2 || !cps.Contains(*id)) return;
    // The id can outlast its checkpoint. The first event for such an id removes it with a warning,
    // and later ones stop at the test above.
    if (const base::Ref<CheckpointBase> checkpoint = cps[*id]) return CallOperation(*checkpoint->GetNode(), param);
    cps.Remove(*id);
    Debug::LogWarningFormat("关卡被强制删除,id:{0}", *id);
}

void CheckpointManager::OnEventMessageMarkobj(EventDefine /*messageID*/, const base::VariantList& param) {
    const std::optional<int> id = IntArgument(param, 0);
    if (!id || param.size() < 2) return;
    MarkSceneObject* object = getSceneObject(*id);
    if (!object) return Debug::LogWarning("scene objcet not find id:", *id);
    // A hidden node gets no calls by name.
    const std::string operation = param[1].Print();
    // Handled directly so that a hidden object can be shown again; any text but 0 shows it.
    if (param.size() > 2 && operation == "SetActive") return object->SetActive(param[2].Print() != "0");
    if (operation == "Cleanup" && !object->GetNode()->ActiveInHierarchy()) return object->Cleanup();
    CallOperation(*object->GetNode(), param);
}
