/*
 * Polls the game and tells what the player does, meets and owns. LookAtPlay leads through the
 * guide, the way, the fight, the belongings, the chat and the music. Lines go through Note, which
 * holds them against the last one kept for their topic in notes_, or, for walks and wounds,
 * straight to the teller after checks of their own. The way is watched on server maps and the
 * fight on the others. LookAtHealth works per object and keeps its state in objects_.
 */
#include "base/Format.h"
#include "client/Narrator.h"
#include "common/framework/Man.h"
#include "guide/WizardManager.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/modules/social/ChatLogic.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "platform/SystemSetting.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/navigation/RouteManager.h"
#include "presentation/stages/StageWorld.h"
#include "presentation/stages/WorldAccess.h"
#include "ui/hud/HitNum.h"

#include <numeric>

using namespace ClientLogic;
using base::Format;

namespace {

// A missing row shows as "?", a row without a name as an empty text.
std::string NameIn(const RowPtr& row) { return std::string(row ? row->GetString("Name").value_or("") : "?"); }

// A null box gives an empty list, as an empty one does. A stack of 3 reads "3 x " and the name, a
// single item just the name.
std::string Contents(const DItemBox* box) {
    std::string list;
    for (int slot = 0; box && slot < box->GetMaxNum(); ++slot) {
        const DItem& item = *box->Get(slot);
        if (!item.IsValid()) continue;
        if (!list.empty()) list += ", ";
        if (item.StackCount > 1) list += Format("{0} x ", item.StackCount);
        list += NameIn(Config().GetItemConfig(item.ItemID));
    }
    return list;
}

std::string Progress(const QuestLogic& quests, std::uint16_t id) {
    switch (quests.GetQuestStatus(id)) {
    case QS_ACCEPTED: {
        // Adds up the quest's counts: 1, 0 and 2 read "taken, 3 done".
        const auto& counts = quests.GetQuestBox().GetDoingQuest(id)->Flag;
        return Format("taken, {0} done", std::accumulate(counts.begin(), counts.end(), 0));
    }
    case QS_COMPLETE:
        return "ready to hand in";
    case QS_SUBMITTED:
        return "handed in";
    default:
        return {};
    }
}

/// The line, when there is something to fill it with.
std::string Unless(const std::string& what, const std::string& beginning) {
    return what.empty() ? "" : beginning + what;
}

} // namespace

void Narrator::Note(const std::string& topic, const std::string& line) {
    // The new line replaces the old one even when it is empty. So "A", "A", "", "A" on one topic
    // tells "A" twice: at first, and again after the gap.
    if (std::exchange(notes_[topic], line) != line && !line.empty()) tell_(line);
}

void Narrator::LookAtPlay() {
    const engine::Node* shown = Man::Wizard() ? Man::Wizard()->Highlighted() : nullptr;
    Note("guide", shown ? "The guide points at the button " + shown->Name() : "");
    LookAtWay();
    // Forgetting on each look at a server map lets the next client-run map begin with no fight
    // told.
    if (Client::IsServerMap())
        ForgetFight();
    else
        LookAtFight();
    LookAtBelongings();

    // Only the last entry counts: when several come between two looks, the earlier ones go untold.
    const auto& chat = LogicModule<ChatLogic>().GetChatList();
    if (!chat.empty())
        Note("chat", Format("Chat {0}, {1}: {2}", chat.back()->Index + 1, chat.back()->CharName.GetString(),
                            chat.back()->GetMsg()));
    const std::string music = Format("The music is set to {0:0} %", SystemSetting::Instance().MusicVolume() * 100);
    // The first volume seen is stored without being told; from then on only a change is.
    if (!notes_.try_emplace("music", music).second) Note("music", music);
}

// A walk is told when its manner changes, not while it goes on. Let the joystick take over at (10,
// 5) and be released at (14, 5): the first change stores manner and start, the second tells the
// walk to (14, 5) "by the joystick".
void Narrator::LookAtWay() {
    const auto& body = Client::MainCharacter();
    if (!body || !Client::World() || !Client::IsServerMap()) return;
    const Client::MainPlayerCommand& command = Client::Command();
    const base::Vec3 place = body->GetPosition(true);
    const bool isRouted = Client::World()->GetRouteManager().IsAuto() && !command.IsOpenAutoCombat();
    const std::string name = LogicPlayer().GetName();
    // References into a std::map stay valid when other topics are added, so both can be held here.
    std::string &way = notes_["way"], &start = notes_["start of the way"];
    const char* now = command.IsControlFadeIn() ? "by the joystick" : isRouted ? "by auto-route" : "";
    const std::string here = Format("({0:0}, {1:0})", place.x, place.z);
    if (way != now) {
        // Places are compared as rounded text, so a step too small to change the shown numbers
        // isn't told.
        if (!way.empty() && start != here) tell_(Format("{0} has walked to {1} {2}", name, here, way));
        way = now;
        start = here;
    }
    Note("combat", command.IsOpenAutoCombat() ? name + " fights by auto-combat" : "");
}

/// The first wound with what it has brought to the screen, and the end.
void Narrator::LookAtHealth(const ClientObj& object) {
    const auto* creature = dynamic_cast<const ClientLogicObj*>(&object);
    const Client::Character* body = Client::FindChar(object.GetObjID());
    if (!creature || !body) return;
    // Throws when the object has no entry in objects_, so that has to be made before.
    Seen& seen = objects_.at(object.GetObjID());
    const std::int64_t hp = creature->GetCurHP();
    // Health starts at -1 in Seen, so an object first met at 0 isn't said to fall; only a drop
    // from above 0 is.
    if (std::exchange(seen.hp, hp) > 0 && hp == 0) tell_(seen.name + " falls");
    if (hp == creature->GetMaxHP() || seen.wasHurt) return;
    // Counts the hit numbers shown on the whole screen, not just those of this object.
    const auto numbers = std::ranges::count_if(engine::Node::FindAll<HitNum>(), &HitNum::isRender);
    if (numbers == 0 || Man::Media()->LiveCount() == 0) return; // whatever comes first waits for the other
    // Set only once the line is complete. The returns above leave it unset, so the next look tries
    // again.
    seen.wasHurt = true;
    tell_(Format("{0} is down to {1} of {2} (head plates: {3}, hit numbers: {4}, effects: {5}, sounds: {6})", seen.name,
                 hp, creature->GetMaxHP(), body->HeadPanel() ? 1 : 0, numbers, Man::Effect()->LiveCount(),
                 Man::Media()->LiveCount()));
}

void Narrator::LookAtBelongings() {
    const auto& quests = LogicModule<QuestLogic>();
    if (const TablePtr table = Config().GetQuestTB())
        for (const RowPtr& row : table->AllData()) {
            const std::string title = "Quest \"" + NameIn(row) + "\": ";
            // The title is both topic and beginning of the line. A quest in no known state has an
            // empty progress, and so an empty line.
            Note(title, Unless(Progress(quests, static_cast<std::uint16_t>(row->FirstInt())), title));
        }
    auto& items = LogicModule<ItemLogic>();
    Note("bag", Unless(Contents(items.GetItemBox(ItemBoxType::Bag)), "In the bag: "));
    Note("worn", Unless(Contents(items.GetItemBox(ItemBoxType::Equip)), "Worn: "));
}
