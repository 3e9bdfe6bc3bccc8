#pragma once

#include "render/paths/GoSpline.h"
#include "render/paths/TweenProperties.h"

/// The text events of one node of a path.
struct TweenMessage {
    base::Vec3 node;
    std::vector<std::string> messages;
};

/// Builds the chains that move a node along a path. They are not started: call `Restart`.
class GoPath {
public:
    using Handler = engine::AbstractTween::Handler;

    /// Null for an unknown id.
    static engine::TweenChainPtr CreatePath(base::Ref<engine::Node> tran, int pathID, Handler onBegin, Handler onEnd,
                                            const GoSpline::DofHandler& OnDOF = {});
    /// One for each stretch that is no pause.
    static std::vector<std::shared_ptr<GoSpline>> CreatePath(int pathID);
    /// Null with fewer than two positions. The lists become the path's own.
    static engine::TweenChainPtr CreatePathFromPoints(base::Ref<engine::Node> tran, float duration,
                                                      GoSplineType splineType, GoSpline::Points positions,
                                                      GoSpline::Rotations rotations, bool relative,
                                                      GoLookAtType lookAtType, Handler onEnd);

    // Edits, before the chain's first update: of its first spline, but InsertLast of its last.
    static void Insert(engine::TweenChain& chain, int index, base::Vec3 position, base::Quat rotation);
    static void InsertFirst(engine::TweenChain& chain, base::Vec3 position, base::Quat rotation);
    static void InsertLast(engine::TweenChain& chain, base::Vec3 position, base::Quat rotation);
    static void Append(engine::TweenChain& chain, base::Vec3 position, base::Quat rotation);

    /// As configured, also for a relative path.
    static bool FindFirstPoint(int pathID, base::Vec3& position, base::Quat& rotation);
    /// Seconds, with the pauses; 0 for an unknown id.
    static float GetMaxLength(int pathID);
    /// One for each node, in the order of the way.
    static std::vector<TweenMessage> GetTweenMessage(int pathId);

    // What the object's registered class has.
    static bool ContainProperty(const base::ObjectRef& obj, std::string_view propertyName);
    static bool ContainField(const base::ObjectRef& obj, std::string_view fieldName);
};
