/*
 * Tests the pools that lend out nodes, first alone and then through the manager that holds them.
 * The fixture acts as the object source, so a pool gets new nodes from Creat and passes the ones
 * it drops to Destroy. The tests hold references that turn false once a node is destroyed, and
 * read from them what a pool did. Order and elapsed time decide the results: the node given back
 * first is the first to be lent, pushed out or expired.
 */
#include "base/Log.h"
#include "common/framework/GameObjManeger.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "engine/core/Instantiate.h"
#include "support/logic/ManualClock.h"
#include "world/Register.h"

#include <gtest/gtest.h>

using base::Ref;
using engine::Node;

namespace {

/// Resources 1 and 2 are loaded.
class GameObjCreaterTest : public testing::Test, public GameObjectSource {
protected:
    // Pools create and destroy through the installed source, so it is set before a test makes its
    // first pool and unset when this object goes away.
    GameObjCreaterTest() { Set(this); }
    ~GameObjCreaterTest() override { Set(nullptr); }
    Node* Creat(int id) override {
        // Any other id counts as not loaded, which also keeps id - 1 within the two templates.
        if (id != 1 && id != 2) return nullptr;
        Node* node = engine::Instantiate(*templates[id - 1]);
        node->KeepAcrossSceneLoads();
        return node;
    }
    void Destroy(Ref<Node>& go, float resTime) override {
        EXPECT_EQ(resTime, -1);
        // The caller's reference is emptied before the node is destroyed.
        engine::DestroyNow(std::exchange(go, nullptr));
    }
    // Takes the reference by value: DestroyGO empties this copy, while the caller's own reference
    // turns false only if the node is really destroyed.
    static void GiveBack(GameObjCreater& creater, Ref<Node> node) {
        creater.DestroyGO(node);
        EXPECT_FALSE(node);
    }
    ManualClock clock;
    Node* const templates[2] = {Node::CreateTemplate("sword"), Node::CreateTemplate("axe")};
};

} // namespace

TEST_F(GameObjCreaterTest, LendsTheNodeThatWaitedLongest) {
    GameObjCreater creater("GORoleWeapon", 3);
    const Ref<Node> first = creater.CreatGO(1), second = creater.CreatGO(1), axe = creater.CreatGO(2);
    EXPECT_EQ(first->Name(), "sword");
    EXPECT_FALSE(creater.CreatGO(3)) << "not loaded";
    first->SetLocalScale({5, 5, 5});
    for (const auto& node : {first, second, axe}) GiveBack(creater, node);
    // A node that already waits must not be entered twice; the child count below stays 3.
    GiveBack(creater, first); // once more
    EXPECT_EQ(creater.TopTrans()->Name(), "GORoleWeapon");
    EXPECT_EQ(creater.TopTrans()->ChildCount(), 3);
    EXPECT_FALSE(first->ActiveSelf());
    EXPECT_EQ(first->LocalScale(), base::Vec3::One);
    EXPECT_EQ(creater.CreatGO(2), axe.Get());
    // first was given back before second and both have id 1, so first is lent.
    EXPECT_EQ(creater.CreatGO(1), first.Get());
    EXPECT_TRUE(first->ActiveSelf());
    // second is destroyed while it waits in the pool, so the pool has to pass over it.
    engine::DestroyNow(second);
    EXPECT_TRUE(creater.CreatGO(1)) << "a new one for the one that was destroyed";
}

TEST_F(GameObjCreaterTest, DestroysWhatHasNoPlace) {
    GameObjCreater creater("GORoleWeapon", 3), unpooled("GONone", 0);
    std::vector<Ref<Node>> nodes;
    // The ids run 1, 2, 1, 2.
    for (int i = 0; i < 4; ++i) nodes.push_back(creater.CreatGO(1 + i % 2));
    for (int i = 0; i < 3; ++i) GiveBack(creater, nodes[i]);
    const Ref<Node> foreign = unpooled.CreatGO(1);
    GiveBack(creater, foreign);
    EXPECT_FALSE(foreign);
    EXPECT_TRUE(nodes[0]) << "a foreign node takes no place";
    GiveBack(creater, nodes[3]);
    EXPECT_FALSE(nodes[0]) << "the oldest one made room";
    EXPECT_EQ(creater.TopTrans()->ChildCount(), 3);

    const Ref<Node> once = unpooled.CreatGO(1);
    GiveBack(unpooled, once);
    EXPECT_FALSE(once);
    GiveBack(unpooled, nullptr);

    // nodes[2] is the only waiting node with id 1, so used is that node, lent out when the pool is
    // cleared.
    const Ref<Node> used = creater.CreatGO(1);
    creater.ClearNoUseGO();
    for (const auto& node : nodes) EXPECT_FALSE(node);
    EXPECT_FALSE(used) << "also what is in use";
    EXPECT_TRUE(creater.CreatGO(1));
}

TEST_F(GameObjCreaterTest, DestroysOneExpiredNodeASecond) {
    GameObjCreater creater("GOCommon");
    const Ref<Node> first = creater.CreatGO(1), second = creater.CreatGO(1);
    GiveBack(creater, first);
    GiveBack(creater, second);
    // 39 ticks make 19.5 seconds and the next two 20.5. Both nodes were given back together, yet
    // only first is gone by then; second still exists at 21 and is gone at 21.5.
    for (int i = 0; i < 39; ++i) creater.Tick(0.5f);
    EXPECT_TRUE(first);
    creater.Tick(0.5f);
    creater.Tick(0.5f);
    EXPECT_FALSE(first);
    EXPECT_TRUE(second);
    creater.Tick(0.5f);
    EXPECT_TRUE(second);
    creater.Tick(0.5f);
    EXPECT_FALSE(second);
}

TEST_F(GameObjCreaterTest, TheManagerHasAPoolForEachKindAndClearsThemWhenASceneIsLeft) {
    RegisterWorldFramework();
    const auto made = base::ClassRegistry::Find("GameObjManeger")->Create();
    auto& manager = *static_cast<GameObjManeger*>(made.get());
    base::LogRecorder log;
    Ref<Node> go = manager.CreatGO(1);
    EXPECT_FALSE(go) << "not created yet";
    manager.DestroyGO(GameObjectType::RoleWeapon, go);
    // The single text comes from DestroyGO, so CreatGO returns null before Create without logging.
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"no gocreator ,cant destroy this go:RoleWeapon"});

    manager.Initialize();
    manager.Create();
    EXPECT_TRUE(manager.IsCreate());
    const Ref<Node> body = manager.CreatGO(GameObjectType::RoleModel, 1), prop = manager.CreatGO(2);
    // DestroyGO empties go, while body keeps watching the node.
    go = body;
    manager.DestroyGO(GameObjectType::RoleModel, go);
    EXPECT_EQ(body->Parent()->Name(), "GORoleModel");
    engine::Frame::Step(21);
    manager.OnUpdate();
    EXPECT_FALSE(body) << "expired";

    auto& messages = Man::Message();
    // prop is in use and was not given back. The check at the top of each round shows that it
    // outlives ENTER; only EXIT destroys it.
    for (const auto state : {SCENE_LOAD_STATE::ENTER, SCENE_LOAD_STATE::EXIT}) {
        EXPECT_TRUE(prop);
        auto args = messages.argsCreator.CreatArgs<ArgsSceneLoad>(GlobleMSGType::SceneLoad);
        args->SetData(state);
        messages.Send({}, std::move(args));
    }
    EXPECT_FALSE(prop);
}
