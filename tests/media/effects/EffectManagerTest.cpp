/*
 * Follows effects through the EffectManager: creation by call or event, ageing, the limit on their
 * number, bodies that arrive late, and reuse from the pool. An effect has a unique id from the
 * moment it is created, before its body exists, and wishes made in between must reach the body
 * later. When its time is over it can't be found by that id any more, while its node and body stay
 * behind for the next life until the pool lets them go.
 */
#include "media/effects/EffectManager.h"

#include "common/framework/EventManager.h"
#include "media/MediaTest.h"
#include "media/effects/EffectBodies.h"
#include "media/effects/EffectLines.h"
#include "resources/bundles/ResourceManager.h"

using base::Vec3;

namespace {

class EffectTest : public MediaTest {
protected:
    // A refused creation gives an empty Ref, so tests can use the result as a condition.
    base::Ref<EffectObject> Create(int id) { return effects.GetEffectByUniqueID(effects.CreatEffect(id)); }
    EffectManager& effects = *Man::Effect();
};

TEST_F(EffectTest, LivesSleepsAndComesAgainWithItsBody) {
    AddTestEffect(*assets, 1001, 2, TestAssets::Soon);
    Man::Event().Send("Effect(1001,1,1,2,3,0,90,0)");
    Settle();
    // Unique ids count upwards from one above the smallest int, so the first effect has this one
    // and the next -2147483646.
    EffectObject* const effect = effects.GetEffectByUniqueID(-2147483647);
    ASSERT_TRUE(effect);
    engine::Node* const node = effect->Trans();
    EXPECT_EQ(node->Position(), (Vec3{1, 2, 3}));
    Pass(0.5f);
    const EffectBase* const body = effect->EffectCom();
    ASSERT_TRUE(body);
    while (body->Time() < 2) Pass(1 / 16.0f);
    // At the age of exactly 2 s or just past it the effect is still there; the frame after that
    // ends it.
    EXPECT_TRUE(effects.GetEffectByUniqueID(-2147483647));
    Pass(1 / 16.0f);
    EXPECT_FALSE(effects.GetEffectByUniqueID(-2147483647));
    // An ended effect is first moved out of sight and stays active; its node is switched off about
    // two seconds later.
    EXPECT_EQ(node->Position(), EffectObject::RecyclePos);
    Pass(1.75f);
    EXPECT_TRUE(node->ActiveSelf());
    Pass(0.5f);
    EXPECT_FALSE(node->ActiveSelf());

    Pass(20);
    EXPECT_EQ(effects.CreatEffect(1001), -2147483646);
    // The same body and a single load show that 20 s in the pool don't cost a new instance. After
    // another 100 s the instance is released.
    EXPECT_EQ(effects.GetEffectByID(1001)->EffectCom(), body);
    EXPECT_EQ(assets->LoadCount(1001), 1);
    Pass(100);
    EXPECT_EQ(Com::Res::ResourceManager::Instance().InstanceCount(), 0);
}

TEST_F(EffectTest, ARevivedOneForgetsWhatItsLastUserSet) {
    AddTestEffect(*assets, 7, 2);
    auto first = Create(7);
    first->SetLifeTime(0.25f);
    first->Scale(3);
    Pass(1);
    // The Ref may be empty by now or point to a sleeping effect; both count as ended.
    EXPECT_FALSE(first && first->IsActive());
    const auto second = Create(7);
    Pass(1.5f);
    // The second life has its 2 s again: with the 0.25 s of the first user it would be over by
    // now.
    ASSERT_EQ(effects.LiveCount(), 1);
    EXPECT_EQ(second->Trans()->LocalScale(), Vec3::One);
    Pass(1);
    EXPECT_EQ(effects.LiveCount(), 0);
}

// With a limit of 1 the second effect 7 is refused, while the loop 8 and the same effect asked for
// with a leading 1 get through. Effect 9 fails because it has no row.
TEST_F(EffectTest, TheLimitSparesLoopsAndOtherSources) {
    AddTestEffect(*assets, 7, 2);
    AddTestEffect(*assets, 8);
    effects.SetLimitEffectNum(1);
    EXPECT_TRUE(Create(7));
    EXPECT_FALSE(Create(7));
    EXPECT_TRUE(Create(8));
    EXPECT_NE(effects.CreatEffect(1, 7, Vec3(), Vec3()), EffectManager::INVALID);
    EXPECT_FALSE(Create(9));
    effects.ReleaseData();
    EXPECT_EQ(effects.LiveCount(), 0);
}

TEST_F(EffectTest, ABodyThatComesLateFindsItsWishesOrNobody) {
    AddTestEffect(*assets, 7, 0, TestAssets::Late);
    int told = 0;
    const auto count = [&](EffectBase&, const base::Variant&) { ++told; };
    const int ended = effects.CreatEffect(7, {}, Vec3(), count), waiting = effects.CreatEffect(7, {}, Vec3(), count);
    effects.GetEffectByUniqueID(waiting)->SetLifeTime(1);
    // The wait for the body doesn't count as age: the 1 s set above begins with the delivery, so
    // the effect is live 0.5 s after it and gone at 1.5 s.
    Pass(3);
    effects.DestroyEffect(ended);
    assets->Deliver(7);
    Pass(0.5f);
    // The effect that was destroyed while waiting must not get its callback when the body arrives.
    EXPECT_EQ(told, 1);
    EXPECT_EQ(effects.LiveCount(), 1);
    Pass(1);
    EXPECT_EQ(effects.LiveCount(), 0);
}

TEST_F(EffectTest, OnlyLoopsWaitLongForTheirBodies) {
    AddTestEffect(*assets, 7, 2, TestAssets::Late);
    AddTestEffect(*assets, 8, 0, TestAssets::Late);
    effects.SetLimitEffectNum(2);
    EXPECT_TRUE(Create(7) && Create(8));
    // The loop isn't refused itself but takes up one of the two places.
    EXPECT_FALSE(Create(7));
    Pass(10.5f);
    EXPECT_TRUE(Create(7)) << "who came too late makes room";
    EXPECT_TRUE(effects.GetEffectByID(8));
}

TEST_F(EffectTest, EveryKindOfBodyEndsWhenToldEvenBeforeItsFirstFrameAndComesAgain) {
    int id = 0;
    // The argument is just a null pointer that carries the type. In its first life the body is
    // told to die in the creation callback; in the second it has to last 5 s until told.
    const auto check = [&]<class Body>(Body*) {
        SCOPED_TRACE(typeid(Body).name());
        AddEffectRow(++id);
        assets->Template(id, "Body")->Add<Body>();
        effects.CreatEffect(id, {}, Vec3(), [](EffectBase& body, const base::Variant&) { body.Die(); });
        Pass(2);
        EXPECT_EQ(effects.LiveCount(), 0);
        const auto again = Create(id);
        Pass(5);
        ASSERT_EQ(effects.LiveCount(), 1);
        again->Die();
        Pass(2);
        EXPECT_EQ(effects.LiveCount(), 0);
    };
    // The comma runs the checks one after the other, so the ids rise in the order of the tuple.
    std::apply([&](auto*... kinds) { (check(kinds), ...); },
               std::tuple<EffectBase*, EffectSimple*, EffectParticle*, EffectFadeCombine*, EffectConnectChain*>());
}

TEST_F(EffectTest, ATemplateWithoutAnEffectComponentAgesToo) {
    AddEffectRow(7, 1);
    assets->Template(7, "plain");
    Create(7);
    Pass(1);
    EXPECT_EQ(effects.LiveCount(), 1);
    Pass(0.25f);
    EXPECT_EQ(effects.LiveCount(), 0);
}

TEST_F(EffectTest, EachOfTwoEqualOnesCanBeEndedWhileTheOtherFades) {
    AddEffectRow(7);
    // The long particle time keeps the first effect around after it was told to end, so the second
    // event has to pass over it and pick the other.
    assets->Template(7, "slow")->Add<EffectParticle>()->maxParticleTime = 2;
    const auto first = Create(7), second = Create(7);
    Pass(0.25f);
    for (const int live : {1, 0}) {
        Man::Event().Send("Effect(7,0)");
        Settle();
        EXPECT_EQ(first->IsLive() + second->IsLive(), live);
    }
    EXPECT_EQ(effects.GetEffectByID(7), first.Get());
}

} // namespace
