/*
 * Turns a curve's number and a progress t into an eased value. Each Ease picks from its own table
 * through Evaluate, which gives the share of the way covered, and scales that share to the
 * caller's range. The functions keep no state.
 */
#include "engine/core/Easing.h"

#include "base/Math.h"

namespace engine {

namespace {

using Curve = float (*)(float t);

float Linear(float t) { return t; }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return t * t * t * t; }
float Quint(float t) { return t * t * t * t * t; }
float Sine(float t) { return 1 - std::cos(t * base::Pi / 2); }
// The formula alone would start at 2^-10, about 0.001, instead of 0.
float Expo(float t) { return t == 0 ? 0 : std::exp2(10 * (t - 1)); }
// Beyond t = 1 the root would get a negative number; the max holds the curve at 1.
float Circ(float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); }
float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }
float WideBack(float t) { return t * t * (3.59491f * t - 2.59491f); }

float Elastic(float t) {
    if (t == 0 || t == 1) return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * base::Pi / 0.3f);
}

float Bounce(float t) {
    t = 1 - t;
    constexpr float steep = 7.5625f;
    const auto arc = [](float from, float height) { return 1 - (steep * from * from + height); };
    if (t < 1 / 2.75f) return arc(t, 0);
    if (t < 2 / 2.75f) return arc(t - 1.5f / 2.75f, 0.75f);
    if (t < 2.5f / 2.75f) return arc(t - 2.25f / 2.75f, 0.9375f);
    return arc(t - 2.625f / 2.75f, 0.984375f);
}

float Spring(float t) {
    // Above 1, pow would get a negative base with a broken exponent and return NaN.
    t = base::Clamp01(t);
    const float swing = std::sin(t * base::Pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f);
    return (swing + t) * (1 + 1.2f * (1 - t));
}

/// Swings around the start and comes back to it.
float Punch(float t) {
    // The sine crosses 0 every 0.15 of t, while the factor before it halves every 0.1.
    if (t <= 0 || t >= 1) return 0;
    return std::exp2(-10 * t) * std::sin(t * 2 * base::Pi / 0.3f);
}

float Step(float t) { return t < 0.5f ? 0 : 1; }

// Each curve is written once, as it starts slowly; the other two forms mirror it.
template<Curve F>
float Out(float t) {
    return 1 - F(1 - t);
}
// With Quad, t = 0.25 gives 0.5 * 0.5 / 2 = 0.125 and t = 0.75 gives 1 - 0.125 = 0.875.
template<Curve F>
float InOut(float t) {
    return t < 0.5f ? F(2 * t) / 2 : 1 - F(2 - 2 * t) / 2;
}

#define THREE_FORMS(curve) curve, Out<curve>, InOut<curve>
// InOut halves its curve. WideBack dips to about -0.2, so the halved form dips to -0.1, as far as
// Back does.
#define BACK_FORMS Back, Out<Back>, InOut<WideBack>
// The place in the table is the number in EaseType, so the order must follow that enum.
constexpr Curve curves[] = {Linear,
                            THREE_FORMS(Quad),
                            THREE_FORMS(Cubic),
                            THREE_FORMS(Quart),
                            THREE_FORMS(Quint),
                            THREE_FORMS(Sine),
                            THREE_FORMS(Expo),
                            THREE_FORMS(Circ),
                            Spring,
                            THREE_FORMS(Bounce),
                            BACK_FORMS,
                            THREE_FORMS(Elastic),
                            Punch};
// Ordered by GoEaseType: 23 is ElasticOut here, but easeInBounce in the table above.
constexpr Curve tweenCurves[] = {Linear,
                                 THREE_FORMS(Sine),
                                 THREE_FORMS(Quad),
                                 THREE_FORMS(Cubic),
                                 THREE_FORMS(Quart),
                                 THREE_FORMS(Quint),
                                 THREE_FORMS(Expo),
                                 THREE_FORMS(Circ),
                                 THREE_FORMS(Elastic),
                                 Punch,
                                 BACK_FORMS,
                                 THREE_FORMS(Bounce),
                                 Step};
#undef THREE_FORMS
#undef BACK_FORMS

// The fixed array size makes a table of another length fail to compile. As unsigned, a negative
// number becomes a huge one and falls to the linear case.
template<class E>
float Evaluate(const Curve (&list)[33], E type, float t) {
    const auto index = static_cast<unsigned>(type);
    return index < std::size(list) ? list[index](t) : t;
}

} // namespace

float Ease(EaseType type, float start, float end, float t) { return start + (end - start) * Evaluate(curves, type, t); }

float Ease(GoEaseType type, float elapsed, float begin, float change, float duration) {
    return begin + change * Evaluate(tweenCurves, type, duration > 0 ? elapsed / duration : 1);
}

} // namespace engine
