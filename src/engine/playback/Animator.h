#pragma once

#include "engine/core/Component.h"
#include "engine/playback/AnimationClip.h"

#include <optional>

namespace engine {

/// What MatchTarget brings to its place.
enum class BodyPart { Root = 0, Body = 1, LeftFoot = 2, RightFoot = 3, LeftHand = 4, RightHand = 5 };

/// Runs through the states of a controller, one in each layer. The state that was asked for is the present one from
/// that call on; how it blends in is only kept. Its progress is that of the clip: 0 at the start, 1 at the end, beyond
/// 1 in a loop, and standing still at the end otherwise.
///
/// In each frame the components beside it get OnRootMotion, then OnIkPass for each layer. The root motion is offered to
/// them: the animator itself moves nothing.
class Animator : public Component {
public:
    Animator() { Wants(EachAnimation); }

    float speed = 1;
    bool applyRootMotion = false; // else it is zero

    AnimatorController* Controller() const { return controller_.Get(); }
    void SetController(AnimatorController* controller) { controller_ = controller; }

    bool HasState(int layer, NameId state) const { return controller_ && controller_->Find(state, layer); }
    /// Starts the state there, also when it is the present one. Nothing happens when the layer has no such state.
    void Play(NameId state, int layer = 0, float progress = 0) { CrossFade(state, 0, layer, progress); }
    void CrossFade(NameId state, float blend, int layer = 0, float progress = 0);
    /// The present states stand still until the next play.
    void Stop() { stopped_ = true; }

    /// Hash of its name; 0 without a controller.
    int CurrentState(int layer = 0) const;
    float Progress(int layer = 0) const;
    bool HasEnded(int layer = 0) const;
    bool IsLooping(int layer = 0) const;
    /// In seconds, at normal speed.
    float CurrentLength(int layer = 0) const;
    float LastBlend(int layer = 0) const;

    float GetFloat(NameId parameter) const;
    void SetFloat(NameId parameter, float value);

    /// The root motion of this frame, in the world.
    Vec3 DeltaPosition() const { return deltaPosition_; }
    Quat DeltaRotation() const { return deltaRotation_; }
    /// Adds to the root motion what brings a part of the body to the point while the progress of the first layer goes
    /// from `start` to `end`. There are no bones, so the node stands for every part.
    void MatchTarget(Vec3 point, BodyPart part, Vec3 weights, float start, float end);

    /// Where the head turns, as the IK passes ask. Recorded only.
    struct LookAt {
        Vec3 position;
        float weight = 0, bodyWeight = 0, headWeight = 1;
    };
    LookAt lookAt;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("controller", controller_);
        v("speed", speed);
        v("applyRootMotion", applyRootMotion);
    }

protected:
    void OnAnimate() override;

private:
    struct Layer {
        const AnimationClip* Clip() const { return clip.Get(); }
        int state = 0;
        Ref<AnimationClip> clip;
        float progress = 0, blend = 0;
    };
    struct Match {
        Vec3 point;
        BodyPart part;
        Vec3 weights;
        float start, end;
    };

    /// The layers of the present controller, at their first states when it is new. Empty without one.
    std::vector<Layer>& Layers() const;
    const Layer& At(int layer) const;
    void MoveRoot(const AnimationClip& clip, float from, float to);

    Ref<AnimatorController> controller_;
    mutable Ref<AnimatorController> running_; // whose states the layers show
    mutable std::vector<Layer> layers_;
    bool stopped_ = false;
    std::vector<std::pair<int, float>> floats_;
    Vec3 deltaPosition_;
    Quat deltaRotation_;
    std::optional<Match> match_;
};

} // namespace engine
