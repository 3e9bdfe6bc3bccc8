/*
 * Fills a zone with random places, draws its box, and writes the pose of edited point nodes back
 * into the lists of their PosRotData, in local coordinates.
 */
#include "world/scene/PosRotData.h"

#include "base/Random.h"
#include "common/geometry/ClientTools.h"
#include "engine/core/Node.h"
#include "engine/render/Graphics.h"

using base::Vec3;

// Only adds: places already there are kept, and a smaller PosCount removes none. With 3 places and
// a count of 5, two are drawn.
void PosRotData::Init(Vec3 size) {
    while (std::ssize(PosList) < PosCount) PosList.push_back(RandomPlace(size));
    if (RotList.size() < PosList.size()) RotList.resize(PosList.size());
}

Vec3 PosRotData::RandomPlace(Vec3 size) {
    return {base::Random::Range(-size.x / 2, size.x / 2), 0, base::Random::Range(-size.z / 2, size.z / 2)};
}

void PosRotData::DrawZone(const engine::Node& node, Vec3 size, base::Color color) {
    // The bits of a corner's number say on which side of each axis it lies.
    const auto corner = [&](int bits) {
        return node.TransformPoint(
            Scale(size, {bits & 1 ? 0.5f : -0.5f, bits & 2 ? 1.0f : 0.0f, bits & 4 ? 0.5f : -0.5f}));
    };
    engine::Gizmos::SetColor(color);
    // Starting only from corners whose bit for the axis is clear draws each of the 12 edges once.
    for (int from = 0; from < 8; ++from)
        for (const int axis : {1, 2, 4})
            if (!(from & axis)) engine::Gizmos::DrawLine(corner(from), corner(from | axis));
}

void PosRotPoint::AutoSetToMap() {
    PosRotData* data = posRotData();
    if (!data) return;
    engine::Node& node = *GetNode();
    const Vec3 position = node.Position();
    if (data->isSnapMap) node.SetPosition(Common::ClientTools::PhysicsCheckGroundY(position) + Vec3::Up * 0.2f);
    // Read after the snap, so that the list gets the place on the ground.
    base::At(data->PosList, index) = node.LocalPosition();
}

void PosRotPoint::SetPosAndRot() {
    PosRotData* data = posRotData();
    if (!data) return;
    base::At(data->PosList, index) = GetNode()->LocalPosition();
    base::At(data->RotList, index) = GetNode()->LocalEulerAngles();
}
