#pragma once

#include "common/framework/LogicObject.h"
#include "world/motion/Finder.h"

#include <deque>

class MSGArgs;

/// Lends the finders that search ways on the graph of the present map.
class PointFinderManager : public LogicObject {
public:
    PointFinderManager();
    ~PointFinderManager() override;
    int OnCreate() override;

    /// The map has a graph, and is not being closed.
    static bool PathValid();

    // The finder comes back by itself when its search is over, so keep a Ref. Null, and no call, while nothing can be
    // searched.
    Finder* StartFind(base::Vec3 startPoint, base::Vec3 endPoint, HanleFinishSearch finishCall, bool findMainPath);
    Finder* StartFind(base::Vec3 startPoint, base::Vec3 endPoint, HanleFinishSearch finishCall, base::Variant par);
    Finder* StartFlee(base::Vec3 startPoint, base::Vec3 avoidPos, float fleeLength, HanleFinishSearch finishCall);
    /// Nothing happens for one that isn't searching for this manager.
    void DestroyPathFinder(const Finder* finder);
    void StopAllPath();

    /// Along the way from the first point, and no farther than the last. Zero with fewer than two.
    static base::Vec3 GetPointAtLength(std::span<const base::Vec3> points, float length);
    /// In the axes of a node with that pose.
    static base::Vec3 TransformWorldToLocalPos(base::Vec3 worldPos, base::Vec3 pos, base::Vec3 scale,
                                               base::Quat rotation);

private:
    base::Ref<Finder> TakeFinder(bool useMainPath, base::Variant par);
    void OnMessageSceneLoad(const base::ObjectRef& sender, MSGArgs& args);

    base::Ref<engine::Node> pointFinderTrans;
    std::vector<std::unique_ptr<Finder>> currentFinder;
    std::deque<std::unique_ptr<Finder>> finderPool;
    bool pathValid = true;
};
