/*
 * Enters the animation assets and components into the class registry under fixed names. The base
 * named for each class repeats its C++ base, so change both together.
 */
#include "base/ClassRegistry.h"
#include "engine/Register.h"
#include "engine/playback/Animation.h"
#include "engine/playback/Animator.h"

namespace engine {

void RegisterAnimation() {
    using Classes = base::ClassRegistry;
    Classes::Register<AnimationClip>("engine.AnimationClip").Base<Asset>();
    Classes::Register<AnimatorController>("engine.AnimatorController").Base<Asset>();
    Classes::Register<Animator>("engine.Animator").Base<Component>();
    Classes::Register<Animation>("engine.Animation").Base<Component>();
}

} // namespace engine
