#pragma once

#include "common/pools/IPoolObject.h"
#include "engine/core/Node.h"
#include "world/body/CObjectLoadAsyn.h"

namespace engine {
struct NavPath;
class Seeker;
} // namespace engine

/// The points of a path from its start to its end, its length, and what the caller has attached to the search.
using HanleFinishSearch =
    base::Delegate<void(const std::vector<base::Vec3>& pathPoints, float pathLength, const base::Variant& par)>;

/// The place itself where the graph of the map knows it, or else the nearest one that it knows.
base::Vec3 OnGraph(base::Vec3 place);

/// One search at a time on the graph of the map; PointFinderManager lends these. The answer comes in a later frame, but
/// at once and empty when nothing can be searched. A search that fails gives none.
class Finder final : public AsyncObject, public Common::IPoolObject {
public:
    Finder() { CreatSeeker(); }

    base::Vec3 EndPoint; // of the last search for a path
    bool UseMainPath = false;
    base::Ref<const engine::Node> carrier; // of whoever needs the way, such as a raft
    bool autoDestroy = true;               // it goes back to the manager when its search is over
    base::Variant par;

    /// Of its own node.
    void SetParent(engine::Node* parent);
    void StartFind(base::Vec3 startPoint, base::Vec3 endPoint, HanleFinishSearch finishCall);
    void StartFlee(base::Vec3 startPoint, base::Vec3 avoidPoint, float fleeLength, HanleFinishSearch finishCall);
    bool IsFinding() const { return isFinding; }
    /// The search reports nothing.
    void AbortFind();
    /// Ends the search, which reports nothing, and hands the finder back.
    void Abort() override;
    void Destroy();

    bool IsInRecycle() const { return isInRecycle; }
    void Spwan() override;
    void Recycle() override { Release(); }
    void Release() override;

private:
    void CreatSeeker();
    void Begin(HanleFinishSearch finishCall);
    void AnswerNothing(const HanleFinishSearch& finishCall);
    void PathFinish(const engine::NavPath& path);
    void HandBack();

    base::Ref<engine::Seeker> _seeker;
    HanleFinishSearch OnPathFinish;
    bool isFinding = false, isInRecycle = false;
    struct Flight {
        base::Vec3 avoided;
        float length;
    };
    std::optional<Flight> flight_; // when the search is for a way from somebody
};
