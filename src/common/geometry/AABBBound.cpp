/*
 * Stretches the box on each axis until it holds a new point, or starts it there while it is empty.
 */
#include "common/geometry/AABBBound.h"

namespace Common {

void AABBBound::AddPoint(base::Vec3 pos) {
    if (empty) return SetMinMax(pos, pos);
    // Comparisons with NaN are false, so such a coordinate moves neither side.
    for (float base::Vec3::*axis : {&base::Vec3::x, &base::Vec3::y, &base::Vec3::z}) {
        if (pos.*axis < min.*axis) min.*axis = pos.*axis;
        if (pos.*axis > max.*axis) max.*axis = pos.*axis;
    }
}

} // namespace Common
