/*
 * Picks the point of a target to aim at, with its position as fallback.
 */
#include "world/targeting/ITargetable.h"

#include "common/nodes/TransformObject.h"

base::Vec3 CentreOf(const ITargetable& target) {
    const TransformObject* centre = target.GetTargetTrans();
    return centre ? centre->Position() : target.Position();
}
