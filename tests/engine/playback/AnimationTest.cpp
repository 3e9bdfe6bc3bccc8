/*
 * Steps frames of fixed length and checks where two kinds of clip players then stand: an Animator
 * that runs the states of a controller in layers, and an Animation that plays clips by name. Each
 * test puts a player on a fresh node and hands it clips built in memory, and Frame::Step then
 * moves time on. The tables of cases run through one player, so a case sets anew whatever the one
 * before it left behind.
 */
#include "engine/playback/Animation.h"

#include "engine/playback/Animator.h"
#include "support/engine/EngineTest.h"

using namespace engine;

namespace {

AnimationClip* Clip(const char* name, float length, bool loop = false) {
    auto* clip = NewAsset<AnimationClip>();
    clip->SetName(name);
    clip->length = length;
    clip->loop = loop;
    return clip;
}

class AnimationTest : public EngineTest {
protected:
    Node* node = Node::Create("body");
};

struct Mover : Component {
    // Has to be set before the first frame, as OnRootMotion reads through it without a check for
    // null.
    Animator* animator = nullptr;
    std::vector<Vec3> steps;
    std::string passes;
    void OnRootMotion() override { steps.push_back(animator->DeltaPosition()); }
    void OnIkPass(int layer) override { passes += std::to_string(layer); }
};

} // namespace

TEST_F(AnimationTest, AStateRunsFromItsPlayToItsEnd) {
    auto* controller = NewAsset<AnimatorController>();
    controller->states = {
        {"idle", Clip("idle", 2, true)}, {"hit", Clip("hit", 0.5f)}, {"none", nullptr}, {"wave", Clip("wave", 1), 1}};
    auto* animator = node->Add<Animator>();
    EXPECT_EQ(animator->CurrentState(), 0);
    animator->Play("idle"); // refused without a controller
    animator->SetController(controller);
    EXPECT_EQ(animator->CurrentState(), NameId("idle")); // where the layer begins
    EXPECT_TRUE(animator->HasState(0, "hit"));
    EXPECT_FALSE(animator->HasState(1, "hit"));

    const struct {
        const char* state;
        int layer;
        float start, speed;
        // Progress counts in clip lengths: a quarter second of the 2 second idle is 0.25 / 2 =
        // 0.125, and from 0.9 at speed 2 it gets to 0.9 + 0.25 * 2 / 2 = 1.15. A clip without a
        // loop stays at 1, or at 0 when it runs backwards, and of these two only the 1 counts as
        // ended.
        std::vector<float> progress; // after each quarter of a second
        bool ended;
        float length;
    } cases[] = {
        {"idle", 0, 0, 1, {0.125f, 0.25f}, false, 2},
        {"idle", 0, 0.9f, 2, {1.15f, 1.4f}, false, 2}, // loops go on past 1
        {"hit", 0, 0, 1, {0.5f, 1, 1}, true, 0.5f},
        {"hit", 0, 0.2f, 0, {0.2f}, false, 0.5f},
        {"hit", 0, 1, 1, {1}, true, 0.5f},
        {"hit", 0, 0.6f, -1, {0.1f, 0, 0}, false, 0.5f},
        {"none", 0, 0, 1, {1}, true, 0},
        {"wave", 1, 0, 1, {0.25f, 0.5f}, false, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.state + std::to_string(c.start));
        animator->speed = c.speed;
        // The fade of 0.3 seconds must not hold back the new state: its name, start and length
        // have to show right after the call.
        animator->CrossFade(c.state, 0.3f, c.layer, c.start);
        EXPECT_EQ(animator->CurrentState(c.layer), NameId(c.state));
        EXPECT_EQ(animator->Progress(c.layer), c.start); // at once
        EXPECT_EQ(animator->CurrentLength(c.layer), c.length);
        for (const float progress : c.progress) {
            Frame::Step(0.25f);
            EXPECT_FLOAT_EQ(animator->Progress(c.layer), progress);
        }
        EXPECT_EQ(animator->HasEnded(c.layer), c.ended);
    }
    // An unknown name changes nothing, so layer 0 still holds none, the last state played there;
    // wave went to layer 1.
    animator->Play("unknown");
    EXPECT_EQ(animator->CurrentState(), NameId("none"));
    Time::SetScale(0); // a pause holds all clips
    animator->Play("hit");
    Frame::Step(0.25f);
    EXPECT_EQ(animator->Progress(), 0);
}

TEST_F(AnimationTest, RootMotionComesInEveryFrame) {
    auto* controller = NewAsset<AnimatorController>();
    AnimationClip* leap = Clip("leap", 1);
    leap->rootMovement = {0, 0, 4};
    controller->states = {{"leap", leap}, {"second layer", Clip("", 1), 1}};
    auto* animator = node->Add<Animator>();
    animator->SetController(controller);
    auto* mover = node->Add<Mover>();
    mover->animator = animator;
    node->SetEulerAngles({0, 90, 0});
    node->SetLocalScale({2, 2, 2});
    const auto step = [&] {
        mover->steps.clear();
        Frame::Step(0.25f);
        EXPECT_EQ(mover->steps.size(), 1u);
        return mover->steps.empty() ? Vec3() : mover->steps[0];
    };
    EXPECT_EQ(step(), Vec3());
    animator->applyRootMotion = true;
    // A quarter of the clip moves by (0, 0, 1), which the scale doubles to (0, 0, 2) and the turn
    // by 90 degrees about y makes (2, 0, 0).
    EXPECT_EQ(step(), Vec3(2, 0, 0));
    EXPECT_EQ(node->Position(), Vec3()); // moving it is the others' business
    // Takes the clip from 0.5 to 1, so the next step finds no movement left.
    step(), step();
    EXPECT_EQ(step(), Vec3()); // at its end
    EXPECT_EQ(mover->passes, "0101010101");

    // a hand reaches its point by the middle of the clip, whatever else moves the node
    animator->Play("leap");
    for (int i = 0; i < 2; ++i) {
        // Asked for again in each frame, since the node moves in between. The clip alone would
        // carry it by (2, 0, 0) twice; matched, the two steps have to add up to the target at
        // progress 0.5.
        animator->MatchTarget({-3, 1, 5}, BodyPart::RightHand, Vec3::One, 0, 0.5f);
        node->SetPosition(node->Position() + step());
    }
    EXPECT_EQ(node->Position(), Vec3(-3, 1, 5));

    animator->SetEnabled(false);
    mover->steps.clear();
    Frame::Step(0.25f);
    EXPECT_TRUE(mover->steps.empty());
}

TEST_F(AnimationTest, ALegacyClipEndsAsItsWrapModeSays) {
    auto* animation = node->Add<Animation>();
    animation->clips = {Clip("Effects/open", 1), Clip("spin", 1, true)};
    EXPECT_FALSE(animation->Play("missing"));
    EXPECT_EQ(animation->State("missing"), nullptr);

    const struct {
        const char* clip;
        // Default follows the clip's own loop flag, while Once ends even spin, which loops by
        // itself. Under Loop the time isn't folded back but goes on to 1.5; ClampForever stays at
        // 1 and still counts as playing.
        WrapMode wrap;
        float start, speed;
        std::vector<float> times; // after each half second
        bool playing;
    } cases[] = {
        {"open", WrapMode::Default, 0, 1, {0.5f, 1, 1}, false},
        {"open", WrapMode::Loop, 0, 1, {0.5f, 1, 1.5f}, true},
        {"open", WrapMode::ClampForever, 0, 1, {0.5f, 1, 1}, true},
        {"open", WrapMode::Once, 1, -1, {0.5f, 0}, false}, // backwards
        {"spin", WrapMode::Default, 0, 2, {1, 2}, true},
        {"spin", WrapMode::Once, 0.5f, 1, {1}, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.clip + std::to_string(static_cast<int>(c.wrap)));
        animation->Stop();
        AnimationState* state = animation->State(c.clip);
        state->wrapMode = c.wrap;
        state->speed = c.speed;
        // Set after Stop and before CrossFade, which has to start from this time and not from 0.
        state->time = c.start;
        EXPECT_TRUE(animation->CrossFade(c.clip));
        EXPECT_EQ(state->time, c.start);
        for (const float time : c.times) {
            Frame::Step(0.5f);
            EXPECT_FLOAT_EQ(state->time, time);
        }
        EXPECT_EQ(animation->IsPlaying(), c.playing);
    }
    animation->Play("spin"); // it had ended, so it begins anew
    EXPECT_EQ(animation->State("spin")->time, 0);
}

TEST_F(AnimationTest, TracksMoveTheNodesBelow) {
    AnimationClip* clip = Clip("flight", 2);
    // A key is a time, a position and angles, and what lies between two keys is blended: at 0.5
    // the node is halfway to x = 4, with a yaw of 45. The track for nowhere has no node to move
    // and must not disturb the other.
    clip->tracks = {{"Camera001", {{0, {0, 0, 0}, {}}, {1, {4, 0, 0}, {0, 90, 0}}, {2, {4, 8, 0}, {0, 90, 0}}}},
                    {"nowhere", {{0, {}, {}}}}};
    Node* point = Node::Create("Camera001", node);
    auto* animation = node->Add<Animation>();
    animation->defaultClip = clip;
    animation->Play();
    const struct {
        float time;
        Vec3 position;
        float yaw;
    } cases[] = {{0.5f, {2, 0, 0}, 45}, {1.5f, {4, 4, 0}, 90}, {2.5f, {4, 8, 0}, 90}};
    for (const auto& c : cases) {
        // Steps by what is missing to the wanted time; the last step runs past the clip's end at
        // 2, where the last key holds.
        Frame::Step(c.time - animation->State("flight")->time);
        EXPECT_EQ(point->LocalPosition(), c.position) << c.time;
        EXPECT_NEAR(point->LocalEulerAngles().y, c.yaw, 1e-3f);
    }
    animation->State("flight")->SetProgress(0.25f);
    animation->Play();
    animation->Sample(); // at once
    EXPECT_EQ(point->LocalPosition(), Vec3(2, 0, 0));
    animation->Stop();
    animation->State("flight")->time = 2;
    animation->Play();
    animation->Sample();
    EXPECT_EQ(point->LocalPosition(), Vec3(4, 8, 0)); // a time set by hand holds, also at the end
}

TEST_F(AnimationTest, StatesGoWithTheirController) {
    auto* controller = NewAsset<AnimatorController>();
    controller->states = {{"idle", Clip("idle", 2, true)}};
    auto* animator = node->Add<Animator>();
    animator->SetController(controller);
    EXPECT_EQ(animator->CurrentState(), NameId("idle"));
    // Without its controller the animator has to answer 0, as it did before it had one.
    DestroyNow(controller); // as with its bundle
    EXPECT_EQ(animator->CurrentState(), 0);
}
