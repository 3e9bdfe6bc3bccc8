/*
 * Answers whether one condition of a guide or step holds at this moment. The type picks the rule:
 * some types hold at once, some compare the event's first argument with the parameter, and others
 * ask the player, the map, the quests, the items, the panels or a script. The parameter is kept as
 * one text and is split or turned into numbers anew for each question, so no answer is cached and
 * each reflects the game as it stands.
 */
#include "guide/WizardConditionBase.h"

#include "base/Text.h"
#include "common/text/Convert.h"
#include "guide/WizardManager.h"
#include "guide/WizardUtils.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "ui/panels/PanelManager.h"
#include "world/mission/MissionManager.h"
#include "world/scene/ScenesManager.h"

using ClientLogic::LogicModule;
using ClientLogic::LogicPlayer;
using Utility::Convert;

namespace {
// Two of the sets of screens that a map may ask for.
constexpr int WithoutMainPanel = 3, WithLevelUpPanel = 4;
} // namespace

int WizardConditionBase::Value() const { return Convert::ToInt(param.value_or("")); }

// A parameter with several values separates them by commas: "12,5" gives "12" and "5". Callers
// check the number of parts before they index them.
std::vector<std::string> WizardConditionBase::Parts() const { return base::Split(param.value_or(""), ","); }

// The comparison is one of text, so an argument has to print just as the table writes it: "07"
// doesn't match "7". An empty parameter counts as present and is compared too.
bool WizardConditionBase::CheckParam(WizardArguments pars, bool otherwise) const {
    return pars.empty() || !param ? otherwise : pars.front().Print() == *param;
}

bool WizardConditionBase::IsMeet(WizardArguments pars) const {
    using enum WizardConditionType;
    const MapInfo* map = WizardUtils::CurrentMap();
    switch (conType) {
    case UsingJoystick:
    case OnStartPress:
    case OnReleasePress:
    case NoCondition:
    case OnQteStart:
    case OnQteEnd:
    case OnQueryAnswered:
    case OnFinishUnlockUI2:
    case OnUnlockAdvance:
    case OnUnlock2:
    case OnUnlock3:
        return true;
    case OnStoryStart:
    case OnStoryEnd:
    case OnChapterEnd:
    case OnPVPEnd:
    case OnRuneEnergyFull:
    case OnCollection:
    case OnMissionTrack:
    case OnClickScreen:
    case OnRuneActive:
        // Without a parameter, any event of the type will do.
        return CheckParam(pars, true);
    case DuringUI:
    case OnCloseUI:
    case OnRolePosScope:
    case OnMonsterBorn:
    case OnMonsterDie:
    case OnClickUI:
    case NotDuringUI:
    case OnAreaMonsterDied:
    case OnQueryServer:
    case OnManualAct:
    case OnDialogueEnd:
    case NotInScene:
    case OnMissionEnd:
    case OnStartMission:
        // These have to name what they wait for: without a parameter, or without an argument to
        // compare, they don't hold.
        return CheckParam(pars, false);
    case OnOpenUI:
        return CheckParam(pars, false) && !(param == "MainPanel" && WizardUtils::CurrentUIType() == WithoutMainPanel);
    case LevelMoreEqualThan:
        return HasParam() && LogicPlayer().GetLevel() >= Value();
    case LevelLessEqualThan:
        return HasParam() && LogicPlayer().GetLevel() <= Value();
    case LevelMoreEqualAndLessThan:
        return HasParam() && IsLevelBetween();
    case EnterScene:
    case LeaveScene:
        // A parameter that reads as 0 stands for any map and holds even while there is no current
        // one.
        return Value() == 0 || (map && map->ID == Value());
    case DuringScene:
        // Here 0 is no wildcard: there has to be a current map, and its ID has to be this one.
        return map && map->ID == Value();
    case OnFinishMission:
        // The mission counts as finished when the manager exists but returns nothing for its ID.
        return Man::Mission() && !Man::Mission()->GetMission(Value());
    case OnMissionState:
        return IsMissionInState();
    case OnSpiritLevelUp:
        return IsSpiritLevelPassed(pars);
    case GetItemNum:
        return HasItems();
    case OnWizardEnd:
        return Value() != 0 && base::Deref(Man::Wizard()).IsOnFinished(Value());
    case OnLevelUp: {
        const PanelManager* panels = PanelManager::Current();
        return (!map || WizardUtils::CurrentUIType() == WithLevelUpPanel) && panels &&
               panels->IsActive(param.value_or(""));
    }
    case OnIdeoLevelUp:
        return HasParam() &&
               LogicPlayer().GetPlayerDetail().Detail.ExtProp[ClientLogic::PlayerPropertyType::SITUATION_LEVEL] >=
                   Value();
    case OnRegister:
        return IsApprovedByScript();
    case None:
        break;
    }
    return false;
}

bool WizardConditionBase::IsLevelBetween() const {
    const std::vector<std::string> bounds = Parts();
    const int level = LogicPlayer().GetLevel();
    // Both bounds count, so "10,20" holds from level 10 to level 20. With any other number of
    // parts, only level 0 passes.
    return bounds.size() == 2 ? Convert::ToInt(bounds[0]) <= level && level <= Convert::ToInt(bounds[1]) : level == 0;
}

bool WizardConditionBase::IsMissionInState() const {
    enum State { Doing = 1, Done = 2 };
    const std::vector<std::string> parts = Parts();
    if (parts.size() < 2) return false;
    const auto& quests = LogicModule<ClientLogic::QuestLogic>().GetQuestBox();
    const int quest = Convert::ToInt(parts[0]), state = Convert::ToInt(parts[1]);
    if (state == Done) return quests.DoneQuest.Get(quest);
    // The range is checked before the cast, which would otherwise turn quest 65537 into quest 1.
    return state == Doing && std::in_range<std::uint16_t>(quest) &&
           quests.GetDoingQuest(static_cast<std::uint16_t>(quest));
}

/// The arguments are the spirit's name, and the levels from which and to which it has come.
bool WizardConditionBase::IsSpiritLevelPassed(WizardArguments pars) const {
    const std::vector<std::string> parts = Parts();
    if (parts.size() < 2 || pars.size() < 3 || pars[0].Print() != parts[0]) return false;
    const int level = Convert::ToInt(parts[1]);
    // A rise may skip levels, so the range is tested and not the new level alone: a wanted 10
    // holds for a rise from 9 to 11. Both ends count, so 10 to 12 holds as well.
    return Convert::ToInt(pars[1].Print()) <= level && level <= Convert::ToInt(pars[2].Print());
}

bool WizardConditionBase::HasItems() const {
    const std::vector<std::string> parts = Parts();
    if (parts.size() < 2) return false;
    const auto item = static_cast<std::uint32_t>(Convert::ToInt(parts[0]));
    return LogicModule<ClientLogic::ItemLogic>().GetItemNum(item) >= Convert::ToInt(parts[1]);
}

bool WizardConditionBase::IsApprovedByScript() const {
    if (!param) return false;
    const base::VariantList results = base::Deref(Man::Wizard()).CallRegisterFunc(*param);
    return !results.empty() && results.front().Print() == "1";
}
