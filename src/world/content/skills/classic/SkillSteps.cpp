/*
 * Carries out path searches and small effect and event steps for skill scripts. A search keeps a
 * finder and a callback: the callback marks it as waiting, and an answer or a cancel clears both.
 * Starting a search cancels the one before.
 */
#include "world/content/skills/classic/SkillSteps.h"

#include "base/Format.h"
#include "base/Random.h"
#include "common/framework/EventManager.h"
#include "world/scene/EventArguments.h"
#include "world/scene/PointFinderManager.h"

using base::Vec3;

void PathSearch::Find(Vec3 start, Vec3 end, OnPath onPath) {
    Cancel();
    onPath_ = std::move(onPath);
    finder_ = Man::PointFinderMng()->StartFind(start, end, {this, &PathSearch::Answer}, false);
    // Answers at once, without points, if no finder could be started.
    Update();
}

void PathSearch::Flee(Vec3 start, Vec3 avoided, float length, OnPath onPath) {
    Cancel();
    onPath_ = std::move(onPath);
    finder_ = Man::PointFinderMng()->StartFlee(start, avoided, length, {this, &PathSearch::Answer});
    Update();
}

void PathSearch::Update() {
    // A finder that fails goes back to its manager without a word.
    if (onPath_ && !finder_) Answer({}, 0, {});
}

void PathSearch::Cancel() {
    const Finder* finder = std::exchange(finder_, nullptr).Get();
    // A search that has answered has no callback left, so its finder is not destroyed again. After
    // a cancel the old callback is never called.
    if (std::exchange(onPath_, {}) && finder) Man::PointFinderMng()->DestroyPathFinder(finder);
}

void PathSearch::Answer(const Points& points, float, const base::Variant&) {
    finder_ = nullptr;
    // The callback is taken out before it runs, so it may start a new search without losing the
    // new callback.
    std::exchange(onPath_, {})(points);
}

int BindEffectTo(Role& role, int effectID, int point, Float3 offset, Float3 angles) {
    return role.Body().BindEffect(effectID, static_cast<CHILD_EFFECT_POINT>(point), Vec3(offset), Vec3(angles));
}

void MoveEffect(int uniqueID, Vec3 position) {
    if (EffectObject* effect = Man::Effect()->GetEffectByUniqueID(uniqueID)) effect->SetPos(position);
}

Vec3 AnyDirection() { return base::Quat::Euler(0, base::Random::Range(0.0f, 360.0f), 0) * Vec3::Forward; }

void SendUnlessZero(const std::string& message) {
    if (message != "0") SendTextEvent(message);
}

// Stage 12 gives "2(12,Active)".
void ActivateStage(int stageID) { Man::Event().Send(base::Format("2({0},Active)", stageID)); }
