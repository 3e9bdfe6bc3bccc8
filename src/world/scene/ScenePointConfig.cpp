/*
 * Turns stored groups of points into child nodes that can be moved about, and back into records.
 * FromConfig builds one child for each point, RandPos scatters new ones over the zone, AutoSetMap
 * sets them just above the ground and ToConfig reads the children's poses back. While a group is
 * edited the children are what counts; Points carries the id and the zone size along.
 */
#include "world/scene/ScenePointConfig.h"

#include "base/Random.h"
#include "common/nodes/VexaExpand.h"
#include "engine/device/Application.h"
#include "world/scene/PosRotData.h"

using base::Vec3;
using engine::Node;

namespace {

void Place(Node& node, Float3 position, Float3 rotation) {
    node.SetPosition(Vec3(position));
    node.SetEulerAngles(Vec3(rotation));
}

} // namespace

std::shared_ptr<const ScenePoints> ScenePointConfig::Item(int id) const {
    const auto found = data.find(id);
    return found == data.end() ? nullptr : found->second;
}

std::string ScenePointConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/ScenePoints";
}

void ScenePointInspector::FromConfig(const ScenePoints& group) {
    ClearChilds();
    Points = group;
    SetName(group.Name);
    // The parent is placed before its children exist, since moving it later would carry them
    // along.
    Place(*GetNode(), group.Position, group.Rotation);
    Count = static_cast<int>(group.Points.size());
    for (const ScenePoint& point : group.Points)
        Place(*Node::Create(point.Name, GetNode()), point.Position, point.Rotation);
}

const ScenePoints* ScenePointInspector::ToConfig() {
    const Node& node = *GetNode();
    if (Points.ID == 0 || node.ChildCount() == 0) return nullptr;
    // Builds a fresh record whose list of points is empty, so a second call doesn't add the
    // children twice. The pointer handed out is to this member and shows later changes.
    Points = {node.Name(), Points.ID, Points.ZoneSize, Float3(node.Position()), Float3(node.EulerAngles())};
    for (const Node* child : node.Children())
        Points.Points.push_back({child->Name(), Float3(child->Position()), Float3(child->EulerAngles())});
    return &Points;
}

void ScenePointInspector::RandPos() {
    ClearChilds();
    for (int i = 0; i < Count; ++i) {
        Node* point = Node::Create("_" + std::to_string(i), GetNode());
        point->SetLocalPosition(PosRotData::RandomPlace(Vec3(Points.ZoneSize)));
        point->SetEulerAngles({0, static_cast<float>(base::Random::Range(0, 360)), 0});
    }
}

void ScenePointInspector::AutoSetMap() {
    // Count may have been edited since the children were made: 10 with 4 children moves 4.
    for (int i = 0; i < std::min(Count, GetNode()->ChildCount()); ++i) {
        Node& point = *GetNode()->Child(i);
        Vec3 position = point.Position();
        Utility::VexaExpand::GetMapY(position);
        point.SetPosition(position + Vec3::Up * 0.2f);
    }
}

void ScenePointInspector::ClearChilds() { Utility::NodeTools::RemoveAllChild(GetNode(), true); }

void ScenePointInspector::OnDrawGizmos() { PosRotData::DrawZone(*GetNode(), Vec3(Points.ZoneSize), color); }
