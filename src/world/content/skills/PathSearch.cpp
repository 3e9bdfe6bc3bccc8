/*
 * Wraps the path finder so that each search gives one answer unless it is cancelled or replaced.
 * Answer clears the finder and the callback before it calls, so the callback may start the next
 * search itself.
 */
#include "world/content/skills/PathSearch.h"

#include "common/framework/Man.h"
#include "world/scene/PointFinderManager.h"

using base::Vec3;

void PathSearch::Find(Vec3 start, Vec3 end, OnPath onPath) {
    Cancel();
    onPath_ = std::move(onPath);
    finder_ = Man::PointFinderMng()->StartFind(start, end, {this, &PathSearch::Answer}, false);
    // Answers at once when no finder was started, so the callback can run before this method
    // returns.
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
    if (std::exchange(onPath_, {}) && finder) Man::PointFinderMng()->DestroyPathFinder(finder);
}

void PathSearch::Answer(const Points& points, float, const base::Variant&) {
    finder_ = nullptr;
    std::exchange(onPath_, {})(points);
}
