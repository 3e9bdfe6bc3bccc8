/*
 * A pair of bounds, stored by name, from which each call draws a new number.
 */
#pragma once

#include "base/Random.h"

struct RangeValue {
    float min = 0, max = 0;

    /// Both ends included.
    float GetRandomValue() const { return base::Random::Range(min, max); }

    template<class V>
    void Fields(V& v) {
        v("min", min);
        v("max", max);
    }
};
