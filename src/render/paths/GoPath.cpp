/*
 * Builds tween chains and splines from configured paths or from given points, edits the splines
 * inside a chain, and answers questions about a path's start, length and messages. A configured
 * path becomes one chain in which each tween with positions is a spline tween and the other
 * stretches are delays. Each call makes new splines on copies of the row's lists, so editing a
 * chain leaves the table as it was. The edits find their spline by casting the chain's properties,
 * and do nothing when they find none.
 */
#include "render/paths/GoPath.h"

#include "base/Format.h"
#include "base/Log.h"
#include "engine/core/Node.h"
#include "engine/device/Application.h"
#include "render/paths/GoPathConfig.h"

using base::Quat;
using base::Vec3;
using engine::TweenChain;

namespace {

// Makes a new list on each call. A spline edits the very lists that it gets, so sharing the row's
// own would change the configuration.
template<class To, class From>
base::SharedArray<To> NewList(const std::vector<From>& list) {
    return std::make_shared<std::vector<To>>(ConvertAll<To>(list));
}

/// The stretches of a path that are no pauses.
std::vector<const GoTweenConfigItem*> TweenItems(int pathID) {
    // Stays empty for an unknown id, so callers need no check of their own.
    std::vector<const GoTweenConfigItem*> items;
    if (const GoPathConfigItem* row = GoPathConfig::Instance()[pathID])
        for (const auto& item : row->paths)
            if (const auto* tween = dynamic_cast<const GoTweenConfigItem*>(item.get())) items.push_back(tween);
    return items;
}

void AppendPath(TweenChain& chain, base::Ref<engine::Node> tran, float duration, std::shared_ptr<GoSpline> spline,
                bool relativePosition, bool relativeRotation, GoLookAtType lookAtType) {
    auto tween = std::make_shared<engine::PropertyTween>(tran, duration);
    tween->Add(std::make_unique<TransformPathTweenProperty>(std::move(spline), relativePosition, relativeRotation,
                                                            false, false, lookAtType));
    chain.Append(std::move(tween));
}

// Null when the property is of another kind. The spline isn't handed over: use the pointer only
// while the chain keeps its property.
GoSpline* SplineOf(engine::TweenProperty* property) {
    const auto* path = dynamic_cast<TransformPathTweenProperty*>(property);
    return path ? &path->Path() : nullptr;
}

// Searches all properties and takes the first that holds a spline, whereas InsertFirst and
// InsertLast look only at the very first or last property.
GoSpline* FirstSpline(const TweenChain& chain) {
    for (engine::TweenProperty* property : chain.AllProperties())
        if (GoSpline* spline = SplineOf(property)) return spline;
    return nullptr;
}

} // namespace

std::string GoPathConfig::GetPath() { return engine::Application::Get().dataFolder.string() + "/_SRC/Config/GoPath"; }

std::shared_ptr<GoSpline> GoTweenConfigItem::MakeSpline() const {
    return std::make_shared<GoSpline>(SplineType, NewList<Vec3>(Positions), NewList<Quat>(Rotations),
                                      NewList<Vec3>(ControlPositions), NewList<Quat>(ControlRotations),
                                      NewList<Vec3>(dofs));
}

engine::TweenChainPtr GoPath::CreatePath(base::Ref<engine::Node> tran, int pathID, Handler onBegin, Handler onEnd,
                                         const GoSpline::DofHandler& OnDOF) {
    const GoPathConfigItem* row = GoPathConfig::Instance()[pathID];
    if (!row) return nullptr;
    const auto chain = std::make_shared<TweenChain>();
    chain->onBegin = std::move(onBegin);
    chain->onComplete = std::move(onEnd);
    for (const auto& item : row->paths) {
        const auto* tween = dynamic_cast<const GoTweenConfigItem*>(item.get());
        if (tween && !tween->Positions.empty()) {
            const auto spline = tween->MakeSpline();
            // Every spline of the chain gets the handler, so it hears of depth of field along the
            // whole path and not just on the first stretch.
            spline->OnGetDOF = OnDOF;
            AppendPath(*chain, tran, item->duration, spline, row->relativePosition, row->relativeRotation,
                       tween->lookAtType);
        } else if (item) {
            // A tween without positions has nothing to follow, but still takes its time as a
            // pause. The later stretches thus start when they should, and the chain lasts as long
            // as GetMaxLength says. Null items are left out in both places.
            chain->AppendDelay(item->duration);
        }
    }
    return chain;
}

// Pauses leave no gap in the result, so an index here isn't the place in the row: for a tween, a
// pause and a tween, the second spline belongs to item 2.
std::vector<std::shared_ptr<GoSpline>> GoPath::CreatePath(int pathID) {
    std::vector<std::shared_ptr<GoSpline>> splines;
    for (const GoTweenConfigItem* item : TweenItems(pathID)) splines.push_back(item->MakeSpline());
    return splines;
}

engine::TweenChainPtr GoPath::CreatePathFromPoints(base::Ref<engine::Node> tran, float duration,
                                                   GoSplineType splineType, GoSpline::Points positions,
                                                   GoSpline::Rotations rotations, bool relative,
                                                   GoLookAtType lookAtType, Handler onEnd) {
    // Only the positions are checked; the rotations are passed on as they come.
    if (!positions || positions->size() < 2) return nullptr;
    const auto chain = std::make_shared<TweenChain>();
    chain->onComplete = std::move(onEnd);
    // The one flag decides for both position and rotation, which a configured path sets
    // separately.
    AppendPath(*chain, tran, duration, std::make_shared<GoSpline>(splineType, positions, rotations), relative, relative,
               lookAtType);
    return chain;
}

void GoPath::Insert(TweenChain& chain, int index, Vec3 position, Quat rotation) {
    if (GoSpline* spline = FirstSpline(chain)) spline->Insert(index, position, rotation);
}

void GoPath::InsertFirst(TweenChain& chain, Vec3 position, Quat rotation) {
    const auto properties = chain.AllProperties();
    GoSpline* spline = properties.empty() ? nullptr : SplineOf(properties.front());
    if (!spline) return;
    // The new node takes over the depth of field of the node that was first, so that each node
    // still has its own, as HasDof requires.
    if (spline->HasDof())
        spline->Insert(0, position, rotation, spline->dofs()->front());
    else
        spline->Insert(0, position, rotation);
}

void GoPath::InsertLast(TweenChain& chain, Vec3 position, Quat rotation) {
    const auto properties = chain.AllProperties();
    if (GoSpline* spline = properties.empty() ? nullptr : SplineOf(properties.back()))
        spline->Append(position, rotation);
}

void GoPath::Append(TweenChain& chain, Vec3 position, Quat rotation) {
    if (GoSpline* spline = FirstSpline(chain)) spline->Append(position, rotation);
}

// Writes both outputs in any case: without a spline they get default values, and only the result
// tells that from a real start.
bool GoPath::FindFirstPoint(int pathID, Vec3& position, Quat& rotation) {
    const auto splines = CreatePath(pathID);
    position = splines.empty() ? Vec3() : splines.front()->getFirstNode();
    rotation = splines.empty() ? Quat() : splines.front()->getFirstRotation();
    return !splines.empty();
}

// Adds up the configured durations and builds no chain. A tween of 2, a pause of 1 and a tween of
// 3 give 6; a null item counts as 0.
float GoPath::GetMaxLength(int pathID) {
    float length = 0;
    if (const GoPathConfigItem* row = GoPathConfig::Instance()[pathID])
        for (const auto& item : row->paths) length += item ? item->duration : 0;
    return length;
}

// Runs through the nodes of all tweens in row order. A node without a list of messages still gets
// an entry, with no messages, so the entries keep matching the nodes; the gap is logged.
std::vector<TweenMessage> GoPath::GetTweenMessage(int pathId) {
    std::vector<TweenMessage> result;
    for (const GoTweenConfigItem* item : TweenItems(pathId))
        for (std::size_t i = 0; i < item->Positions.size(); ++i) {
            result.push_back({Vec3(item->Positions[i])});
            if (i < item->messages.size())
                result.back().messages = item->messages[i];
            else
                base::Log::Warning(base::Format("path {0} has no list of messages for its node {1}", pathId, i));
        }
    return result;
}

// False for a null object, and also for one without a registered type.
bool GoPath::ContainProperty(const base::ObjectRef& obj, std::string_view propertyName) {
    return obj && obj.Type() && obj.Type()->HasOperation(propertyName);
}

bool GoPath::ContainField(const base::ObjectRef& obj, std::string_view fieldName) {
    return obj && obj.Type() && obj.Type()->FindField(fieldName);
}
