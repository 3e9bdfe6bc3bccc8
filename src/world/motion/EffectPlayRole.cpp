/*
 * Starts, unbinds and ends the effects that go with an animation, each at the times given in its
 * table row. Init turns the rows of one id into slots, SetTime moves the clock, and Update
 * compares the clock with every slot. Flags in the slot let each step happen once in a pass, and
 * the slot keeps the unique id by which the running effect is found again. EffectPlayRoleEx drives
 * the same steps from timers, so its owner only starts and stops it.
 */
#include "world/motion/EffectPlayRole.h"

#include "common/framework/Man.h"
#include "common/time/Timer.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectManager.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/roles/Role.h"

using base::Vec3;

void EffectPlayConfig::Init() {
    for (Rows& rows : std::exchange(dataList, {})) {
        std::erase(rows, nullptr);
        if (rows.empty()) continue;
        // The id is read before the list is moved into the map. When two lists share an id, the
        // first one stays and the id is reported.
        const int id = rows.front()->id;
        if (!data.emplace(id, std::move(rows)).second) ReportRepeated(base::ClassOf<EffectPlayConfig>(), id);
    }
}

base::VariantList EffectPlayConfig::GetDataObject(int id) const {
    base::VariantList rows;
    for (const auto& row : GetData(id)) rows.push_back(base::ToVariant(row));
    return rows;
}

void EffectPlayRole::SetParent(Role* role) { _role = role; }
void EffectPlayRole::SetParent(engine::Node* parent) { parentTrans = parent; }

// The slots share the rows but have their own state, so one table entry can serve several players
// at once. Id 0 leaves no slots, and the clock isn't started.
void EffectPlayRole::Init(int playID, float passLength, bool isLoop) {
    playData.clear();
    if (playID == 0) return;
    for (const auto& row : EffectPlayConfig::Instance().GetData(playID)) playData.push_back({row});
    clock_.Start(passLength, isLoop, true);
}

// Without `autoLoop` the clock is merely placed: no slot is reset and nothing plays before the
// next Update. Otherwise the clock gets two callbacks, one to play what is due and one to make the
// slots ready for another pass.
void EffectPlayRole::SetTime(float t, bool autoLoop) {
    if (!autoLoop) return clock_.SetNow(t);
    clock_.Advance(
        t, [this] { PlayDue(); }, [this] { BeginAnew(); });
}

void EffectPlayRole::PlayDue() {
    if (!IsEffective()) return;
    for (PlayData& slot : playData) { // a glow that is over doesn't begin any more: it would last through all passes
        // Marking the slot as started keeps Update from creating the effect. With start 1 and end
        // 2, a jump from 0.5 to 2.5 would otherwise set isEnd while there is nothing to end, and
        // then create a loop that Update no longer ends. An effect that doesn't loop may still
        // begin late.
        const auto effect = EffectConfig::Instance().GetData(slot.logicData->effectID);
        slot.isStartPlay |= IsOver(*slot.logicData) && effect && effect->loop;
    }
    Update();
}

// A loop that is still live keeps its slot, flags included, or the next pass would create a second
// one on top of it. Any other slot is reset to its bare row and forgets its unique id, so its
// effect can start again.
void EffectPlayRole::BeginAnew() {
    for (PlayData& slot : playData)
        if (const EffectObject* effect = FindEffect(slot.effectID); !slot.isLoop || !effect || !effect->IsLive())
            slot = {slot.logicData};
}

// An end time of 0, or one that isn't after the start, means no end: with start 2 and end 1 this
// is never true.
bool EffectPlayRole::IsOver(const EffectLogicData& row) const {
    return row.endTime > 0 && row.endTime > row.startTime && clock_.IsOver(row.endTime);
}

// The exchanges stand behind the time checks, so a flag is set only when its moment has come. The
// start is marked even if no effect could be created, so a failed one isn't tried again in every
// update.
void EffectPlayRole::Update() {
    for (PlayData& slot : playData) {
        const EffectLogicData& row = *slot.logicData;
        if (IsOver(row) && !std::exchange(slot.isEnd, true)) EndEffect(slot.effectID);
        if (clock_.Now() >= row.startTime && !std::exchange(slot.isStartPlay, true))
            if (const EffectObject* effect = FindEffect(CreatEffect(row))) {
                slot.effectID = effect->UniqueID();
                slot.isLoop = effect->IsLoop();
            }
        // This follows the start, so an effect created late is first bound and then released in
        // the same update, and stays where its parent was. ReleaseBind itself sees to it that this
        // happens once.
        if (row.releaseBindTime > row.startTime && clock_.IsOver(row.releaseBindTime)) ReleaseBind(slot);
    }
}

int EffectPlayRole::CreatEffect(const EffectLogicData& row) const {
    EffectManager& effects = *Man::Effect();
    const Vec3 offset(row.positionOffset), angles(row.elurOffset);
    if (row.pointType < 0) return effects.CreatEffect(row.effectID, offset, angles);
    engine::Node* parent = parentTrans.Get();
    // A role takes precedence over the parent node, even where it has no such point: the parent
    // then becomes null and no effect is created.
    if (_role) {
        RoleBody& body = _role->Body();
        const auto point = static_cast<CHILD_EFFECT_POINT>(row.pointType);
        if (row.isBind) return body.BindEffect(row.effectID, point, offset, angles);
        const RoleModelInfo* model = body.BodyInfo();
        parent = row.pointType == 0 ? body.RoleTrans() : model ? model->GetEffectPoint(point) : nullptr;
    }
    if (!parent) return 0;
    const int uniqueID =
        effects.CreatEffect(row.effectID, parent->TransformPoint(offset), parent->EulerAngles() + angles);
    // Only an effect without a role gets here bound, since the body has already taken care of the
    // others. It was created with world angles, so the row's angles are set again as local ones.
    if (EffectObject* effect = row.isBind ? FindEffect(uniqueID) : nullptr) {
        effect->SetParent(parent);
        effect->GetNode()->SetLocalEulerAngles(angles);
    }
    return uniqueID;
}

// The slot is marked before the effect is looked up, so one that is already gone isn't searched
// for again. The body has to let go of the effect as well as the node.
void EffectPlayRole::ReleaseBind(PlayData& slot) const {
    if (!slot.logicData->isBind || std::exchange(slot.isReleaseBind, true)) return;
    EffectObject* effect = FindEffect(slot.effectID);
    if (!effect) return;
    if (_role) _role->Body().DetachEffect(effect);
    effect->ClearParent();
}

// Loops would not end by themselves, so they are told to die. The others are unbound and may play
// to their end, unless the row wants them destroyed. With the slots cleared, a second call does
// nothing.
void EffectPlayRole::End() {
    for (PlayData& slot : playData) {
        EffectObject* effect = FindEffect(slot.effectID);
        if (!effect) continue;
        if (slot.isLoop) {
            effect->Die();
            continue;
        }
        ReleaseBind(slot);
        if (slot.logicData->endDestroy) effect->Destroy();
    }
    playData.clear();
}

void EffectPlayRole::Destroy() {
    for (const PlayData& slot : playData) EndEffect(slot.effectID, false);
    playData.clear();
}

void EffectPlayRoleEx::Init(float totalTime, Role* role, int playID, float passLength, bool isLoop) {
    using OnTimer = Utils::Timer::OnTimer;
    // A run still in progress must end first, while the slots and the role are still its own.
    Stop();
    SetParent(role);
    EffectPlayRole::Init(playID, passLength, isLoop);
    const auto step = [this](Utils::Timer& timer) {
        SetTime(timer.Elapse());
        Update();
    };
    timer1 = Utils::UpdateTimer::Create(OnTimer::Guarded(this, step), false);
    // Without a total time the null also replaces the end timer of an earlier Init, which Start
    // would otherwise set going again.
    timer2 = totalTime > 0 ? Utils::DelayTimer::Create(
                                 totalTime, OnTimer::Guarded(this, [this](Utils::Timer&) { InternalEnd(); }), false)
                           : nullptr;
}

void EffectPlayRoleEx::Start() {
    if (std::exchange(State, EffectPlayRoleExState::Running) == EffectPlayRoleExState::Running) return;
    for (const auto& timer : {timer1, timer2})
        if (timer) timer->Active();
}

// Only a running player can end, so Stop after InternalEnd changes nothing and the state remains
// Ending.
void EffectPlayRoleEx::EndAs(EffectPlayRoleExState next) {
    if (State != EffectPlayRoleExState::Running) return;
    State = next;
    End();
    StopTimers();
}

void EffectPlayRoleEx::StopTimers() {
    for (const auto& timer : {timer1, timer2})
        if (timer) timer->Cleanup();
}
