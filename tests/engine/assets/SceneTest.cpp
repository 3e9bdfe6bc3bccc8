/*
 * Loads a bundled scene and checks which nodes survive when OnDestroyed hooks create or move nodes
 * while the old ones are being destroyed.
 */
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleWriter.h"
#include "engine/assets/Scenes.h"
#include "support/engine/EngineTest.h"

namespace engine {
namespace {

class SceneTest : public EngineTest {
protected:
    SceneTest() { Bundle::Open(BundleWriter().Scene("map", {Node::CreateTemplate("ground")}).Bytes()); }
    static void Load() {
        Scenes::Load("map");
        Frame::Step(0.01f);
    }
};

struct LastWill : Component {
    std::function<void()> act;
    void OnDestroyed() override { act(); }
};

TEST_F(SceneTest, NothingOutlivesItsSceneByAccident) {
    Ref<Node> made;
    Node* old = Node::Create("old");
    const Ref<Node> freed = Node::Create("freed", old);
    // Runs while old is dying: made is new and freed leaves its dying parent, so both outlast this
    // load and go with the next one.
    old->Add<LastWill>()->act = [&] {
        made = Node::Create("made");
        freed->SetParent(nullptr);
    };
    Load();
    EXPECT_TRUE(made && freed);
    Scenes::Unload("map");
    Frame::Step(0.01f);
    const Ref<Node> between = Node::Create("between");
    Load();
    EXPECT_FALSE(made);
    EXPECT_FALSE(freed);
    EXPECT_FALSE(between);
}

TEST_F(SceneTest, WhatAHookPutsIntoAKeptPoolSurvives) {
    Node* pool = Node::Create("pool");
    pool->KeepAcrossSceneLoads();
    Node* owner = Node::Create("owner");
    const Ref<Node> effect = Node::Create("effect");
    // effect starts as a plain node that the load would take; only this late move under the kept
    // pool saves it.
    owner->Add<LastWill>()->act = [=] { effect->SetParent(pool); };
    Load();
    EXPECT_TRUE(effect);
}

} // namespace
} // namespace engine
