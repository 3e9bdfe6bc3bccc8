/*
 * Turns rows of the path table into editable stretches on a scene node and back, and draws the
 * paths being edited. FromConfig splits a row's stretches into separate lists of pauses and
 * tweens, each remembering its place; ToConfig merges them again by that place. The drawing
 * doesn't use those lists but `splines` and `datas`, which have to be filled separately.
 */
#include "render/paths/GoDummyPath.h"

#include "base/Log.h"
#include "engine/core/Node.h"
#include "engine/render/Graphics.h"

using base::Quat;
using base::Vec3;

std::shared_ptr<GoATweenConfigItem> GoDummyPathDelayData::ToConfig() const {
    const auto item = std::make_shared<GoDelayConfigItem>();
    item->duration = duration;
    return item;
}

GoDummyPathTweenData::GoDummyPathTweenData(int index, const GoTweenConfigItem& item)
    : GoDummyPathBaseData(index, item.duration), splineType(item.SplineType), easyType(item.easyType),
      lookAtType(item.lookAtType), nodes(ConvertAll<Vec3>(item.Positions)),
      cNodes(ConvertAll<Vec3>(item.ControlPositions)), dofs(ConvertAll<Vec3>(item.dofs)),
      rotations(ConvertAll<Quat>(item.Rotations)), cRotations(ConvertAll<Quat>(item.ControlRotations)),
      messages(item.messages) {
    // Only a shortage is filled up, with empty lists; surplus lists stay as they are.
    if (messages.size() >= nodes.size()) return;
    base::Log::Warning("a path lacks lists of messages for its nodes");
    messages.resize(nodes.size());
}

// Position `at` may equal the size, which appends; `remove` needs an existing one. Only the
// messages change here, so the caller has to edit the nodes to match.
void GoDummyPathTweenData::Insert(int at) {
    if (at < 0 || at > std::ssize(messages)) base::ThrowIndexOutOfRange(at, messages.size());
    messages.emplace(messages.begin() + at);
}

void GoDummyPathTweenData::remove(int at) {
    if (at < 0 || at >= std::ssize(messages)) base::ThrowIndexOutOfRange(at, messages.size());
    messages.erase(messages.begin() + at);
}

std::shared_ptr<GoATweenConfigItem> GoDummyPathTweenData::ToConfig() const {
    const auto item = std::make_shared<GoTweenConfigItem>();
    item->duration = duration;
    item->SplineType = splineType;
    item->easyType = easyType;
    item->lookAtType = lookAtType;
    item->Positions = ConvertAll<Float3>(nodes);
    item->Rotations = ConvertAll<Float4>(rotations);
    item->ControlPositions = ConvertAll<Float3>(cNodes);
    item->ControlRotations = ConvertAll<Float4>(cRotations);
    item->messages = messages;
    item->dofs = ConvertAll<Float3>(dofs);
    return item;
}

// Replaces the stretches held so far. The counter runs over all items of the row, so both lists
// share one numbering: a tween, a pause and a tween give tweens 0 and 2 and delay 1.
void GoDummyPath::FromConfig(const GoPathConfigItem& row) {
    SetName(row.Name);
    ID = row.ID;
    GetNode()->SetPosition(Vec3(row.Position));
    GetNode()->SetRotation(Quat(row.Rotation));
    relativePosition = row.relativePosition;
    relativeRotation = row.relativeRotation;
    delays.clear();
    tweens.clear();
    for (int i = 0; const auto& item : row.paths) {
        if (const auto* tween = dynamic_cast<const GoTweenConfigItem*>(item.get())) tweens.emplace_back(i, *tween);
        if (const auto* delay = dynamic_cast<const GoDelayConfigItem*>(item.get())) delays.emplace_back(i, *delay);
        ++i;
    }
}

std::shared_ptr<GoPathConfigItem> GoDummyPath::ToConfig() const {
    const auto row = std::make_shared<GoPathConfigItem>(GoPathConfigItem{
        ID, Name(), Float3(GetNode()->Position()), Float4(GetNode()->Rotation()), relativePosition, relativeRotation});
    // Sorts by place without dropping duplicates: with equal places, delays come before tweens, as
    // they are inserted first. The pointers refer into the two vectors, which don't change
    // meanwhile.
    std::multimap<int, const GoDummyPathBaseData*> inOrder;
    for (const auto& delay : delays) inOrder.emplace(delay.index, &delay);
    for (const auto& tween : tweens) inOrder.emplace(tween.index, &tween);
    for (const auto& [index, data] : inOrder) row->paths.push_back(data->ToConfig());
    return row;
}

void GoDummyPath::OnDrawGizmos() {
    const Vec3 position = GetNode()->Position();
    const Quat rotation = GetNode()->Rotation();
    engine::Gizmos::SetColor({1, 0, 1});
    for (const auto& [index, spline] : splines) {
        // The cast yields null for a pause or an empty entry, which is then skipped like a folded
        // one.
        const auto* data = dynamic_cast<const GoDummyPathTweenData*>(base::At(datas, index).get());
        if (!data || data->fold) continue;
        spline->drawGizmos(pathResolution, position, rotation);
        // With a resolution of 50 and 3 nodes there are 150 rays, at 1/150, 2/150 and so on up to
        // 1. Without detail the count is 0, and the loop that divides by it doesn't run.
        const int rays = showDetail ? pathResolution * spline->Solver().Count() : 0;
        for (int i = 1; i <= rays; ++i) {
            const float t = static_cast<float>(i) / static_cast<float>(rays);
            // Sampling through the spline also calls its OnGetDOF, so showing the detail notifies
            // whoever listens there.
            const Vec3 from = position + rotation * spline->getPointOnPath(t);
            engine::Gizmos::DrawLine(from, from + rotation * spline->getRotationOnPath(t) * Vec3::Forward);
        }
    }
}
