// What the guides keep locked on the screens.
#include "common/time/Timer.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "guide/Wizard.h"
#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/PanelManager.h"
#include "world/scene/ScenesManager.h"

namespace {

/// How a lock shows.
enum LockKind : int { HidesElement = 0, HidesChild = 1, RefusesClicks = 2 };

// One key serves the config, mUnlockDic and locks_ alike: panel "Main" and element "Bag" give
// "Main_Bag".
std::string KeyOf(const std::string& uiName, const std::string& objName) { return uiName + "_" + objName; }

// The config may hold a number outside LockKind. SetUnlockActive then finds nothing to switch and
// leaves the element as it is.
LockKind KindOf(const std::string& key) { return LockKind{WizardConfig::Instance().GetTypeIntValue(key)}; }

std::string OpenedPanelName(int panelType) {
    const PanelManager* panels = PanelManager::Current();
    return panels ? panels->GetUINameByName(panelType) : std::string();
}

} // namespace

bool WizardManager::IsOnWizard(int wID) const {
    // There is one main guide but a list of trigger guides, so for a main guide the ID is compared
    // below: another main guide that is running doesn't count.
    const WizardPtr* wizard = IsTriggerID(wID) ? mTriggerWizardLst.Find(wID) : &mainWizard;
    return m_ConfigLoaded && wizard && *wizard && (*wizard)->ID() == wID && (*wizard)->IsOnWizard();
}

bool WizardManager::IsUIUnlock(int wID, bool isOn) const {
    const MapInfo* map = WizardUtils::CurrentMap();
    // A finished guide unlocks on any map. One still running does so only if the caller passes
    // isOn or the current map is a server map.
    return m_ConfigLoaded && (((isOn || (map && map->IsServerMap)) && IsOnWizard(wID)) || IsOnFinished(wID));
}

bool WizardManager::IsUIUnlock(const std::string& ui_name, bool isOn) const {
    // The number that the config keeps under the key is the ID of the guide that unlocks it.
    return m_ConfigLoaded && IsUIUnlock(WizardConfig::Instance().GetIntValue(ui_name), isOn);
}

bool WizardManager::IsUIUnlock(const std::string& uiName, const std::string& objName, bool isOn) const {
    return IsUIUnlock(KeyOf(uiName, objName), isOn);
}

bool WizardManager::IsUIUnlock(int panelType, const std::string& objName, bool isOn) const {
    const auto row = ClientLogic::Config().GetRow("UIRes", panelType);
    return IsUIUnlock(std::string(row ? row->GetString("Name").value_or("") : ""), objName, isOn);
}

void WizardManager::SetUIUnlock(const std::string& uiName, const std::string& objName) {
    const std::string key = KeyOf(uiName, objName);
    // An element that refuses clicks stays open once SaveUnlock has recorded it, even if its guide
    // is neither running nor finished.
    const bool isOpened = KindOf(key) == RefusesClicks && mUnlockDic.contains(key);
    SetUnlockActive(uiName, objName, isOpened || IsUIUnlock(key, false));
}

void WizardManager::SetUIUnlock(int panelType, const std::string& objName) {
    SetUIUnlock(OpenedPanelName(panelType), objName);
}

void WizardManager::SetUIUnlock(int panelType) {
    const std::string uiName = OpenedPanelName(panelType);
    if (const auto* elements = WizardConfig::Instance().GetPanelKeyList(uiName))
        for (const std::string& objName : *elements) SetUIUnlock(uiName, objName);
}

void WizardManager::SaveUnlock(const std::string& uiName, const std::string& objName, bool isActive) {
    const std::string key = KeyOf(uiName, objName);
    if (isActive) mUnlockDic.insert(key);
    // Only a lock on clicks can be closed again. For the other kinds the key stays, and
    // SetUnlockActive then refuses to hide them.
    if (!isActive && KindOf(key) == RefusesClicks) mUnlockDic.erase(key);
}

void WizardManager::SetUnlockActive(const std::string& uiName, const std::string& objName, bool isActive) {
    constexpr int maxCount = 20; // looks that count, for all elements together and the whole run
    constexpr float RetrySeconds = 0.5f;
    const PanelManager* panels = PanelManager::Current();
    BaseUI* panel = panels ? panels->GetPanel(uiName) : nullptr;
    const std::string key = KeyOf(uiName, objName);
    // The newest call wins: a request still waiting for this element must not be applied after it.
    locks_.erase(key);
    // Only a missing panel is waited for. If the panel is there but the element isn't, the request
    // is dropped below.
    if (!panel && checkCount <= maxCount) {
        const auto again = [this, since = engine::Time::Now()](Utils::Timer&) {
            // While a guide has stopped the time, or slowed it down, a player who hesitates uses up no more looks.
            unlooked_ += engine::Time::Now() - since;
            // More than 0.45 seconds of game time must add up before a look counts. A round of
            // 0.48 counts at once; rounds of 0.05 make one look in about ten.
            if (!locks_.empty() && unlooked_ > 0.9f * RetrySeconds) {
                ++checkCount;
                unlooked_ = 0;
            }
            // The map is emptied before the loop, because SetUnlockActive erases from locks_ and
            // may add the same key again, which would upset a walk over the live map.
            for (const auto& [key, lock] : std::exchange(locks_, {}))
                SetUnlockActive(lock.uiName, lock.objName, lock.isActive);
        };
        // One timer serves all the waiting elements, so a live one is kept.
        if (!checkTimer || checkTimer->IsDead())
            checkTimer =
                Utils::DelayTimer::Create(RetrySeconds, Utils::Timer::OnTimer::Guarded(this, again), true, {}, true);
        locks_[key] = {uiName, objName, isActive};
        return;
    }
    engine::Node* element = panel ? panel->GetWizardObject(objName) : nullptr;
    if (!element) return;

    const LockKind kind = KindOf(key);
    if (auto* selectable = kind == RefusesClicks ? element->Get<engine::Selectable>() : nullptr)
        selectable->interactable = isActive;
    // For a lock on clicks this is null, as the element stays visible and the work is already
    // done.
    engine::Node* shown = kind == HidesElement ? element
                          : kind == HidesChild ? element->FindChild("WizardLock")
                                               : nullptr;
    if (!shown) return;
    if (!isActive && mUnlockDic.contains(key))
        return ClientLogic::Debug::LogWarningFormat("unlockKey:{0} isActive:{1}!", key, isActive);
    shown->SetActive(isActive);
}
