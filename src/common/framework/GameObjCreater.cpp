/*
 * Lends scene nodes and keeps returned ones for reuse. goMap holds the nodes made here, lent or
 * pooled, by instance id, while goPoolLst holds just the pooled ones. CreatGO prefers a pooled
 * node of the same resource; DestroyGO puts nodes back, and Tick destroys those that have waited
 * too long.
 */
#include "common/framework/GameObjCreater.h"

#include <algorithm>

using base::Ref;
using engine::Node;

namespace {

constexpr float MaxLife = 20, DeleteFrequency = 1; // seconds

GameObjectSource* source = nullptr;

} // namespace

GameObjectSource& GameObjectSource::Get() { return base::Deref(source, "no source of scene nodes"); }
void GameObjectSource::Set(GameObjectSource* newSource) { source = newSource; }

Node* GameObjCreater::TopTrans() {
    if (!topTrans) {
        topTrans = Node::Create(name);
        topTrans->KeepAcrossSceneLoads();
    }
    return topTrans.Get();
}

Node* GameObjCreater::CreatGO(int id) {
    std::erase_if(goPoolLst, [](const Pooled& pooled) { return !pooled.go; }); // others may have destroyed them
    const auto found =
        std::find_if(goPoolLst.begin(), goPoolLst.end(), [=](const Pooled& pooled) { return pooled.resID == id; });
    if (found == goPoolLst.end()) return CreatGOByID(id);
    Node* go = found->go.Get();
    goPoolLst.erase(found);
    go->SetActive(true);
    return go;
}

Node* GameObjCreater::CreatGOByID(int resID) {
    Node* go = GameObjectSource::Get().Creat(resID);
    if (go) goMap[go->InstanceId()] = {go, resID};
    return go;
}

void GameObjCreater::DestroyGO(Ref<Node>& go) {
    if (!go) return;
    const auto made = goMap.find(go->InstanceId());
    if (made == goMap.end() || maxCount <= 0) return DeleteGO(go);
    const Ref<Node> back = std::exchange(go, nullptr);
    // A node that is already pooled must not be entered twice, or it would be lent to two callers
    // at once.
    if (std::any_of(goPoolLst.begin(), goPoolLst.end(), [&](const Pooled& pooled) { return pooled.go == back; }))
        return;
    // The front entry has waited longest, because returns are appended at the back.
    if (std::ssize(goPoolLst) >= maxCount) DeletePooled(0);
    goPoolLst.push_back({back, made->second.resID, MaxLife});
    back->SetActive(false);
    back->SetParent(TopTrans());
    back->SetLocalScale(base::Vec3::One);
}

void GameObjCreater::DeleteGO(Ref<Node>& go) {
    if (go) goMap.erase(go->InstanceId());
    GameObjectSource::Get().Destroy(go, -1);
}

void GameObjCreater::DeletePooled(std::size_t index) {
    // A copy of the reference, since erasing the entry would destroy the one inside it.
    Ref<Node> go = goPoolLst[index].go;
    goPoolLst.erase(goPoolLst.begin() + static_cast<std::ptrdiff_t>(index));
    DeleteGO(go);
}

void GameObjCreater::Tick(float delta) {
    for (std::size_t i = 0; i < goPoolLst.size(); ++i) {
        float& life = goPoolLst[i].life;
        if (life > 0) life -= delta;
        // The count is 0 in just one tick per round: with a delta of 0.3 it runs 0, 0.3, 0.6, 0.9
        // and then resets, so every fourth tick may destroy a node.
        if (deleteTimeCount != 0 || life > 0) continue;
        DeletePooled(i);
        break;
    }
    deleteTimeCount += delta;
    if (deleteTimeCount >= DeleteFrequency) deleteTimeCount = 0;
}

void GameObjCreater::ClearNoUseGO() {
    deleteTimeCount = 0;
    goPoolLst.clear();
    // Pooled nodes are in goMap too, so this loop reaches them although the pool was cleared
    // before.
    for (auto& [instance, made] : std::exchange(goMap, {})) GameObjectSource::Get().Destroy(made.go, -1);
}
