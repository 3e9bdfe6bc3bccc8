/*
 * Multiplies four factors into one time scale and sets it in the engine. The general change and
 * the hit stop each live in a TimeScaleChanger with a priority and a duration; pause and cover are
 * plain 0 or 1. Whatever alters a factor calls Apply afterwards, and Update, which the constructor
 * hands to KemoUpdate, ends changes whose time is over. The counter of accepted general changes
 * lets LeaveMap and EndChange recognise whether the one they mean is still in place.
 */
#include "common/framework/TimeController.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "common/time/KemoUpdate.h"
#include "engine/core/Time.h"

TimeController::TimeController() { KemoUpdate::Creat({this, &TimeController::Update}, "TimeController"); }

void TimeController::Register() { Man::Event().Register(EventDefine::TimeScale, {this, &TimeController::OnTimeScale}); }

void TimeController::OnTimeScale(EventDefine eveID, const base::VariantList& param) {
    if (eveID != EventDefine::TimeScale || param.size() != 2) return;
    const float time = param[0].ToFloat(), scale = param[1].ToFloat();
    // Sets the priority back to 0, so the event gets through with its priority of 1 even while a
    // change of priority 5 is in force.
    globleChanger.Recover();
    ChangeTimeScale(time, scale, 1);
    mapChange = changes;
}

void TimeController::LeaveMap() {
    Man::Event().Withdraw(EventDefine::TimeScale);
    if (mapChange) EndChange(*std::exchange(mapChange, std::nullopt));
}

bool TimeController::ChangeTimeScale(float time, float scale, int priority) {
    const bool isAccepted = globleChanger.Start(time, scale, priority);
    if (isAccepted) ++changes;
    Apply();
    return isAccepted;
}

void TimeController::AddHitTimeScaleChange(float time, float scale, int priority) {
    hitChanger.Start(time, scale, priority);
    Apply();
}

void TimeController::RecoverTimeScale() {
    globleChanger.Recover();
    hitChanger.Recover();
    Apply();
}

void TimeController::RocoverGlobeScale() {
    globleChanger.currentScale = 1;
    Apply();
}

void TimeController::EndChange(unsigned change) {
    // With the counter at 5, EndChange(4) leaves the scale alone, since a newer change has
    // replaced number 4.
    if (change == changes) globleChanger.Recover();
    Apply();
}

void TimeController::PauseTime(bool pause) {
    pauseValue = pause ? 0 : 1;
    Apply();
}

void TimeController::CoverGame(bool isCovered) {
    coverValue = isCovered ? 0 : 1;
    Apply();
}

void TimeController::Update() {
    if (globleChanger.currentScale == 1 && hitChanger.currentScale == 1) return;
    globleChanger.Update();
    hitChanger.Update();
    Apply();
}

void TimeController::Apply() const {
    // Scales of 0.5 and 0.1 give 0.05 together; a pause or a cover makes the product 0 without
    // touching the changes, which show again afterwards.
    engine::Time::SetScale(globleChanger.currentScale * hitChanger.currentScale * pauseValue * coverValue);
}

bool TimeController::TimeScaleChanger::Start(float time, float scale, int priority) {
    // An equal priority replaces the running change and starts its time anew.
    if (priority < _priority) return false;
    *this = {priority, scale, time, engine::Time::UnscaledNow()};
    return true;
}

void TimeController::TimeScaleChanger::Update() {
    // Measured in unscaled time, because a change to scale 0 would stop a scaled clock and never
    // end.
    if (currentScale != 1 && keeptime > 0 && engine::Time::UnscaledNow() - startTime >= keeptime) Recover();
}
