/*
 * Registers the animation assets and components by name, each with its base class, which
 * RegisterCore has registered before when RegisterEngine makes the calls.
 */
#include "base/ClassRegistry.h"
#include "engine/Animation.h"
#include "engine/Animator.h"
#include "engine/Register.h"

namespace engine {

void RegisterAnimation() {
    using Classes = base::ClassRegistry;
    Classes::Register<AnimationClip>("engine.AnimationClip").Base<Asset>();
    Classes::Register<AnimatorController>("engine.AnimatorController").Base<Asset>();
    Classes::Register<Animator>("engine.Animator").Base<Component>();
    Classes::Register<Animation>("engine.Animation").Base<Component>();
}

} // namespace engine
