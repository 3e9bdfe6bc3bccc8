/*
 * Lends finders for searches and takes them back for reuse. TakeFinder moves one from finderPool,
 * or a new one, into currentFinder, and StartFind or StartFlee sets it going; DestroyPathFinder
 * returns it to the pool. Scene messages decide through pathValid whether anything is lent, and
 * StopAllPath empties both lists when a map closes.
 */
#include "world/scene/PointFinderManager.h"

#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "engine/core/Matrix.h"
#include "engine/core/Node.h"
#include "engine/navigation/NavGraph.h"

using base::Vec3;

PointFinderManager::PointFinderManager() = default;
PointFinderManager::~PointFinderManager() = default;

int PointFinderManager::OnCreate() {
    Man::Message().Register(GlobleMSGType::SceneLoad, {this, &PointFinderManager::OnMessageSceneLoad});
    return 1;
}

void PointFinderManager::OnMessageSceneLoad(const base::ObjectRef& /*sender*/, MSGArgs& args) {
    const auto& load = static_cast<ArgsSceneLoad&>(args);
    // A change of line leaves running searches and pathValid as they are.
    if (load.IsLineChange()) return;
    const bool isEntered = load.State() == SCENE_LOAD_STATE::ENTER;
    // Every state but ENTER ends the searches, and only ENTER with an active graph allows new
    // ones.
    if (!isEntered) StopAllPath();
    pathValid = isEntered && engine::NavGraph::Active();
}

bool PointFinderManager::PathValid() {
    const PointFinderManager* finders = Man::PointFinderMng();
    // Without a manager the answer is true, which is also what pathValid starts with.
    return !finders || finders->pathValid;
}

base::Ref<Finder> PointFinderManager::TakeFinder(bool useMainPath, base::Variant par) {
    if (!pathValid) return nullptr;
    // Made on demand, because StopAllPath destroys it; the next search after that needs a new one.
    if (!pointFinderTrans) {
        pointFinderTrans = engine::Node::Create("PointFinder");
        pointFinderTrans->KeepAcrossSceneLoads();
    }
    // It is listed before it starts: a search may be over inside that call.
    if (finderPool.empty()) {
        currentFinder.emplace_back(std::make_unique<Finder>())->SetParent(pointFinderTrans.Get());
    } else {
        currentFinder.emplace_back(std::move(finderPool.front()))->Spwan();
        finderPool.pop_front();
    }
    Finder& finder = *currentFinder.back();
    finder.autoDestroy = true;
    finder.UseMainPath = useMainPath;
    finder.par = std::move(par);
    return &finder;
}

Finder* PointFinderManager::StartFind(Vec3 startPoint, Vec3 endPoint, HanleFinishSearch finishCall, bool findMainPath) {
    // Held as a Ref and read again after the start, since the search may end inside that call and
    // the finder be handed back or retired by then.
    const base::Ref<Finder> finder = TakeFinder(findMainPath, {});
    if (finder) finder->StartFind(startPoint, endPoint, std::move(finishCall));
    return finder.Get();
}

Finder* PointFinderManager::StartFind(Vec3 startPoint, Vec3 endPoint, HanleFinishSearch finishCall, base::Variant par) {
    const base::Ref<Finder> finder = TakeFinder(false, std::move(par));
    if (finder) finder->StartFind(startPoint, endPoint, std::move(finishCall));
    return finder.Get();
}

Finder* PointFinderManager::StartFlee(Vec3 startPoint, Vec3 avoidPos, float fleeLength, HanleFinishSearch finishCall) {
    const base::Ref<Finder> finder = TakeFinder(false, {});
    if (finder) finder->StartFlee(startPoint, avoidPos, fleeLength, std::move(finishCall));
    return finder.Get();
}

// The pointer is only compared with those in currentFinder, so one that was already handed back is
// harmless here. Up to 30 finders are kept idle; with 30 in the pool, the next one is retired
// instead.
void PointFinderManager::DestroyPathFinder(const Finder* finder) {
    constexpr std::size_t MostIdle = 30;
    const auto found = std::ranges::find(currentFinder, finder, &std::unique_ptr<Finder>::get);
    if (found == currentFinder.end()) return;
    // Taken out of the list before it is released, so that a second call for the same finder
    // during the release would find nothing.
    std::unique_ptr<Finder> done = std::move(*found);
    currentFinder.erase(found);
    if (finderPool.size() >= MostIdle) {
        done->Destroy();
        return base::Retire(done.release());
    }
    done->Release();
    done->EndLife();
    finderPool.push_back(std::move(done));
}

void PointFinderManager::StopAllPath() {
    while (!currentFinder.empty()) DestroyPathFinder(currentFinder.back().get());
    // The running finders have just joined the pool or been retired, so this loop has to come
    // after the one above to catch them all.
    for (std::unique_ptr<Finder>& idle : std::exchange(finderPool, {})) base::Retire(idle.release());
    engine::Destroy(std::exchange(pointFinderTrans, nullptr));
}

// Uses up the length stretch by stretch. For points at x = 0, 3 and 7 and a length of 5, the first
// stretch takes 3 and the remaining 2 lead to x = 5; a length of 20 ends at x = 7.
Vec3 PointFinderManager::GetPointAtLength(std::span<const Vec3> points, float length) {
    if (points.size() < 2) return {};
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Vec3 stretch = points[i] - points[i - 1];
        if (length <= stretch.Length()) return points[i - 1] + stretch.Normalized() * length;
        length -= stretch.Length();
    }
    return points.back();
}

// Inverts the pose, so no part of the scale may be zero. Scale counts too: without rotation, a
// place 4 away along an axis scaled by 2 comes out as 2.
Vec3 PointFinderManager::TransformWorldToLocalPos(Vec3 worldPos, Vec3 pos, Vec3 scale, base::Quat rotation) {
    return engine::Matrix::Pose(pos, rotation, scale).Inverse().Project(worldPos);
}
