#pragma once

#include "base/Enums.h"
#include "common/framework/GameObjCreater.h"
#include "common/framework/LogicObject.h"

#include <memory>

class MSGArgs;

#define GAME_OBJECT_TYPES(X) X(Common, 0) X(RoleModel, 1) X(RoleWeapon, 2) X(OtherSmallGO, 3) X(GameObjMax, 4)
BASE_ENUM(GameObjectType, int, GAME_OBJECT_TYPES)

/// Lends the scene nodes of the local world: bodies, weapons, props. Each kind has a pool of its own. Leaving a scene
/// destroys them all, also those in use.
class GameObjManeger : public LogicObject {
public:
    /// Null for a kind without creator, and when the resource isn't loaded.
    engine::Node* CreatGO(GameObjectType type, int id);
    engine::Node* CreatGO(int id) { return CreatGO(GameObjectType::Common, id); }
    /// Clears the reference.
    void DestroyGO(GameObjectType type, base::Ref<engine::Node>& go);
    void DestroyGO(base::Ref<engine::Node>& go) { DestroyGO(GameObjectType::Common, go); }

    GameObjCreater* GetCreater(GameObjectType type) const { return base::At(creatorColection, type).get(); }
    void AddCreater(GameObjectType type, std::string name, int maxCount);

    int OnCreate() override;
    int OnUpdate() override;

private:
    void OnMessageSceneLoad(const base::ObjectRef& sender, MSGArgs& args);

    std::unique_ptr<GameObjCreater> creatorColection[static_cast<int>(GameObjectType::GameObjMax)];
};

/// A node that a trigger of a scene switches.
struct GameObjectData {
    int sceneObjId = 0;
    base::Ref<engine::Node> Target;
    float delayTime = 0;
    bool isActive = false;

    template<class V>
    void Fields(V& v) {
        v("sceneObjId", sceneObjId);
        v("Target", Target);
        v("delayTime", delayTime);
        v("isActive", isActive);
    }
};
