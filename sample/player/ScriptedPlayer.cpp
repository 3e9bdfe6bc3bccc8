/*
 * Plays through the game station by station, from the login to the way home, by looking at the
 * game's state and tapping what a person would tap. Step first lets the hands finish their stroke,
 * then takes a line from the terminal, then leaves the fight to the Fighter on maps that the
 * client simulates, and otherwise goes on with the station. IsDone judges a station mostly by what
 * the game shows and Act makes one more try, so a tap that came to nothing is simply repeated.
 * Both use the character's body, which is there only after ComeIn has said yes.
 */
#include "sample/player/ScriptedPlayer.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "base/Log.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicClient.h"
#include "platform/SystemSetting.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/WorldAccess.h"
#include "sample/Rows.h"
#include "script/host/LuaManager.h"

namespace sample {

using namespace ClientLogic;
using base::Vec3;

namespace {

// IsDone looks for exactly this text in the chat list, so what Greet types and what it awaits stay
// the same.
constexpr const char* Greeting = "The boars are gone!";

// What the player sees.

const Client::Character* Body() { return Client::MainCharacter().Get(); }

bool IsInWorld() {
    return LogicPlayer().GetIsConnected() && LogicPlayer().GetIsEnterSceneComplete() && !Hands::See("LoadingPanel");
}
bool IsPlaying() { return IsInWorld() && Body() && Hands::See("HudPanel/Bag"); }

// Needs a body. The elder is sought this way too, so he is found only if he counts as a monster
// with HP left. A dead boar doesn't count, which sends the player on to the next one.
bool IsNear(Kind kind) {
    const Vec3 place = Body()->GetPosition(true);
    return std::ranges::any_of(LogicObjects().GetObjMap(), [&](const auto& entry) {
        const auto* creature = dynamic_cast<const ClientLogicObj*>(&*entry.second);
        return creature && creature->IsMonster() && creature->GetTemplateID() == static_cast<std::int32_t>(kind) &&
               creature->GetCurHP() > 0 && creature->GetPos().DistIsNear({place.x, place.z}, 3.5f);
    });
}

/// Whether he stands at a door of the map. The client looks for that only every 1.5 s.
bool IsAtDoor() {
    constexpr float Reach = 2;
    const Vec3 place = Body()->GetPosition(true);
    const auto* doors = Config().GetTransmissionByMapID(LogicPlayer().GetMapID());
    return doors && std::ranges::any_of(*doors, [&](const RowPtr& door) {
               const auto path = Config().GetPathConf(door->GetInt("PathID", -1));
               const auto start = Client::WalkPoint::OfPath(path);
               return start && POS(start->X, start->Z).DistIsNear({place.x, place.z}, Reach);
           });
}

int QuestStatus(Quest quest = BoarQuest) { return LogicModule<QuestLogic>().GetQuestStatus(quest); }
const DItemBox& Box(std::uint8_t type) { return base::Deref(LogicModule<ItemLogic>().GetItemBox(type)); }

} // namespace

void ScriptedPlayer::Step() {
    hands_.Step();
    // Lines go before his own plans. One may begin a tap, which is why the hands are asked again
    // below.
    if (!hands_.IsBusy() && !lines_.empty()) TakeLine();
    if (!GameManager::initialize || hands_.IsBusy()) return;
    if (LogicPlayer().GetIsConnected() && LogicPlayer().GetIsEnterSceneComplete() && Client::World() &&
        !Client::IsServerMap()) {
        // Set whatever the station was, even beyond the last one, because the map decides here.
        station_ = Station::Crypt;
        return fighter_.Step(hands_);
    }
    if (engine::Time::Real() < nextAct_ || !ComeIn()) return;
    // How many seconds he waits at a door: one on a longer way may refuse him for a while, any other one only has to
    // see him there.
    constexpr float Patience = 15, Look = 3;
    // Renewed while he walks, so that the waiting time counts from his arrival.
    if (!Body()->IsArrived()) walkedAt_ = engine::Time::Real();
    // If he arrives at second 100, his own plans rest until 115 on a route over several maps,
    // until 103 at a door, and not at all elsewhere.
    const float stay = Client::World()->GetRouteManager().WorldRoute_IsValid() ? Patience : IsAtDoor() ? Look : 0;
    if (isLed_ && (!Body()->IsArrived() || engine::Time::Real() < walkedAt_ + stay)) return;
    isLed_ = false;
    // Several stations can pass in one frame: for a character who has handed in the boar quest,
    // TakeQuest to HandIn are done at once, if he isn't fighting by himself. The count and the
    // starting place begin anew for each.
    while (station_ < last_ && IsDone()) {
        hands_.ReleaseStick();
        station_ = static_cast<Station>(static_cast<int>(station_) + 1);
        acts_ = 0;
        setOut_ = Body()->GetPosition(true);
    }
    if (station_ < last_)
        Act();
    else
        Open("");
}

// Only a tap that has begun is counted and followed by a pause; a failed one may be tried again in
// the next frame.
bool ScriptedPlayer::Tap(std::string_view widget, float pause, float across) {
    if (!hands_.Tap(widget, across)) return false;
    nextAct_ = engine::Time::Real() + pause;
    ++acts_;
    return true;
}

/// Through whatever screens stand before the world. True when there are none.
bool ScriptedPlayer::ComeIn() {
    if (IsPlaying()) return true;
    hands_.ReleaseStick();
    if (Hands::See("LoadingPanel") || Tap("LoginPanel/Enter", 1) || !Hands::See("CharactersPanel")) return false;
    if (station_ == Station::Login) station_ = std::min(Station::Character, last_), acts_ = 0;
    if (LogicPlayer().GetCharList().ValidNum > 0)
        Tap("CharactersPanel/Enter", 2);
    else
        Tap(acts_ % 2 == 0 ? "CharactersPanel/Role1" : "CharactersPanel/Create", 2);
    return false;
}

bool ScriptedPlayer::IsDone() const {
    const DBQuest* quest = LogicModule<QuestLogic>().GetQuestBox().GetDoingQuest(BoarQuest);
    // A quest already handed in counts too, so that a character who comes back later isn't held up
    // at the fights.
    const bool isSlain = QuestStatus() == QS_COMPLETE || QuestStatus() == QS_SUBMITTED;
    switch (station_) {
    case Station::Guide:
        return acts_ >= 2 && !Hands::See("GuidePanel");
    case Station::Joystick:
        return Distance(Body()->GetPosition(true), setOut_) > 3;
    case Station::TakeQuest:
        return quest || isSlain;
    case Station::FightBySkill:
        return isSlain || (quest && quest->Flag[0] > 0);
    case Station::FightByItself:
        return isSlain && !Client::Command().IsOpenAutoCombat();
    case Station::HandIn:
        return QuestStatus() == QS_SUBMITTED;
    case Station::PutOn:
        return Box(ItemBoxType::Equip).GetItemCount(Sword) > 0;
    case Station::Chat:
        return std::ranges::any_of(LogicModule<ChatLogic>().GetChatList(),
                                   [](auto& line) { return line->GetMsg() == Greeting; });
    case Station::Setting:
        return SystemSetting::Instance().MusicVolume() < 0.4f;
    case Station::Door:
        return LogicPlayer().GetMapID() == Quarry;
    case Station::Quarry: // ends in the crypt
        return false;
    case Station::Crypt: // at home again, perhaps with a quest to hand in
        // Any status but complete lets him pass, so a quest that was never taken doesn't keep him
        // here.
        return QuestStatus(WardenQuest) != QS_COMPLETE;
    default:
        return true;
    }
}

void ScriptedPlayer::Act() {
    // These stations open a panel of their own. For the others Open("") first closes what he has
    // opened, and the act waits until that is gone.
    const bool needsPanel = station_ == Station::PutOn || station_ == Station::Chat || station_ == Station::Setting;
    if (!needsPanel && !Open("")) return;
    switch (station_) {
    case Station::Guide: // looks around, then does what it says
        // The first act only waits. If no guide shows, a second wait brings the count to the two
        // that IsDone asks for.
        if (acts_ > 0 && Hands::See("GuidePanel")) return void(Tap("HudPanel/Quest", 0.2f));
        nextAct_ = engine::Time::Real() + 1.5f;
        ++acts_;
        return;
    case Station::Joystick:
        return hands_.Steer(Vec3::Right);
    case Station::TakeQuest:
    case Station::HandIn:
        return GoToElder();
    case Station::FightBySkill:
        if (Body()->IsArrived())
            Tap(!IsNear(Kind::Boar) ? "HudPanel/Quest" : acts_ % 4 == 1 ? "HudPanel/Skill3" : "HudPanel/Attack", 0.9f);
        return;
    case Station::FightByItself: {
        const bool isFighting = Client::Command().IsOpenAutoCombat();
        const bool hasFoes = LogicPlayer().GetMapID() == Meadow && QuestStatus() != QS_COMPLETE;
        // The one button switches the fighting on and off, so it is tapped only when the present
        // state is the wrong one: fighting without foes, or standing idle with some left.
        if (isFighting ? !hasFoes : hasFoes && Body()->IsArrived())
            Tap("HudPanel/Auto");
        else if (!isFighting && Body()->IsArrived()) // somebody has led him through the door
            Tap("HudPanel/Quest");
        return;
    }
    case Station::PutOn:
        // Open taps the bag's button and says false until the panel shows, so the slot gets its
        // tap in a later Step.
        for (int slot = 0; slot < Box(ItemBoxType::Bag).GetMaxNum(); ++slot)
            if (Box(ItemBoxType::Bag).Get(slot)->ItemID == Sword && Open("Bag"))
                Tap("BagPanel/Slot" + std::to_string(slot), 1);
        return;
    case Station::Chat:
        return Greet();
    case Station::Setting:
        // At 0.3 of the width, to bring the volume below the 0.4 that IsDone waits for.
        if (Open("Settings")) Tap("SettingsPanel/Music", 0.5f, 0.3f);
        return;
    case Station::Door:
    case Station::Quarry:
        if (Body()->IsArrived()) Tap("HudPanel/Door", 4);
        return;
    case Station::Crypt:
        return void(Tap("HudPanel/Quest", 1));
    default:
        return;
    }
}

void ScriptedPlayer::GoToElder() {
    // The quest button leads him there; once the elder is within reach, he talks.
    if (Body()->IsArrived()) Tap(IsNear(Kind::Elder) ? "HudPanel/Talk" : "HudPanel/Quest", 1);
}

void ScriptedPlayer::Greet() {
    if (!Open("Chat")) return;
    const auto* field = Hands::See("ChatPanel/Field");
    // Focus comes first, as the text goes into the field being edited. The tap and the typing
    // therefore fall into different Steps.
    if (!field || !field->Get<engine::InputField>()->IsFocused()) return void(Tap("ChatPanel/Field"));
    Hands::Type(std::string(Greeting) + "\n");
    // Time for the message to turn up in the chat list, before he would say it again.
    nextAct_ = engine::Time::Real() + 1;
}

// Handles the first line, or leaves it in place to be tried again in the next frame.
void ScriptedPlayer::TakeLine() {
    constexpr float LongestWay = 3; // of a panel to the screen
    const std::string line = lines_.front();
    const bool isTap = line.starts_with('@');
    const std::string obstacle = isTap ? Hands::Obstacle(line.substr(1)) : "";
    // Before the world, a chat line waits, but a tap goes ahead as soon as its widget can be
    // reached, so the login can be worked by lines too.
    if (!IsInWorld() && (!isTap || !obstacle.empty())) return;
    if (Hands::See("LoadingPanel") && !line.starts_with("@UpdatePanel/")) return; // only the update asks meanwhile
    if (!obstacle.empty()) {
        // Zero means that no deadline runs. If a widget is first missed at second 10, it is tried
        // until 13; then the reason is logged and the line dropped, so that the next ones get
        // their turn.
        if (patience_ == 0) patience_ = engine::Time::Real() + LongestWay;
        if (engine::Time::Real() < patience_) return;
        base::Log::Error(obstacle);
    }
    patience_ = 0;
    lines_.pop_front();
    hands_.ReleaseStick();
    nextAct_ = engine::Time::Real() + 0.5f;
    // Makes Step hold back his own plans until the way that the line may have begun is over.
    isLed_ = true;
    if (!isTap)
        AppFacade::Instance().LuaMgr()->CallFunction("Chat.Send", {line});
    else if (obstacle.empty())
        hands_.Tap(line.substr(1));
}

bool ScriptedPlayer::Open(std::string_view panel) {
    // What somebody else has opened stays, unless it is in the way.
    for (const std::string other : {"Bag", "Chat", "Settings"})
        if (other != panel && (!panel.empty() || other == opened_) && Tap(other + "Panel/Close")) return false;
    // Reached only when no closing tap was made, so the name of his own panel is kept until that
    // panel is gone.
    opened_ = panel;
    if (panel.empty() || Hands::See(opened_ + "Panel")) return true;
    Tap("HudPanel/" + opened_);
    return false;
}

} // namespace sample
