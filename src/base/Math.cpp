/*
 * Computes with scalars, vectors, quaternions and colours in single precision, and carries nothing
 * from call to call but the speed that a SmoothDamp caller passes in. Both forms of SmoothDamp
 * share Damp and differ in how they limit a change and detect overshoot. Interpolations hold t to
 * [0, 1]. Normalized gives exactly zero for vectors too short to have a direction, and callers
 * such as AngleAxis, Look and OrthoNormalize test for that zero before they go on.
 */
#include "base/Math.h"

#include "base/Numbers.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace base {

namespace {

// Critical damping as a rational approximation of the exponential; stable for every step.
template<class T, class LimitLength>
T Damp(T from, T to, T& speed, float smoothTime, float maxSpeed, float deltaTime, LimitLength limit) {
    if (deltaTime <= 0) return from;
    // Keeps omega finite: a smoothTime of 0 gives 20000 and no division by zero.
    smoothTime = std::max(0.0001f, smoothTime);
    const float omega = 2 / smoothTime;
    const float x = omega * deltaTime;
    // Stands for e^-x: at x = 1 it is 1 / 2.715 = 0.3683, where the exponential gives 0.3679.
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    // A spring that trails its target by maxSpeed * smoothTime settles at maxSpeed, so a longer
    // way is cut to that and a nearer target stands in for this step.
    const T change = limit(from - to, maxSpeed * smoothTime);
    const T target = from - change;
    // From 0 to 10 at rest, with smoothTime 1, deltaTime 0.5 and a high maxSpeed: omega 2, change
    // -10, step -10, new speed 20 * 0.3683 = 7.37, result 10 - 20 * 0.3683 = 2.63.
    const T step = (speed + change * omega) * deltaTime;
    speed = (speed - step * omega) * decay;
    return target + (change + step) * decay;
}

float Wrap360(float degrees) {
    degrees = std::fmod(degrees, 360.0f);
    if (degrees < 0) degrees += 360;
    // A tiny negative angle plus 360 rounds to 360 itself, which must become 0 to stay below 360.
    return degrees >= 360 ? 0 : degrees;
}

std::string Tuple(std::initializer_list<float> values) {
    std::string text = "(";
    char number[64];
    for (float value : values) {
        // Past the opening bracket there is already a number, so a comma is due.
        if (text.size() > 1) text += ", ";
        text.append(number, std::to_chars(number, std::end(number), value, std::chars_format::fixed, 1).ptr);
    }
    return text + ")";
}

} // namespace

// NaN fails both comparisons and comes back as NaN.
float Clamp(float value, float low, float high) { return value < low ? low : value > high ? high : value; }
float Clamp01(float value) { return Clamp(value, 0, 1); }
float Lerp(float from, float to, float t) { return from + (to - from) * Clamp01(t); }
// Rounding down makes negative values wrap upward: -90 with length 360 gives -90 + 360 = 270. The
// clamp catches rounding errors at either end, so length itself can come back.
float Repeat(float value, float length) { return Clamp(value - std::floor(value / length) * length, 0, length); }
bool Approximately(float a, float b) {
    const float larger = std::max(std::abs(a), std::abs(b));
    // The second limit lets two zeros pass, as the comparison is strict and a millionth of 0 is 0.
    return std::abs(b - a) < std::max(1e-6f * larger, 8 * std::numeric_limits<float>::denorm_min());
}
// In (-180, 180]: from 350 to 10 the difference -340 repeats to 20; from 10 to 350 it is 340 and
// becomes -20.
float DeltaAngle(float from, float to) {
    const float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}
// The result is not wrapped: from 350 to 10 it ends at 370.
float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }
float MoveTowards(float from, float to, float maxStep) {
    return std::abs(to - from) <= maxStep ? to : from + std::copysign(maxStep, to - from);
}
float SmoothDamp(float from, float to, float& speed, float smoothTime, float maxSpeed, float deltaTime) {
    if (deltaTime <= 0) return from;
    if (!std::isfinite(from) || !std::isfinite(speed)) { // which it would never leave
        speed = 0;
        return to;
    }
    const float result = Damp(from, to, speed, smoothTime, maxSpeed, deltaTime,
                              [](float change, float most) { return Clamp(change, -most, most); });
    // True when the result lies past the target on the way up, or at or past it on the way down.
    // Stopping the speed too keeps the next call from starting with the old swing.
    if ((to - from > 0) == (result > to)) { // never beyond the target
        speed = 0;
        return to;
    }
    return result;
}
// 2.5 gives 2 and 3.5 gives 4; ToInt32 then holds the result within the range and turns NaN into
// 0.
int RoundToInt(float value) { return ToInt32(std::nearbyint(value)); }

Vec2 Vec2::Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vec2{};
}
std::string Vec2::ToString() const { return Tuple({x, y}); }

Vec3 Vec3::Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vec3{};
}
std::string Vec3::ToString() const { return Tuple({x, y, z}); }

float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }
float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
// Rounding can bring the product of two unit vectors just above 1, where acos would give NaN.
float Angle(Vec3 from, Vec3 to) { return std::acos(Clamp(Dot(from.Normalized(), to.Normalized()), -1, 1)) * RadToDeg; }
Vec3 Lerp(Vec3 from, Vec3 to, float t) { return from + (to - from) * Clamp01(t); }
Vec2 Lerp(Vec2 from, Vec2 to, float t) { return from + (to - from) * Clamp01(t); }

Vec3 Slerp(Vec3 from, Vec3 to, float t) {
    t = Clamp01(t);
    const float fromLength = from.Length(), toLength = to.Length();
    // Without a direction on one side there is no arc to follow, so the way is straight.
    if (fromLength < 1e-5f || toLength < 1e-5f) return Lerp(from, to, t);
    const Vec3 a = from / fromLength, b = to / toLength;
    const float length = Lerp(fromLength, toLength, t);
    const float cosine = Clamp(Dot(a, b), -1, 1);
    // Nearly parallel directions leave hardly any side vector to turn towards; a straight mix is
    // as good there.
    if (cosine > 0.99999f) return Lerp(a, b, t).Normalized() * length;
    const float angle = std::acos(cosine) * t;
    // The part of b at right angles to a. With a it spans the plane of the turn: (1, 0, 0) to (0,
    // 3, 0) at 0.5 has length 2 and angle 45, which gives (1.41, 1.41, 0).
    Vec3 side = b - a * cosine;
    // Opposite directions leave no such part, so a perpendicular is made from an axis that a is
    // not close to.
    if (cosine < -0.99999f) side = Cross(a, std::abs(a.y) < 0.9f ? Vec3::Up : Vec3::Right);
    return (a * std::cos(angle) + side.Normalized() * std::sin(angle)) * length;
}
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep) {
    const Vec3 way = to - from;
    const float distance = way.Length();
    // The test for 0 matters with a negative maxStep, where equal points would otherwise divide by
    // zero.
    return distance <= maxStep || distance == 0 ? to : from + way * (maxStep / distance);
}
Vec3 RotateTowards(Vec3 from, Vec3 to, float maxRadians, float maxLengthStep) {
    const float fromLength = from.Length(), toLength = to.Length();
    if (fromLength < 1e-5f || toLength < 1e-5f) return MoveTowards(from, to, maxLengthStep);
    // Angle gives degrees, but the limit is in radians.
    const float angle = Angle(from, to) * DegToRad;
    // Direction and length move separately. With 90 degrees to go and a limit of 30, Slerp gets
    // unit vectors and a third of the way.
    const Vec3 direction =
        angle <= maxRadians ? to / toLength : Slerp(from / fromLength, to / toLength, maxRadians / angle);
    return direction * MoveTowards(fromLength, toLength, maxLengthStep);
}
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& speed, float smoothTime, float maxSpeed, float deltaTime) {
    if (deltaTime <= 0) return from;
    // One number checks six: NaN or infinity in a component of either vector shows in the squared
    // length. Values whose squares overflow count as well.
    if (!std::isfinite((from + speed).SquaredLength())) {
        speed = {};
        return to;
    }
    const Vec3 result = Damp(from, to, speed, smoothTime, maxSpeed, deltaTime, [](Vec3 change, float most) {
        const float length = change.Length();
        return length > most ? change * (most / length) : change;
    });
    // Positive once the result has passed the plane through the target that faces the start;
    // swinging sideways is allowed.
    if (Dot(to - from, result - to) > 0) {
        speed = {};
        return to;
    }
    return result;
}
Vec3 Project(Vec3 vector, Vec3 onNormal) {
    const float squared = onNormal.SquaredLength();
    // Dividing by the squared length lets the normal have other lengths than 1: (3, 4, 5) on (0,
    // 2, 0) gives 8 / 4 = 2 times the normal, (0, 4, 0).
    return squared < 1e-15f ? Vec3{} : onNormal * (Dot(vector, onNormal) / squared);
}
Vec3 ProjectOnPlane(Vec3 vector, Vec3 planeNormal) { return vector - Project(vector, planeNormal); }
void OrthoNormalize(Vec3& normal, Vec3& tangent) {
    normal = normal.Normalized();
    if (normal.SquaredLength() == 0) normal = Vec3::Right;
    // The normal must be final by now, since the tangent loses its part along it.
    tangent = ProjectOnPlane(tangent, normal).Normalized();
    if (tangent.SquaredLength() > 0) return;
    tangent = ProjectOnPlane(std::abs(normal.y) < 0.9f ? Vec3::Up : Vec3::Right, normal).Normalized();
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
    axis = axis.Normalized();
    if (axis.SquaredLength() == 0) return Identity;
    const float half = degrees * DegToRad / 2, sine = std::sin(half);
    return {axis.x * sine, axis.y * sine, axis.z * sine, std::cos(half)};
}
// EulerAngles takes apart this very order, so the two must change together.
Quat Quat::Euler(float pitch, float yaw, float roll) {
    return AngleAxis(yaw, Vec3::Up) * AngleAxis(pitch, Vec3::Right) * AngleAxis(roll, Vec3::Forward);
}
Quat Quat::FromTo(Vec3 from, Vec3 to) {
    from = from.Normalized();
    to = to.Normalized();
    const float cosine = Dot(from, to);
    if (from.SquaredLength() == 0 || to.SquaredLength() == 0) return Identity;
    // For opposite vectors both the cross product and 1 + cosine vanish, so a half turn about some
    // perpendicular is used.
    if (cosine < -0.99999f) {
        const Vec3 side = Cross(std::abs(from.x) < 0.9f ? Vec3::Right : Vec3::Up, from);
        return AngleAxis(180, side);
    }
    const Vec3 axis = Cross(from, to);
    // The sine of an angle is 2 sin cos of its half, and 1 + cosine is 2 cos squared, so this is
    // the wanted quaternion but for its length.
    return Quat{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}
Quat Quat::Look(Vec3 forward, Vec3 up) {
    const Vec3 z = forward.Normalized();
    if (z.SquaredLength() == 0) return Identity;
    const Vec3 x = Cross(up, z).Normalized();
    // An up along the view says nothing about the roll, so the shortest turn is taken.
    if (x.SquaredLength() == 0) return FromTo(Vec3::Forward, z);
    const Vec3 y = Cross(z, x);
    // From the columns x, y, z of the rotation matrix, by its largest diagonal element.
    const float trace = x.x + y.y + z.z;
    Quat q;
    // In each branch s is four times the component that becomes s / 4. Choosing a large one keeps
    // the divisions away from zero; a positive trace means that w exceeds a half.
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        q = {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    } else if (x.x > y.y && x.x > z.z) {
        const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        q = {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    } else if (y.y > z.z) {
        const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        q = {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    } else {
        const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
        q = {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
    }
    return q.Normalized();
}

Vec3 Quat::EulerAngles() const {
    const Quat q = Normalized();
    const Vec3 forward = q * Vec3::Forward, right = q * Vec3::Right, up = q * Vec3::Up;
    // This is the cosine of the pitch and not negative, so pitch stays within 90 degrees of level:
    // 30 degrees up reads 330.
    const float level = std::hypot(forward.x, forward.z);
    if (level < 1e-4f) // looking straight down or up: all turning counts as yaw
        return {forward.y < 0 ? 90.0f : 270.0f, Wrap360(std::atan2(-right.z, right.x) * RadToDeg), 0};
    return {Wrap360(std::atan2(-forward.y, level) * RadToDeg), Wrap360(std::atan2(forward.x, forward.z) * RadToDeg),
            Wrap360(std::atan2(right.y, up.y) * RadToDeg)};
}
std::string Quat::ToString() const { return Tuple({x, y, z, w}); }

// A quaternion and its negative are the same turn but unequal here, while Angle gives 0 for them.
bool operator==(Quat a, Quat b) { return Dot(a, b) > 0.999999f; }

float Angle(Quat a, Quat b) {
    const float dot = std::min(std::abs(Dot(a, b)), 1.0f);
    // A quaternion holds half the angle, hence the 2. Turns of less than about 0.16 degrees count
    // as 0.
    return dot > 0.999999f ? 0 : std::acos(dot) * 2 * RadToDeg;
}
Quat Lerp(Quat from, Quat to, float t) {
    t = Clamp01(t);
    // Negating one end keeps its rotation and makes the mix take the shorter way.
    const float sign = Dot(from, to) < 0 ? -1.0f : 1.0f;
    const auto mix = [t, sign](float a, float b) { return a * (1 - t) + b * t * sign; };
    return Quat{mix(from.x, to.x), mix(from.y, to.y), mix(from.z, to.z), mix(from.w, to.w)}.Normalized();
}
Quat Slerp(Quat from, Quat to, float t) {
    t = Clamp01(t);
    float cosine = Dot(from, to);
    const float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine *= sign;
    // The sine below would come close to zero as a divisor; Lerp finds the sign for itself.
    if (cosine > 0.9995f) return Lerp(from, to, t);
    const float angle = std::acos(cosine), sine = std::sin(angle);
    const float a = std::sin((1 - t) * angle) / sine, b = std::sin(t * angle) / sine * sign;
    return {from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b};
}
Quat RotateTowards(Quat from, Quat to, float maxDegrees) {
    const float angle = Angle(from, to);
    // Equal rotations have angle 0 and return here for limits from 0 up, before the division.
    return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}

Color Lerp(Color from, Color to, float t) {
    return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

} // namespace base
