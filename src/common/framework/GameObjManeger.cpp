/*
 * Gives each kind of scene node its own GameObjCreater and forwards requests to it. OnCreate fills
 * the creators and subscribes to scene loads; before that, CreatGO returns null and DestroyGO only
 * logs an error, leaving the node alone. OnUpdate ages the pools, and a scene load that leaves the
 * map empties them.
 */
#include "common/framework/GameObjManeger.h"

#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "logic/support/Debug.h"

int GameObjManeger::OnCreate() {
    SetUpdate(true);
    AddCreater(GameObjectType::Common, "GOCommon", 20);
    AddCreater(GameObjectType::RoleModel, "GORoleModel", 20);
    AddCreater(GameObjectType::RoleWeapon, "GORoleWeapon", 3);
    AddCreater(GameObjectType::OtherSmallGO, "GOOther(Camera..)", 10);
    Man::Message().Register(GlobleMSGType::SceneLoad, {this, &GameObjManeger::OnMessageSceneLoad});
    return 1;
}

void GameObjManeger::AddCreater(GameObjectType type, std::string name, int maxCount) {
    auto& creater = base::At(creatorColection, type);
    creater = std::make_unique<GameObjCreater>(std::move(name), maxCount);
    // Makes the parent node for pooled nodes right away, not at the first return.
    creater->TopTrans();
}

engine::Node* GameObjManeger::CreatGO(GameObjectType type, int id) {
    GameObjCreater* creater = GetCreater(type);
    return creater ? creater->CreatGO(id) : nullptr;
}

void GameObjManeger::DestroyGO(GameObjectType type, base::Ref<engine::Node>& go) {
    if (GameObjCreater* creater = GetCreater(type)) return creater->DestroyGO(go);
    ClientLogic::Debug::LogError("no gocreator ,cant destroy this go:", type);
}

int GameObjManeger::OnUpdate() {
    for (const auto& creater : creatorColection)
        if (creater) creater->Tick(engine::Time::UnscaledDelta());
    return 1;
}

void GameObjManeger::OnMessageSceneLoad(const base::ObjectRef&, MSGArgs& args) {
    // The cast to a reference throws std::bad_cast if the message carries arguments of another
    // class.
    if (!dynamic_cast<ArgsSceneLoad&>(args).LeavesMap()) return;
    for (const auto& creater : creatorColection)
        if (creater) creater->ClearNoUseGO();
}
