#pragma once

#include "engine/core/Node.h"

#include <string>
#include <unordered_map>
#include <vector>

/// Makes scene nodes from loaded resources and takes them back: the part of the resource layer that creators need. The
/// layer sets itself before the first node is asked for.
class GameObjectSource {
public:
    virtual ~GameObjectSource() = default;
    /// A copy that survives scene loads; null when the resource isn't loaded.
    virtual engine::Node* Creat(int id) = 0;
    /// Destroys any node and clears the reference. Of one that was made here, the resource is free after `resTime`
    /// seconds; below 0 the layer chooses the time.
    virtual void Destroy(base::Ref<engine::Node>& go, float resTime) = 0;

    static GameObjectSource& Get();
    /// Stays in use until another one, or null, is set.
    static void Set(GameObjectSource* source);
};

/// Lends scene nodes by resource. Those that come back wait for 20 seconds, hidden below a node of its own, to be lent
/// again; the one that has waited longest goes out first. Pooled nodes stay the same to those who refer to them, since
/// the parts of a copied template refer to each other.
class GameObjCreater {
public:
    /// Without room in the pool, nodes are destroyed when they come back.
    explicit GameObjCreater(std::string createrName, int poolMaxNum = 20)
        : name(std::move(createrName)), maxCount(poolMaxNum) {}

    engine::Node* TopTrans();

    /// Active; the caller places it. Null when the resource isn't loaded.
    engine::Node* CreatGO(int id);
    /// Takes a node back and clears the caller's reference. One that was made elsewhere is destroyed.
    void DestroyGO(base::Ref<engine::Node>& go);
    /// Once a second one node that has waited too long is destroyed.
    void Tick(float delta);
    /// Destroys every node that was made here, also those in use.
    void ClearNoUseGO();

private:
    struct Made {
        base::Ref<engine::Node> go;
        int resID;
    };
    struct Pooled {
        base::Ref<engine::Node> go;
        int resID;
        float life; // seconds
    };

    engine::Node* CreatGOByID(int resID);
    void DeleteGO(base::Ref<engine::Node>& go);
    void DeletePooled(std::size_t index);

    std::string name;
    int maxCount;
    std::unordered_map<int, Made> goMap; // by instance id
    std::vector<Pooled> goPoolLst;       // oldest first
    base::Ref<engine::Node> topTrans;
    float deleteTimeCount = 0; // since the last look for expired nodes
};
