/*
 * Runs both sides of a finishing move as role states. A monster in ChuJueWait is listed with
 * ChuJueController from Enter to Exit and leaves timing and looks to its shared wait logic, which
 * SetData must supply before Enter. ChuJue asks that waiting state which finisher suits its own
 * job, builds the script for it and then passes its updates on until the script finishes, stops or
 * fails.
 */
#include "world/battle/ChuJueStates.h"

#include "base/Log.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/tables/WithRow.h"
#include "script/host/UIEventManager.h"
#include "world/battle/ChuJueBev.h"
#include "world/battle/ChuJueController.h"
#include "world/battle/ChuJueWaitNormal.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleRotation.h"
#include "world/roles/Role.h"
#include "world/roles/RoleUIElement.h"
#include "world/skills/RoleSkill.h"

using enum RoleStateValue;

namespace {

void AllowFreeCamera(bool allow) {
    if (auto* camera = CamerasManager::Current()) camera->EnabledFreeControl(allow);
}

} // namespace

ChuJue::ChuJue() = default;
ChuJue::~ChuJue() = default;

void ChuJue::OnStartControl() {
    // These three are given back in OnEndControl, which can come before Exit, so both lists must
    // stay the same.
    Hold({ForbiddenChuJue, ForbiddenSkill, ForbiddenAttack});
    ControlledState::OnStartControl();
}

void ChuJue::OnEndControl() {
    LetGo({ForbiddenChuJue, ForbiddenSkill, ForbiddenAttack});
    ControlledState::OnEndControl();
}

void ChuJue::Enter() {
    ControlledState::Enter();
    _role->Rotate().StopRotate();
    if (RoleSkill* skills = _role->Skill()) skills->StopAllSkill();
    Hold({Invincible, BaTi, Not_Targetable});
    // A start that fails only clears enable. The steps below still run, so that the end event and
    // the camera release in Exit have their counterparts.
    if (!base::Guard("finisher", [this] { StartFinisher(); })) enable = false;
    AllowFreeCamera(false);
    _role->OnEvent(EventNotify::ChuJueStart);
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVNET_QTE_CHUJUE_START);
}

void ChuJue::StartFinisher() {
    // The target may have gone or stopped waiting since this state was requested. Then chujue
    // stays empty, and the first Update clears enable.
    const auto* waiting = target ? target->Behavior().CurrentAs<ChuJueWait>() : nullptr;
    if (!waiting) return;
    const auto& row = BehaviourConfig::Instance().GetData(waiting->GetChuJueBev(_role->JopType()));
    if (!row) return;
    chujue = NewScript<ChuJueBev>(row);
    chujue->Init(*_role);
    chujue->SetTarget(*target);
    chujue->Start();
}

void ChuJue::Update() {
    // The extra reference notices when the script ends this state during its own update: Exit then
    // releases and retires it, and chujue can no longer be used here.
    const base::Ref<ChuJueBev> finisher = chujue.get();
    if (!finisher || !finisher->Enable() || !base::Guard("finisher", [&] { finisher->Update(); })) enable = false;
    if (!finisher) return; // none, or it has ended this state
    isFinished = finisher->Finished();
    if (finisher->Free()) EndControl();
}

void ChuJue::Exit() {
    ControlledState::Exit();
    // Ownership leaves chujue before Break runs, so anything called back from there finds no
    // finisher. Retire takes the pointer instead of a plain delete because the script's Update may
    // still be on the stack.
    if (ChuJueBev* finisher = chujue.release()) {
        base::Guard("finisher", [&] { finisher->Break(); });
        base::Retire(finisher);
    }
    _role->OnEvent(EventNotify::ChuJueEnd);
    AllowFreeCamera(true);
}

BehaviourParam ChuJueWait::CreatParam(std::shared_ptr<ChuJueWaitNormal> waitLogic) {
    return {.ObjectParam = base::ObjectRef(std::move(waitLogic))};
}

void ChuJueWait::SetData(const BehaviourParam& param) { wait = param.ObjectParam.AsShared<ChuJueWaitNormal>(); }
// Gives 0 before SetData, whereas the methods below use the wait logic unchecked and need it set.
float ChuJueWait::WaitTime() const { return wait ? wait->Length() : 0; }
int ChuJueWait::GetChuJueBev(int playerType) const { return wait->GetChuJueBev(playerType); }
void ChuJueWait::Update() { isFinished = wait->WaitOver(); }

void ChuJueWait::Enter() {
    BeControledState::Enter();
    // Starts the clock that WaitOver reads, so it must come before the first Update.
    wait->OnStartWait();
    _role->UI().ShowMonsterQTE(wait->Length());
    ChuJueController::Instance().Add(*_role);
}

void ChuJueWait::Exit() {
    BeControledState::Exit();
    wait->OnEndWait();
    _role->UI().HideMonsterQTE();
    ChuJueController::Instance().Remove(*_role);
}

// Lets the wait logic choose what follows, such as LayUp for a monster that was lying down.
void ChuJueWait::FinishHandle() {
    BeControledState::FinishHandle();
    wait->NextBahaviour();
}

void ChuJueFree::Update() { isFinished = _role->Animation().HasEnded(); }
