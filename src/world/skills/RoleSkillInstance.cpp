/*
 * Carries out the uses of one skill and keeps its cool-down. Active starts the script, lists the
 * instance with its element and normally begins the cool-down; Tick then steps the script until it
 * no longer runs, and tells the element and the role of the end. Two flags share this work: Stop
 * clears isScriptRunning at once, while skillRuning stays set so that the next Tick can still tell
 * the end. InitData and Bind have to come before a use, since the rows, the role and the element
 * are read unchecked.
 */
#include "world/skills/RoleSkillInstance.h"

#include "base/Random.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "resources/tables/WithRow.h"
#include "script/host/UIEventManager.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleValueHandleCenter.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/Skill.h"
#include "world/skills/SkillRecords.h"

using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;

namespace {
constexpr int RollSlot = 6; // on the skill bar
}

RoleSkillInstance::RoleSkillInstance()
    : coolDownTimer(Utils::DelayTimer::Create(0, {this, &RoleSkillInstance::OnCoolDownTimerEnd}, false)) {}

// The timer is shared and calls back through a bare `this`, so it is cleaned up before the
// instance goes.
RoleSkillInstance::~RoleSkillInstance() { coolDownTimer->Cleanup(); }

// The rows go in first, because ID() and SetLevel both read them.
void RoleSkillInstance::InitData(base::Shared<SkillBaseData> bData, base::Shared<LocalLogicData> logicData) {
    skillBaseData = std::move(bData);
    skillLocalData = std::move(logicData);
    att->skillID = ID();
    SetLevel(1);
}

void RoleSkillInstance::Bind(Role& role, RoleSkill& element) {
    _role = &role;
    element_ = &element;
}

void RoleSkillInstance::SetLevel(int level) {
    if (level <= 0) return;
    currentLevel = level;
    CalculateValues();
}

void RoleSkillInstance::SetSkillInfo(const ClientSkillInfo& info) {
    currentLevel = static_cast<int>(info.uiSkillLevel);
    index = info.uiSkillPos;
    CalculateValues();
}

// The position is taken even when SetLevel ignores the level.
void RoleSkillInstance::SetSkillRuneInfo(int level, int skillIndex) {
    index = skillIndex;
    SetLevel(level);
}

std::unique_ptr<Skill> RoleSkillInstance::CreatNewSkill() {
    auto script = NewScript<Skill>(skillLocalData);
    script->id = ID();
    script->SetController(*this);
    script->Init(*_role);
    script->OnSpellStart.Add({this, &RoleSkillInstance::SpellStart});
    script->OnSpellEnd.Add({this, &RoleSkillInstance::SpellEnd});
    script->SetEnable(false);
    return script;
}

Skill* RoleSkillInstance::OrignSkill() {
    // If making the script fails, orignSkill stays null and the next call tries again.
    if (!orignSkill) base::Guard(("skill " + std::to_string(ID())).c_str(), [this] { orignSkill = CreatNewSkill(); });
    return orignSkill.get();
}

bool RoleSkillInstance::IsAnimationSkill() { return OrignSkill() && orignSkill->IsAnimationSpell(); }

void RoleSkillInstance::ApplyPassiveAbility() {
    if (OrignSkill()) base::Guard("passive skill", [this] { orignSkill->OnApplyPassiveAbility(); });
}

void RoleSkillInstance::RemovePassiveAbility() {
    // Asks the member and not OrignSkill(), so that no script is made just to take away an ability
    // it never applied.
    if (orignSkill) base::Guard("passive skill", [this] { orignSkill->OnRemovePassiveAbility(); });
}

Skill* RoleSkillInstance::Active(ITargetable* target, base::Vec3 targetDirection) {
    const base::Ref<Skill> script = OrignSkill();
    if (!script) return nullptr;
    // Held locally, since a Recycle during the start clears _role.
    const base::Ref<Role> role = _role;
    script->Break();
    // Breaking the earlier use can run handlers that do away with the script, hence the second
    // check.
    if (!script) return nullptr;

    const SkillBaseData& row = BaseData();
    // A passive skill is only started: it is not listed as running, and has no cool-down, event or
    // message here.
    if (row.useType == Skill_Use_Type::Passive) {
        script->Attempt([&] { script->Start(); });
        return script.Get();
    }
    if (row.targetType == Skill_Target_Type::None) target = nullptr;
    // With None both target and direction are dropped, with Target only the direction; other types
    // keep both.
    if (row.targetType == Skill_Target_Type::None || row.targetType == Skill_Target_Type::Target) targetDirection = {};

    // Listed first, so that whatever stops the role's skills inside the start stops this one too.
    isScriptRunning = skillRuning = true;
    element_->OnSkillStartRuning(*this);
    const auto start = [&] {
        script->SetTarget(target, targetDirection);
        script->Start();
    };
    script->Attempt(std::ref(start)); // without an allocation for what it captures
    if (script) role->OnEvent(EventNotify::ActiveSkill, {.ObjectParam = base::ObjectRef(this)});
    if (!script) return nullptr; // the role has gone meanwhile

    if (!script->CustomCoolDown()) StartCoolDown();
    if (const auto& messages = row.activeMessage; !messages.empty())
        base::Guard("message of a skill", [&] {
            Man::Event().Send(base::At(messages, base::Random::Range(0, static_cast<int>(messages.size()))));
        });
    return script.Get();
}

void RoleSkillInstance::ShowCoolDown(float left) const {
    // The roll skill shows on its fixed slot whatever its index; any other skill without a slot
    // shows nothing.
    const int slot = ID() == element_->RollSkillID() ? RollSlot : index;
    if (slot == NoSlot) return;
    const float whole = BaseData().coolDownTime;
    if (_role.Get() == Man::Roles()->Current())
        UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SKILL_CD_UPDATE2, slot, left, whole);
    if (_role && substitudeID == _role->StaticID())
        UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_SKILL_CD_UPDATE3, slot, left, whole);
}

void RoleSkillInstance::Tick() {
    if (!skillRuning) return;
    if (isScriptRunning) {
        const base::Ref<Skill> script = orignSkill.get();
        // A script that is finished here still gets its Update, and the use goes on for as long as
        // IsRunning holds.
        if (script->Finished()) script->Finish();
        if (script) script->Update();
        if (!script || script->IsRunning()) return;
        script->Finish();
        if (!script) return;
    }
    // Cleared before the calls below, so that a new use begun by one of their handlers keeps its
    // flags.
    isScriptRunning = skillRuning = false;
    element_->OnSkillEndRuning(*this);
    _role->OnEvent(EventNotify::EndSkill, {.ObjectParam = base::ObjectRef(this)});
}

void RoleSkillInstance::Stop() {
    // The flag falls before Break, so a Stop that comes back from inside it does nothing.
    if (std::exchange(isScriptRunning, false)) orignSkill->Break();
}

void RoleSkillInstance::Destroy() {
    if (isScriptRunning && orignSkill->Enable()) orignSkill->Destroy();
    coolDownTimer->Cleanup();
}

void RoleSkillInstance::SpellEnd() {
    OnSpellEnd.Raise(*this);
    // Checked after the handlers above, as one of them may have recycled the instance.
    if (_role) _role->OnEvent(EventNotify::EndSpellAni, {.ObjectParam = base::ObjectRef(this)});
}

bool RoleSkillInstance::IsSkillAvaiable() const {
    const float prepareTime = BaseData().battlePrepareTime;
    // With a battlePrepareTime of 5 and ResetPrepareTime called at 100, the skill is refused at
    // 103 and available from 105. A time of 0 or less skips the wait.
    return skillValid && !isInCool && (prepareTime <= 0 || engine::Time::Now() - addTime >= prepareTime);
}

void RoleSkillInstance::ResetPrepareTime() { addTime = engine::Time::Now(); }

float RoleSkillInstance::LeftCoolDownTime() const {
    return isInCool ? coolDownTimer->GetInterval() - coolDownTimer->Elapse() : 0;
}

float RoleSkillInstance::SKillCDProgress() const {
    // With 4 of 10 seconds left this gives 1 - 4 / 10 = 0.6; a skill that isn't cooling gives 1.
    return isInCool && currentCDTime > 0 ? 1 - LeftCoolDownTime() / currentCDTime : 1;
}

void RoleSkillInstance::StartCoolDown() {
    ShowCoolDown(BaseData().coolDownTime);
    // Comes before the start time is set, because it zeroes it.
    ResetCoolDown();
    lastCoolDownStartTime = engine::Time::Now();
    const base::Variant self[] = {base::ObjectRef(this)};
    // The role's value handlers may change the time of the row; a result of 0 or less means no
    // cool-down and no events.
    currentCDTime = _role->ValueCenter().GetHandledValue(RoleValueType::SkillCD, BaseData().coolDownTime, self);
    if (currentCDTime <= 0) return;
    RunCoolDown(currentCDTime);
    _role->OnEvent(EventNotify::SkillStartCoolDown, {.ObjectParam = base::ObjectRef(this)});
    OnStartCoolDown.Raise(*this);
}

// The timer gets only the rest, while currentCDTime keeps the whole: with cdTime 10 and leftTime
// 4, progress starts at 0.6. A leftTime of 0 changes nothing.
void RoleSkillInstance::SetCoolDownTime(float startTime, float cdTime, float leftTime) {
    if (leftTime == 0) return;
    lastCoolDownStartTime = startTime;
    currentCDTime = cdTime;
    RunCoolDown(leftTime);
}

void RoleSkillInstance::RunCoolDown(float seconds) {
    isInCool = true;
    coolDownTimer->Cleanup();
    coolDownTimer->SetInterval(seconds);
    coolDownTimer->Active();
}

// Raises no event, so listeners of OnCoolDown hear only of a cool-down that ran out.
void RoleSkillInstance::ResetCoolDown() {
    coolDownTimer->Cleanup();
    lastCoolDownStartTime = 0;
    isInCool = false;
}

void RoleSkillInstance::MakeReady() {
    ResetCoolDown();
    ShowCoolDown(0);
}

void RoleSkillInstance::OnCoolDownTimerEnd(Utils::Timer&) {
    // Cleared first, so that handlers already find the skill ready.
    isInCool = false;
    OnCoolDown.Raise(*this);
}

void RoleSkillInstance::OnRemove() {
    OnSpellStart.Clear();
    OnSpellEnd.Clear();
}

void RoleSkillInstance::ClearEventHandle() {
    OnRemove();
    OnCoolDown.Clear();
    OnStartCoolDown.Clear();
}

// Expects the rows to be there still, as SetLevel reads the values from them; Recycle leaves them
// in place.
void RoleSkillInstance::Spwan() {
    index = NoSlot;
    substitudeID = -1;
    currentCDTime = addTime = 0;
    SetLevel(1);
}

void RoleSkillInstance::Recycle() {
    // The script is destroyed while role, element and handlers are still set, since its end may
    // come back through SpellEnd.
    if (orignSkill) base::Guard("destroying a skill", [this] { orignSkill->Destroy(); });
    base::Retire(orignSkill.release());
    // With skillRuning cleared, a later Tick returns before it touches the element, and the end of
    // a broken use is not told.
    isScriptRunning = skillRuning = false;
    ResetCoolDown();
    ClearEventHandle();
    _role = nullptr;
    element_ = nullptr;
}
