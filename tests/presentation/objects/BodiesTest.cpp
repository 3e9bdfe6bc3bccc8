/*
 * Checks how bodies are requested, lent, pooled and destroyed, and how an avatar's scale factors
 * combine. Requests made with StartCreat are answered later through the Asker, while Create hands
 * over a body at once. Destroy gives a body back, and a later Create for the same id may return
 * the same node, so its changed state has to be undone.
 */
#include "engine/render/Renderer.h"
#include "presentation/objects/ComScale.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "support/game/TestScene.h"

using namespace Engine;
using base::Vec3;

namespace {

struct Asker final : base::Tracked, IPrefabInstanceReqEvent {
    base::Life Life() const override { return Tracked::Life(); }
    void OnCreatPrefabInstance(std::unique_ptr<PrefabInstance> ins) override { answers.push_back(std::move(ins)); }
    std::vector<std::unique_ptr<PrefabInstance>> answers;
};

class BodiesTest : public testing::Test, protected TestScene {
protected:
    BodiesTest() {
        // A scale other than one, so that a node reset to plain One would be noticed.
        TestModels::AddProp(*assets, 600)->SetLocalScale(Vec3::One * 1.25f);
        Open();
    }
    PrefabInstanceCreator& Creator() { return scene->OtherGOCreator(); }
};

} // namespace

TEST_F(BodiesTest, AnswersEachRequestOnceUnlessItWasStopped) {
    Asker asker;
    EXPECT_EQ(Creator().StartCreat(0, &asker, 0), 0);
    Creator().StartCreat(600, &asker, 0);
    Creator().StartCreat(404, &asker, 0);
    int early = Creator().StartCreat(600, &asker, 0), late = Creator().StartCreat(600, &asker, 0);
    // One request is stopped before the first Tick and one after it; neither may be answered. Id 0
    // gets no answer either, while 404 gets a null one, which leaves two.
    Creator().StopCreat(early);
    Creator().Tick(0);
    Creator().StopCreat(late);
    Step(0.1f, 6);
    ASSERT_EQ(asker.answers.size(), 2u);
    EXPECT_EQ(asker.answers[0]->OrignScale(), 1.25f);
    EXPECT_EQ(asker.answers[1], nullptr);
    // StopCreat sets the variable passed to it to 0, and the OR is 0 only if both were cleared.
    EXPECT_EQ(early | late, 0);
    EXPECT_EQ(engine::Node::FindAll<engine::Renderer>().size(), 1u) << "the node of the stopped request is gone";
}

TEST_F(BodiesTest, ABodyComesBackAsItWasAndExpires) {
    auto body = Creator().Create(600);
    const base::Ref<engine::Node> node = body->GO();
    const std::string name = node->Name();
    node->SetName("other");
    node->SetLayer(7);
    node->SetLocalScale({9, 9, 9});
    Creator().Destroy(body);
    EXPECT_FALSE(node->ActiveInHierarchy());

    body = Creator().Create(600);
    ASSERT_EQ(body->GO(), node.Get());
    EXPECT_TRUE(node->ActiveInHierarchy());
    EXPECT_EQ(node->Name(), name);
    EXPECT_EQ(node->Layer(), 0);
    EXPECT_EQ(node->LossyScale(), Vec3::One * 1.25f);
    Creator().Destroy(body, 1);
    Step(0.25f, 6);
    EXPECT_FALSE(node);
}

TEST_F(BodiesTest, ABodyWhoseNodeWasDestroyedIsNotLentAgain) {
    auto idle = Creator().Create(600), held = Creator().Create(600);
    engine::Node* idleNode = idle->GO();
    Creator().Destroy(idle);
    engine::DestroyNow(idleNode);
    engine::DestroyNow(held->GO());
    Creator().Destroy(held);
    // The body handed back with its node already gone is not taken in. The one whose node died
    // while idle still counts, and is found out, with a log entry, by the next Create.
    EXPECT_EQ(Creator().PoolCount(), 1);
    const base::LogRecorder log;
    EXPECT_NE(Creator().Create(600)->GO(), nullptr);
    EXPECT_TRUE(log.Contains("prefabInstance的模型被意外删除"));
}

TEST_F(BodiesTest, ScaleFactorsStackWhateverTheParent) {
    CsAvatar& avatar = NewAvatar();
    engine::Node* parent = engine::Node::Create("parent");
    parent->SetLocalScale(Vec3::One * 10);
    avatar.SetTransParent(parent);
    avatar.Scale().SetScaleOnce(2);
    const int half = avatar.Scale().SetScaleOnce(0.5f);
    // 2 * 0.5 gives 1 in world scale, so the parent's 10 must be cancelled out. Without the half
    // it is 2, and the row's RealScale of 3 makes it 6.
    EXPECT_TRUE(IsNear(avatar.GetTrans()->LossyScale(), Vec3::One));
    avatar.Scale().RecoverScale(half);
    avatar.Tick(0);
    EXPECT_TRUE(IsNear(avatar.GetTrans()->LossyScale(), Vec3::One * 2));
    EXPECT_EQ(avatar.GetTrans()->Parent(), parent);

    Add("Sizes", "INT FLOAT\nID RealScale\n1 3");
    avatar.Scale().OnSetLoacalRow(ClientLogic::LogicClientConfig::Instance()->GetRow("Sizes", 1));
    EXPECT_EQ(avatar.GetLossyScale(), 6);
}
