/*
 * Keeps a list of the paths that are loaded, with one of them as the main path, and holds the
 * tools by which designers edit the nodes of a path. Paths enter and leave the list by OnAdded and
 * OnDestroyed. Editing works on pointTrans: ResetInfo gives each node its PointKemo, which then
 * sets the node on the ground.
 */
#include "world/scene/PathPoints.h"

#include "base/Statics.h"
#include "engine/core/Node.h"
#include "engine/physics/Physics.h"
#include "engine/render/Graphics.h"

using base::Vec3;
using engine::Node;

namespace {

struct LivePaths {
    std::vector<base::Ref<PathPoints>> paths;
    base::Ref<PathPoints> main;
};
base::StaticSlot<LivePaths, base::ResetStage::Base> live;

} // namespace

void PathPoints::OnAdded() {
    live.Get().paths.push_back(this);
    // Where several paths are marked as main, the one added last wins.
    if (isMainPath) live.Get().main = this;
}

void PathPoints::OnDestroyed() {
    std::erase_if(live.Get().paths, [this](const auto& path) { return !path || path == this; });
}

PathPoints* PathPoints::MainPath() { return live.Get().main.Get(); }
const std::vector<Vec3>* PathPoints::GetCurrentMapPath() { return MainPath() ? &MainPath()->points : nullptr; }

// Moves the flag isMainPath together with the reference, so that the two agree. Among paths with
// the same id the one added first is taken.
void PathPoints::SetMainPath(int id) {
    auto& [paths, main] = live.Get();
    if (main && main->ID == id) return;
    if (main) main->isMainPath = false;
    const auto found = std::ranges::find_if(paths, [&](const auto& path) { return path && path->ID == id; });
    main = found == paths.end() ? nullptr : *found;
    if (main) main->isMainPath = true;
}

// Dead nodes are passed over, so the result can be shorter than pointTrans.
std::vector<Vec3> PathPoints::GetPathPoints() const {
    std::vector<Vec3> places;
    for (const auto& node : pointTrans)
        if (node) places.push_back(node->Position());
    return places;
}

std::vector<Float3> PathPoints::ConvertPathToFloat3() const {
    const std::vector<Vec3> places = GetPathPoints();
    return {places.begin(), places.end()};
}

void PathPoints::InsertTrans(int index) {
    // Dead nodes go first, so that an index into places is also the right one into pointTrans.
    std::erase(pointTrans, nullptr);
    const std::vector<Vec3> places = GetPathPoints();
    const auto at = static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(places.size())));
    const auto beyond = [](Vec3 end, Vec3 before) { return end + (end - before).Normalized(); };

    // With points at x = 0 and x = 4, index 1 gives x = 2, index 2 gives x = 5 and index 0 gives x
    // = -1: halfway between neighbours, or one unit beyond an end. A single point has no
    // direction, so the new one goes one unit to its right.
    Node* node = Node::Create("", GetNode());
    if (places.size() == 1)
        node->SetPosition(places[0] + Vec3::Right);
    else if (!places.empty())
        node->SetPosition(at == 0               ? beyond(places[0], places[1])
                          : at == places.size() ? beyond(places[at - 1], places[at - 2])
                                                : (places[at - 1] + places[at]) / 2);
    pointTrans.insert(pointTrans.begin() + static_cast<std::ptrdiff_t>(at), node);
    // Has to come before AdjustPos: it adds the PointKemo that the next line fetches, and hands it
    // the height.
    ResetInfo();
    node->Get<PointKemo>()->AdjustPos();
}

void PathPoints::ResetInfo() {
    std::erase(pointTrans, nullptr);
    for (int index = 0; const auto& node : pointTrans) {
        node->SetName(std::to_string(index));
        node->SetSiblingIndex(-1);
        PointKemo& point = *node->GetOrAdd<PointKemo>();
        point.path = this;
        point.height = height;
        point.index = index++;
    }
}

void PathPoints::AdjustAllPos() {
    ResetInfo();
    for (const auto& node : pointTrans) node->Get<PointKemo>()->AdjustPos();
}

void PathPoints::OnDrawGizmos() {
    constexpr base::Color Red{1, 0, 0}, Cyan{0, 1, 1}, Yellow{1, 1, 0};
    if (!drawPathLine) return;
    // Removes dead nodes before the loop, which uses each node without a check.
    if (std::erase(pointTrans, nullptr) > 0) ResetInfo();
    for (std::size_t i = 1; i < pointTrans.size(); ++i) {
        engine::Gizmos::SetColor(i == 1 ? Red : isMainPath ? Cyan : Yellow);
        engine::Gizmos::DrawLine(pointTrans[i - 1]->Position(), pointTrans[i]->Position());
    }
}

// The ray starts 5 above the point, so that one sunk slightly into the ground still finds it, and
// reaches down to 95 below. Ground at y = 3 and a height of 0.05 give y = 3.05; without a hit the
// point stays.
void PointKemo::AdjustPos() {
    constexpr float Above = 5, Reach = 100;
    if (const auto hit =
            engine::Physics::RayCast(GetNode()->Position() + Vec3::Up * Above, -Vec3::Up, Reach, engine::GroundLayers))
        GetNode()->SetPosition(hit.point + Vec3::Up * height);
    // Taken after the move, so that OnDrawGizmos doesn't mistake this adjustment for one by hand.
    lastPos = GetNode()->Position();
}

void PointKemo::OnDrawGizmos() {
    if (GetNode()->Position() != lastPos) AdjustPos();
}
