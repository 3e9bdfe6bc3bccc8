/*
 * Runs the steps of a line in a level script. Active starts the delay of a step, Act then sets off
 * all it contains, and End follows after its duration. The line hears of the end from its longest
 * step alone. Steps share one camera, so the line gives it back just when none of them is still
 * flying.
 */
#include "world/level/ActiveLine.h"

#include "engine/core/Time.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/paths/GoPath.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/scene/EventArguments.h"

namespace {

/// False for an object that the map lacks.
template<class T>
bool AddObject(std::vector<std::pair<base::Ref<MarkSceneObject>, T>>& list, int id, T value) {
    MarkSceneObject* object = CheckpointBase::FindSceneObj(id);
    if (!object) return false;
    if (std::ranges::any_of(list, [&](const auto& entry) { return entry.first == object; }))
        throw base::ArgumentError("a step names the marked object " + std::to_string(id) + " twice");
    list.emplace_back(object, value);
    return true;
}

} // namespace

bool CheckpointActiveLineConfigItem::IsHaveControlCamera() const {
    return std::ranges::any_of(actives, [](const auto& step) { return step.camera != 0; });
}

CheckpointActiveConfigItemFunc::CheckpointActiveConfigItemFunc(const CheckpointActiveConfigItem& data) : Data(data) {
    for (const auto& sound : Data.sounds) sounds.push_back(std::make_unique<SoundPairConfigItemFunc>(sound));
    for (const auto& active : Data.actives) AddObject(markActives, active.ID, active.isActive);
    for (const auto& anim : Data.anims) anims.push_back(std::make_unique<AnimationPairConfigItemFunc>(anim));
    // With a camera path of 4, a move of 6 and a delay of 2, duration becomes 8. A move whose
    // object is missing does not count.
    if (Data.camera != 0) duration = GoPath::GetMaxLength(Data.camera);
    for (const auto& move : Data.moves)
        if (AddObject(markMoves, move.ID, move.pathID))
            duration = std::max(duration, GoPath::GetMaxLength(move.pathID));
    duration += Data.delay;
}

void CheckpointActiveConfigItemFunc::Act() {
    // A step that acts again first ends the moves of its run before, so that no object follows two
    // paths.
    for (const auto& [tween, object] : std::exchange(tweenMoves, {})) CleanupFunc::CleanupKept(tween);
    for (const auto& [object, isActive] : markActives)
        if (object) object->SetActive(isActive);
    for (const auto& effect : Data.effects)
        effects.emplace_back(std::make_unique<EffectPairConfigItemFunc>(effect))->Active();
    CleanupFunc::Active(sounds);
    CleanupFunc::Active(anims);

    for (const auto& [object, pathID] : markMoves)
        if (const auto tween = object ? GoPath::CreatePath(object->GetNode(), pathID, {}, {}) : nullptr) {
            tween->Restart();
            tweenMoves.emplace_back(tween, object);
        }
    engine::TweenPtr before = std::exchange(cameraTween, nullptr);
    if (Data.camera != 0)
        cameraTween = CamerasManager::Camera().StartMoveAnimatorSmooth(
            Data.camera, {}, {this, &CheckpointActiveConfigItemFunc::StopCamera}, true);
    // The flight before is ended directly and not by StopCamera, which would give the camera back
    // just as the new flight has taken it.
    CleanupFunc::Cleanup(before);
    if (Data.shake != 0) CamerasManager::Camera().Shake().StartShake(Data.shake);
    SendTextEvents(Data.messages);
    // Each timer carries the number of its run. If the step acts again before the first timer is
    // due, run 1 meets run_ 2 and leaves the newer moves and camera alone, but still reports its
    // end.
    After(duration, [this, run = ++run_] { End(run); });
}

void CheckpointActiveConfigItemFunc::End(unsigned run) {
    if (run == run_) {
        // Timers come before tweens in a frame: without a delay the longest move has its last step still before it. The
        // camera takes it at once, as whoever hears of the end may clean up or begin another flight.
        if (cameraTween && cameraTween->IsArriving()) cameraTween->Finish();
        StopCamera();
        // With frames of 0.02 seconds, moves with up to 0.04 left may still arrive.
        StopMoves(2 * engine::Time::Delta());
    }
    onEnd();
}

void CheckpointActiveConfigItemFunc::StopCamera() {
    // A step without a flight must not take the camera from another step.
    if (!cameraTween) return;
    CleanupFunc::Cleanup(cameraTween);
    CamerasManager::Camera().GiveBack();
}

void CheckpointActiveConfigItemFunc::StopMoves(float grace) {
    // The list is emptied first, and just the moves that may still arrive are put back; finished
    // ones drop out.
    for (const auto& move : std::exchange(tweenMoves, {})) {
        if (!move.first->IsPlaying()) continue;
        if (move.first->Duration() - move.first->Elapsed() > grace)
            CleanupFunc::CleanupKept(move);
        else
            tweenMoves.push_back(move);
    }
}

void CheckpointActiveConfigItemFunc::Cleanup() {
    // Timers go first, so that no Act or End comes after the rest is undone.
    StopTimers();
    StopCamera();
    StopMoves(0);
    CleanupFunc::Cleanup(anims);
    CleanupFunc::Cleanup(markActives);
    CleanupFunc::Cleanup(sounds);
    CleanupFunc::Cleanup(effects);
}

CheckpointActiveLineConfigItemFunc::CheckpointActiveLineConfigItemFunc(const CheckpointActiveLineConfigItem& data) {
    for (const auto& step : data.actives) actives.push_back(std::make_unique<CheckpointActiveConfigItemFunc>(step));
    if (actives.empty()) return;
    // An empty line has returned above, as there would be no element to dereference. Of equally
    // long steps the first gets the callback.
    const auto& longest = *std::ranges::max_element(actives, {}, &CheckpointActiveConfigItemFunc::Duration);
    longest->SetOnEnd([this, hasCamera = data.IsHaveControlCamera()] {
        if (hasCamera && std::ranges::none_of(actives, [](const auto& step) { return step->IsFlying(); }))
            CamerasManager::Camera().GiveBack();
        OnEnd();
    });
}
