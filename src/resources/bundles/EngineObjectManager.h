#pragma once

#include "common/framework/GameObjCreater.h"
#include "common/objects/IDGenerator.h"
#include "common/objects/Singleton.h"
#include "engine/core/Node.h"

#include <unordered_map>

namespace Com::Res {

/// Lends the objects of loaded resources. A resource that nobody borrows any more is unloaded after a while.
class EngineObjectManager : public Common::Singleton<EngineObjectManager, base::ResetStage::Resources> {
public:
    /// The id under which it is given back; 0, and null, for a resource that isn't loaded.
    template<class T>
    int GetEngineObject(int resID, T*& object) {
        engine::Object* found = nullptr;
        const int useID = Borrow(resID, found);
        object = dynamic_cast<T*>(found);
        return useID;
    }
    /// Clears the id. Below 0 the manager chooses the delay.
    void ReturnEngineObject(int& useID, float delay = -1);
    /// Unloads the resource after the delay, unless somebody borrows it meanwhile.
    void StartDelay(int resID, float delay = -1);
    /// The longer delay, for what is borrowed often, is not used yet.
    void SetDelayTime(float min, float /*max*/) { minDelay_ = min; }
    void Tick(float delta);

private:
    int Borrow(int resID, engine::Object*& object);

    Common::IDGenerator ids_;
    std::unordered_map<int, int> borrowed_; // resources by use id
    std::unordered_map<int, float> delays_; // seconds until an unused resource goes
    float minDelay_ = 30;
};

/// Makes scene nodes from the templates of loaded resources.
class GameObjectManager : public Common::Singleton<GameObjectManager, base::ResetStage::Resources>,
                          public GameObjectSource {
public:
    GameObjectManager();
    ~GameObjectManager() override;
    engine::Node* Creat(int id) override;
    void Destroy(base::Ref<engine::Node>& go, float resTime) override;

private:
    std::unordered_map<int, int> uses_; // use ids by instance id of the node
};

} // namespace Com::Res
