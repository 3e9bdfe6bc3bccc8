#pragma once

#include "base/Delegate.h"
#include "base/OrderedMap.h"
#include "base/Variant.h"
#include "common/framework/LogicObject.h"
#include "common/framework/Man.h"
#include "guide/WizardHolds.h"
#include "guide/WizardTypes.h"

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>

class Wizard;
struct WizardConfigData;
namespace Utils {
class DelayTimer;
class UpdateTimer;
} // namespace Utils
namespace engine {
class Canvas;
class Node;
} // namespace engine

/// The tutorial. One chain of main guides leads the player through the game; trigger guides start by themselves beside
/// it. The game reports what happens, the guides move on, and the server keeps how far they have come:
///
///     WizardManager::Report(WizardConditionType::OnStoryEnd, storyID);
class WizardManager final : public LogicObject {
public:
    using Arguments = std::span<const base::Variant>;
    using ScriptTest = base::Delegate<base::VariantList(const std::string& func_data)>;
    static constexpr int MIN_WIZARD_NUM = 10000, MAX_WIZARD_NUM = 65000;
    static constexpr int MIN_TRIGGER_WIZARD_NUM = 10, MAX_TRIGGER_WIZARD_NUM = 150;

    WizardManager();
    ~WizardManager() override;
    int OnCreate() override;
    /// Starts afresh for another character.
    void InitAllWizard();
    /// Forgets its configuration, too. OnCreate reads it again.
    void CleanUp();

    /// The player's records have come from the server.
    void OnInitWizardData();
    /// One of the player's records has changed on the server.
    void OnWizardID();

    /// `SendCondition` for the game's code: safe without the manager, and next to free while no guide waits for it.
    template<class... A>
    static void Report(WizardConditionType type, const A&... arguments) {
        WizardManager* guide = Man::Wizard();
        if (!guide || !guide->Listens(type)) return;
        const std::array<base::Variant, sizeof...(A)> list{base::Variant(arguments)...};
        guide->SendCondition(type, list);
    }
    void SendCondition(WizardConditionType type, Arguments param = {});
    // One touch may be reported as both: it moves one step on, and only one that was there before it.
    /// The player has touched the screen, with a finger that went down in that frame.
    void TapScreen(int landed);
    /// The player has used the highlighted element.
    void TapElement(const std::string& uid);
    /// Running guides start again from their trigger, and the game gets back what they held.
    void Interrupt();
    /// Interrupts for scripts: also wakes monsters, and ends changes of the time, that are not the guides'.
    void TryInterruptWizard();
    /// Interrupts where others may take their place. Nothing happens while none runs, nor has left anything behind.
    void EndRunning();
    /// Running guides count as done.
    void JumpWizard();
    /// The scripts' judge of the conditions `OnRegister`.
    void RegisterWizard(ScriptTest func) { m_CallBackFunc = std::move(func); }
    base::VariantList CallRegisterFunc(const std::string& func_data) const { return m_CallBackFunc(func_data); }

    const std::shared_ptr<Wizard>& MainWizard() const { return mainWizard; }
    const std::shared_ptr<Wizard>& TriggerWizard() const { return triggerWizard; }
    /// 0 without one.
    int MainWizardID() const;
    bool IsOnFinished(int wID) const;
    bool IsOnWizard(int wID) const;

    // What guides keep locked opens with them, and stays open. It is open already while its guide runs on a map of the
    // server, with `isOn` on any map. All is locked until the table is there.
    bool IsUIUnlock(int wID, bool isOn) const;
    bool IsUIUnlock(const std::string& ui_name, bool isOn) const;
    bool IsUIUnlock(const std::string& uiName, const std::string& objName, bool isOn) const;
    bool IsUIUnlock(int panelType, const std::string& objName, bool isOn) const;
    // Shows an element, or all of a panel, as locked or not.
    void SetUIUnlock(const std::string& uiName, const std::string& objName);
    void SetUIUnlock(int panelType, const std::string& objName);
    void SetUIUnlock(int panelType);
    /// Waits a while for a panel that isn't open.
    void SetUnlockActive(const std::string& uiName, const std::string& objName, bool isActive);
    /// What a guide has opened is not locked again.
    void SaveUnlock(const std::string& uiName, const std::string& objName, bool isActive);

    // For the console.
    void PrintWizardInfo() const;
    void ResetMainWizard(int wid);
    void ResetTriggerWizard(int wid);
    void ResetAllWizard();
    void FinshAllWizard();

    // For guides and their operations.
    void UpdateMainWizard(int id);
    /// With `checkServer` not one that is finished.
    void UpdateTriggerWizard(int id, bool checkServer);
    /// The main guide begins anew.
    void ResetMainWizard();
    /// The main guide ends where it is, also one that the server has as done, and that one takes its place.
    void RollBack(int id);
    void SynMainWizardID();
    static void RecordWizardData(int data_id, WizardState arg1, int arg2);
    /// Whether the event is a touch that began before that frame.
    bool IsOldTouch(WizardConditionType type, int frame) const;
    WizardHolds& Holds() { return holds_; }
    /// What a guide that is done holds lasts until a later one of its chain gives it back.
    void HandOn(const Wizard& wizard);
    /// Whether the guide assists another, and waits for one that runs.
    bool IsHeldUp(const Wizard& wizard) const;
    /// While a guide runs, no event reaches those that assist others. Who has taken something of the game gives it back
    /// and waits for its trigger; the others go on afterwards.
    void InterruptAssistants() const;

    // The one element that is lifted above the guide's mask; `order` is the sorting order that it had.
    void SetHighlight(engine::Node* go, engine::Canvas* canvas, std::string uid, int order);
    /// Null while there is none.
    engine::Node* Highlighted() const;
    void HideHighlight(bool clear);
    bool IsAutoHide(const engine::Canvas* canvas, const std::string& uid) const;
    /// Clicks it for a player who doesn't.
    void StartAutoClick(float delay);
    void ClearAutoClick();
    /// Reports a click on it.
    void AutoClick();

private:
    using WizardPtr = std::shared_ptr<Wizard>;
    struct Lock {
        std::string uiName, objName;
        bool isActive;
    };

    bool Listens(WizardConditionType type) const { return listened_ >> std::min(static_cast<unsigned>(type), 63u) & 1; }
    void Route(WizardConditionType type, Arguments param);
    void Tap(int landed, const std::string& uid);
    void OnTriggerWizard(WizardConditionType type, Arguments param);
    std::vector<WizardPtr> TriggerWizards() const;
    /// The main one, too.
    std::vector<WizardPtr> Wizards() const;
    /// The assistants that run and have taken something of the game.
    std::vector<WizardPtr> HoldingAssistants() const;
    /// Not one that is to run again.
    bool IsDone(const Wizard& wizard) const;
    static bool IsTriggerID(int id) { return id >= MIN_TRIGGER_WIZARD_NUM && id <= MAX_TRIGGER_WIZARD_NUM; }
    bool IsTriggerFinished(int id) const;

    void RefreshWizardData();
    void GetWizardData();
    void CheckWizard();
    /// The guide that follows it, past trigger guides that are done.
    int NextOf(const WizardConfigData& row) const;
    /// The id of the guide that gives the thing back: that one, or the first after it that does; 0 for none.
    int FreedBy(WizardHolds::Thing thing, int first) const;
    void CheckTriggerWizard();
    void TellOfProgress();
    void ActiveRelatedTriggerWizard(const Wizard& wizard);
    void OnNextWizard(const Wizard& wizard);
    void SynWizardID(const Wizard* wizard);
    void TryActiveWizard();
    void TryActiveTriggerWizard();
    void TryInterruptTriggerWizard();
    void JumpMainWizard();
    void JumpTriggerWizard();
    void Skip(Wizard& wizard);
    /// Whoever has stopped them.
    void WakeAll();
    void SetAllTriggerWizard(bool active);

    WizardPtr mainWizard, triggerWizard; // the second is the trigger guide that runs
    base::OrderedMap<int, WizardPtr> mTriggerWizardLst;
    std::uint64_t listened_ = 0; // a bit for each type of condition that may move a guide
    int depth_ = 0;              // of events inside events
    std::optional<int> touch_;   // the frame in which the finger went down whose touch is being reported
    WizardHolds holds_;
    std::set<int> activating_; // trigger guides may name each other in a circle

    int lastWizardId = -1;  // the last main guide that the server knows as done
    int asyncWizardId = 0;  // the last one that it was told of
    bool hasFlags_ = false; // the player's common flags have come: they tell which trigger guides are done
    bool m_ConfigLoaded = false, m_ServerInited = false;
    ScriptTest m_CallBackFunc;

    std::set<std::string> mUnlockDic;
    std::map<std::string, Lock> locks_; // by key, of the elements whose panels aren't open
    std::shared_ptr<Utils::DelayTimer> checkTimer;
    int checkCount = 0;
    float unlooked_ = 0; // seconds of the game's time since a look was last counted

    base::Ref<engine::Node> currentGo;
    base::Ref<engine::Canvas> currentCanvas;
    std::string currentUid;
    int currentOrder = 0;
    std::shared_ptr<Utils::UpdateTimer> autoTimer;
};
