// Stand-in: the guide has nothing to show yet.
#include "guide/WizardManager.h"

WizardManager::WizardManager() = default;
WizardManager::~WizardManager() = default;
int WizardManager::OnCreate() { return 1; }
// This and the other empty bodies keep no state, so they may be called in any order and
// repeatedly.
void WizardManager::InitAllWizard() {}
void WizardManager::CleanUp() {}
void WizardManager::OnInitWizardData() {}
void WizardManager::OnWizardID() {}
void WizardManager::SendCondition(WizardConditionType, Arguments) {}
void WizardManager::TryInterruptWizard() {}
void WizardManager::JumpWizard() {}
// No id counts as finished, nor as running below.
bool WizardManager::IsOnFinished(int) const { return false; }
bool WizardManager::IsOnWizard(int) const { return false; }
// Both overloads refuse whatever they are asked, so a caller can't take an unlocked UI for
// granted.
bool WizardManager::IsUIUnlock(int, bool) const { return false; }
bool WizardManager::IsUIUnlock(const std::string&, bool) const { return false; }
void WizardManager::PrintWizardInfo() const {}
void WizardManager::ResetMainWizard(int) {}
void WizardManager::ResetTriggerWizard(int) {}
void WizardManager::ResetAllWizard() {}
void WizardManager::FinshAllWizard() {}
