#pragma once

#include "base/Delegate.h"
#include "base/Math.h"
#include "base/Variant.h"

#include <vector>

class Finder;

/// A search that is sure to answer, with no points when there is no way, as long as its owner calls Update.
class PathSearch : public base::Tracked {
public:
    using Points = std::vector<base::Vec3>;
    using OnPath = base::Delegate<void(const Points& points)>;

    // In place of the search before.
    void Find(base::Vec3 start, base::Vec3 end, OnPath onPath);
    void Flee(base::Vec3 start, base::Vec3 avoided, float length, OnPath onPath);
    void Update();
    void Cancel();

private:
    void Answer(const Points& points, float length, const base::Variant& par);

    base::Ref<Finder> finder_;
    OnPath onPath_;
};
