/*
 * Plays tweens and repeated calls through whole frames and checks the values and counts they
 * leave. A small property writes the eased fraction of its tween into a float of the test, which
 * shows how far each part has come. The step lengths are binary fractions, so sums of them are
 * exact and can be compared without a tolerance.
 */
#include "engine/tween/TweenChain.h"

#include "engine/Register.h"
#include "engine/core/Frame.h"
#include "engine/core/Invoke.h"
#include "support/engine/EngineTest.h"

using namespace engine;

namespace {

class Progress final : public TweenProperty {
public:
    explicit Progress(float& value) : TweenProperty(false), value_(value) {}
    void prepareForUse() override {}
    void tick(float elapsed) override { value_ = EasedFraction(elapsed); }

private:
    // Belongs to the test and has to outlive the last tick of the tween.
    float& value_;
};

std::shared_ptr<PropertyTween> Driving(Node* node, float& value) {
    const auto tween = std::make_shared<PropertyTween>(node, 1.0f);
    tween->Add(std::make_unique<Progress>(value));
    return tween;
}

struct Bell final : Component {
    int rings = 0;
    void Ring() { ++rings; }
};

using Tweens = EngineTest;

} // namespace

TEST_F(Tweens, AChainPlaysItsPartsInTurnAndSkipsNoEnd) {
    Node* node = Node::Create("moved");
    float first = 0, second = 0;
    int ends = 0;
    auto chain = std::make_shared<TweenChain>();
    chain->Append(Driving(node, first));
    chain->AppendDelay(0.125f);
    chain->Append(Driving(node, second));
    chain->onComplete = [&](AbstractTween&) { ++ends; };
    // Gives up the test's only pointer, so the running chain has to be kept alive by what plays
    // it.
    std::exchange(chain, nullptr)->Play();
    for (int i = 0; i < 3; ++i) Frame::Step(0.3125f);
    EXPECT_EQ(first, 0.9375f);
    Frame::Step(0.3125f);
    EXPECT_EQ(first, 1);
    // After four steps 1.25 seconds have passed: 1 for the first part and 0.125 for the delay, so
    // the second part already gets the remaining 0.125 in the same frame.
    EXPECT_EQ(second, 0.125f);
    for (int i = 0; i < 9; ++i) Frame::Step(0.3125f);
    EXPECT_EQ(second, 1);
    EXPECT_EQ(ends, 1);
}

TEST_F(Tweens, OneWhoseTargetIsGoneNeverCompletes) {
    Node* node = Node::Create("moved");
    float value = 0;
    const auto tween = Driving(node, value);
    tween->onComplete = [](AbstractTween&) { FAIL(); };
    tween->Play();
    Frame::Step(0.25f);
    DestroyNow(node);
    for (int i = 0; i < 9; ++i) Frame::Step(0.25f);
    EXPECT_EQ(value, 0.25f);
    EXPECT_FALSE(tween->IsPlaying());
}

TEST_F(Tweens, LaterCallsRepeatUntilTheyAreCancelled) {
    RegisterEngine();
    // The call is made by its name, so Ring has to be registered before it is asked for.
    base::ClassRegistry::Register<Bell>("Test.Bell").Base<Component>().Operation("Ring", &Bell::Ring);
    Bell& bell = *Node::Create("tower")->Add<Bell>();
    InvokeRepeating(bell, "Ring", 0.5f, 0.25f);
    for (int i = 0; i < 4; ++i) Frame::Step(0.25f);
    // Rings at 0.5, 0.75 and 1 second.
    EXPECT_EQ(bell.rings, 3);
    CancelInvoke(bell);
    Frame::Step(0.25f);
    EXPECT_EQ(bell.rings, 3);
    EXPECT_FALSE(IsInvoking(bell));
}
