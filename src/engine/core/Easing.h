#pragma once

#include "base/Enums.h"

namespace engine {

// Two sets of the standard curves, numbered differently. The numbers are data, so the sets never mix.

#define ENGINE_EASE_TYPES(X)                                                                                           \
    X(linear, 0)                                                                                                       \
    X(easeInQuad, 1) X(easeOutQuad, 2) X(easeInOutQuad, 3) X(easeInCubic, 4) X(easeOutCubic, 5) X(easeInOutCubic, 6)   \
        X(easeInQuart, 7) X(easeOutQuart, 8) X(easeInOutQuart, 9) X(easeInQuint, 10) X(easeOutQuint, 11)               \
            X(easeInOutQuint, 12) X(easeInSine, 13) X(easeOutSine, 14) X(easeInOutSine, 15) X(easeInExpo, 16)          \
                X(easeOutExpo, 17) X(easeInOutExpo, 18) X(easeInCirc, 19) X(easeOutCirc, 20) X(easeInOutCirc, 21)      \
                    X(spring, 22) X(easeInBounce, 23) X(easeOutBounce, 24) X(easeInOutBounce, 25) X(easeInBack, 26)    \
                        X(easeOutBack, 27) X(easeInOutBack, 28) X(easeInElastic, 29) X(easeOutElastic, 30)             \
                            X(easeInOutElastic, 31) X(punch, 32)
BASE_ENUM(EaseType, int, ENGINE_EASE_TYPES)

#define ENGINE_TWEEN_EASE_TYPES(X)                                                                                     \
    X(Linear, 0)                                                                                                       \
    X(SineIn, 1) X(SineOut, 2) X(SineInOut, 3) X(QuadIn, 4) X(QuadOut, 5) X(QuadInOut, 6) X(CubicIn, 7) X(CubicOut, 8) \
        X(CubicInOut, 9) X(QuartIn, 10) X(QuartOut, 11) X(QuartInOut, 12) X(QuintIn, 13) X(QuintOut, 14)               \
            X(QuintInOut, 15) X(ExpoIn, 16) X(ExpoOut, 17) X(ExpoInOut, 18) X(CircIn, 19) X(CircOut, 20)               \
                X(CircInOut, 21) X(ElasticIn, 22) X(ElasticOut, 23) X(ElasticInOut, 24) X(Punch, 25) X(BackIn, 26)     \
                    X(BackOut, 27) X(BackInOut, 28) X(BounceIn, 29) X(BounceOut, 30) X(BounceInOut, 31) X(Step, 32)
BASE_ENUM(GoEaseType, int, ENGINE_TWEEN_EASE_TYPES)

/// start + (end - start) * curve(t). Beyond t = 1 the curves go on where they can, the others hold their end. A number
/// without a curve is linear.
float Ease(EaseType type, float start, float end, float t);

/// The tweens' form: the value after `elapsed` of `duration` seconds. A duration of 0 is at its end.
float Ease(GoEaseType type, float elapsed, float begin, float change, float duration);

} // namespace engine
