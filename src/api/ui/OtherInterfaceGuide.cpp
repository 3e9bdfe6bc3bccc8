// The guide, what it keeps locked, and marks that are set once for a character.
#include "api/ui/UIFacades.h"
#include "base/Format.h"
#include "engine/device/Preferences.h"
#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "script/binding/Module.h"

namespace LuaInterfaces {
namespace {

using namespace ClientLogic;
using ClientLogic::Common::ConfigBase::RowList;
using engine::Preferences;
using IsOn = std::optional<bool>;

// The guide is fetched anew on each call and not kept, so the functions here work on the manager
// that is current at that moment.
WizardManager& Guide() { return base::Deref(Man::Wizard(), "guide"); }

/// The arguments come one by one, or as one list.
void SendCondition(WizardConditionType conditionType, const script::ExtraArguments& objs) {
    // A call without further arguments sends an empty list.
    Guide().SendCondition(conditionType, objs.value_or(base::VariantList()));
}
void SendConditionList(WizardConditionType conditionType, const base::VariantList& objs) {
    Guide().SendCondition(conditionType, objs);
}

void RegisterWizard(const script::LuaFunction& func) {
    // The function is captured by value: func is a reference to an argument of this call, and the
    // guide may run the callback after it has ended. The data reaches the script as a single
    // argument.
    Guide().RegisterWizard([func](const std::string& data) { return func.CallList({data}); });
}

template<class Name>
std::optional<std::string> GetUIByRedDot(Name reddot_name) {
    return WizardConfig::Instance().GetIDByRedDot(reddot_name);
}
template<class Name>
bool IsRedDotUnlock(Name reddot_name) {
    // A red dot tied to no piece of the UI has nothing that could lock it, so it counts as
    // unlocked; only a found key is put to the guide.
    const std::optional<std::string> key = GetUIByRedDot(reddot_name);
    return !key || Guide().IsUIUnlock(*key, true);
}

// The functions of the game open one after the other, by level and guide.

const RowList& NewFunctions() {
    // Static, since the function returns a reference: a local empty list would be gone by the time
    // the caller reads it.
    static const RowList none;
    const TablePtr table = Config().GetTable("NewFunction");
    return table ? table->AllData() : none;
}

// Both conditions must hold, and the guide is asked only once the level is reached. A missing row
// counts as locked. A row without a Level reads -1, which sets no bar for a player of level 0 or
// more.
bool IsUnlocked(const RowPtr& row) {
    return row && LogicPlayer().GetLevel() >= row->GetInt("Level", -1) &&
           Guide().IsUIUnlock(row->GetInt("WizardID", -1), false);
}

// Last means the last row in the order of the table, not the highest ID. An empty table gives -1.
int GetFunctionUnlockLastID() { return NewFunctions().empty() ? -1 : NewFunctions().back()->GetInt("ID", -1); }

// Gives the first function still locked, in table order. With rows 1, 2, 3 and only 2 locked it
// gives 2; with all of them open it falls back to the last, 3. The order of the rows is thus the
// order in which functions are announced.
int GetCurrentNewFunctionID() {
    const auto locked = std::ranges::find_if_not(NewFunctions(), IsUnlocked);
    return locked == NewFunctions().end() ? GetFunctionUnlockLastID() : (*locked)->GetInt("ID", -1);
}

bool IsNewFunctionUnlock(int function_id) { return IsUnlocked(Config().GetRow("NewFunction", function_id)); }

// The current function is either the first locked one or, when none is locked, the last, so
// testing that single one answers for the whole table. An ID of -1, as an empty table gives,
// counts as all unlocked.
bool IsNewFunctionAllUnlock() {
    const int id = GetCurrentNewFunctionID();
    return id == -1 || IsNewFunctionUnlock(id);
}

// Marks that the server keeps, among the player's common flags.

enum Flag { FirstClickTrans = 160, SituationStartOpen = 250 /* plus its level */, VipMonthCardHasOpen = 260 };

bool GetFlag(int index) { return LogicPlayer().GetSetting().CommonFlag.Get(index); }
// Marks can only be set from here, by a request to the server; GetFlag reads them from the
// player's settings. The index travels as 16 bits.
void SetFlag(int index) { LogicModule<BaseLogic>().ClientDataFlag_Request(static_cast<std::uint16_t>(index), true); }

// Marks that this device keeps.

std::string ArchaeologyKey(std::optional<int> type) {
    // The character's id is part of the key, so characters on one device keep separate marks. No
    // type and type 0 share the short key: for id 77 both give Archaeology_77, while type 3 gives
    // Archaeology_3_77. Changing either pattern would lose the marks already stored.
    const std::uint64_t guid = LogicPlayer().GetCharGUID();
    return type.value_or(0) == 0 ? base::Format("Archaeology_{0}", guid)
                                 : base::Format("Archaeology_{0}_{1}", *type, guid);
}

void SetArchaeology(bool state, std::optional<int> type) {
    // Without a main character there is no id to build the key from, so the call is dropped.
    if (!Client::MainCharacter()) return;
    // Clearing removes the key instead of storing a 0, which leaves no stale entries on the
    // device; GetArchaeology takes only a stored 1 as set.
    state ? Preferences::Get().SetInt(ArchaeologyKey(type), 1) : Preferences::Get().Delete(ArchaeologyKey(type));
}

bool GetArchaeology(std::optional<int> type) {
    return Client::MainCharacter() && Preferences::Get().GetInt(ArchaeologyKey(type)) == 1;
}

} // namespace

// An isOn that is nil compares unequal to true, so leaving it out is the same as false. The
// situation marks lie at 250 plus the level: level 3 uses 253, and levels must stay below 10 to
// keep clear of the month card's mark at 260.
void RegisterOtherGuide(script::Module& facade) {
    using Text = const std::string&;
    facade.Function("SendCondition", &SendConditionList, &SendCondition)
        .Function("RegisterWizard", &RegisterWizard)
        .Function("IsOnWizard", [](int wID) { return Guide().IsOnWizard(wID); })
        .Function("IsOnFinished", [](int wID) { return Guide().IsOnFinished(wID); })
        .Function("TryInterruptWizard", [] { Guide().TryInterruptWizard(); })
        .Function("JumpWizard", [] { Guide().JumpWizard(); })
        .Function(
            "IsUIUnlock", [](int wID) { return Guide().IsUIUnlock(wID, false); },
            [](int panelType, Text objName, IsOn isOn) { return Guide().IsUIUnlock(panelType, objName, isOn == true); },
            [](Text uiName, Text objName, IsOn isOn) { return Guide().IsUIUnlock(uiName, objName, isOn == true); })
        .Function(
            "SetUIUnlock", [](int panelType) { Guide().SetUIUnlock(panelType); },
            [](int panelType, Text objName) { Guide().SetUIUnlock(panelType, objName); },
            [](Text uiName, Text objName) { Guide().SetUIUnlock(uiName, objName); })
        .Function("GetUIByRedDot", &GetUIByRedDot<int>, &GetUIByRedDot<std::string>)
        .Function("IsRedDotUnlock", &IsRedDotUnlock<int>, &IsRedDotUnlock<std::string>)

        .Function("GetCurrentNewFunctionID", &GetCurrentNewFunctionID)
        .Function("GetFunctionUnlockLastID", &GetFunctionUnlockLastID)
        .Function("IsNewFunctionUnlock", &IsNewFunctionUnlock)
        .Function("IsNewFunctionAllUnlock", &IsNewFunctionAllUnlock)

        .Function("GetIsFirstClickTrans", [] { return GetFlag(FirstClickTrans); })
        .Function("SetIsFirstClickTrans", [] { SetFlag(FirstClickTrans); })
        .Function("GetSituationStartOpen", [](int level) { return GetFlag(SituationStartOpen + level); })
        .Function("SetSituationStartOpen", [](int level) { SetFlag(SituationStartOpen + level); })
        .Function("GetVipMonthCardHasOpen", [] { return GetFlag(VipMonthCardHasOpen); })
        .Function("SetVipMonthCardHasOpen", [] { SetFlag(VipMonthCardHasOpen); })
        .Function("SetArchaeology", &SetArchaeology)
        .Function("GetArchaeology", &GetArchaeology)
        .Function("UnLockSituation", [](int situation_id) { LogicModule<OtherLogic>().UnlockSituation(situation_id); })
        .Function("GetSituation", [](const script::LuaTable&) {}); // the server tells nothing of them
}

} // namespace LuaInterfaces
