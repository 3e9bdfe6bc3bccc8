#pragma once

#include <cmath>
#include <string>

namespace base {

// x right, y up, z forward, left-handed; angles in degrees; single precision.

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegToRad = Pi / 180.0f;
inline constexpr float RadToDeg = 180.0f / Pi;

float Clamp(float value, float low, float high);
float Clamp01(float value);
/// Linear, with t held to [0, 1].
float Lerp(float from, float to, float t);
/// The shorter way around the circle.
float LerpAngle(float from, float to, float t);
float DeltaAngle(float from, float to);
float MoveTowards(float from, float to, float maxStep);
float Repeat(float value, float length);
/// Equal but for a millionth of the larger one.
bool Approximately(float a, float b);
/// Critically damped; a time step of 0 leaves value and speed as they are.
float SmoothDamp(float from, float to, float& speed, float smoothTime, float maxSpeed, float deltaTime);
/// Rounds half to even.
int RoundToInt(float value);

struct Vec2 {
    float x = 0, y = 0;

    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
    friend constexpr Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }
    /// Equal when the squared distance is below 1e-10.
    friend bool operator==(Vec2 a, Vec2 b) { return (a - b).SquaredLength() < 1e-10f; }
    /// By axis: 0 for x, 1 for y.
    constexpr float& operator[](int axis) { return axis ? y : x; }
    constexpr float operator[](int axis) const { return axis ? y : x; }
    constexpr float SquaredLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquaredLength()); }
    Vec2 Normalized() const;
    std::string ToString() const; // "(1.0, 2.0)"
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    static const Vec3 Zero, One, Up, Right, Forward;

    friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
    friend constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    friend constexpr Vec3 operator*(float s, Vec3 a) { return a * s; }
    friend constexpr Vec3 operator/(Vec3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
    constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    constexpr Vec3& operator-=(Vec3 b) { return *this = *this - b; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
    /// Equal when the squared distance is below 1e-10.
    friend bool operator==(Vec3 a, Vec3 b) { return (a - b).SquaredLength() < 1e-10f; }

    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// Zero for vectors of 1e-5 and shorter.
    Vec3 Normalized() const;
    std::string ToString() const; // "(1.0, 2.0, 3.0)"
};
inline constexpr Vec3 Vec3::Zero{0, 0, 0}, Vec3::One{1, 1, 1}, Vec3::Up{0, 1, 0}, Vec3::Right{1, 0, 0},
    Vec3::Forward{0, 0, 1};

constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
/// Without its height.
constexpr Vec3 Horizontal(Vec3 v) { return {v.x, 0, v.z}; }
constexpr Vec3 Scale(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
float Distance(Vec3 a, Vec3 b);
float Distance(Vec2 a, Vec2 b);
/// Unsigned, in degrees; 90 when one of the vectors is zero.
float Angle(Vec3 from, Vec3 to);
Vec3 Lerp(Vec3 from, Vec3 to, float t);
Vec2 Lerp(Vec2 from, Vec2 to, float t);
/// Turns on the sphere while the length changes linearly.
Vec3 Slerp(Vec3 from, Vec3 to, float t);
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep);
Vec3 RotateTowards(Vec3 from, Vec3 to, float maxRadians, float maxLengthStep);
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& speed, float smoothTime, float maxSpeed, float deltaTime);
Vec3 Project(Vec3 vector, Vec3 onNormal);
Vec3 ProjectOnPlane(Vec3 vector, Vec3 planeNormal);
/// Makes both of length 1, and the tangent perpendicular to the normal. What has no direction of its own gets one.
void OrthoNormalize(Vec3& normal, Vec3& tangent);

struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quat Identity;
    /// Roll about z, then pitch about x, then yaw about y.
    static Quat Euler(float pitch, float yaw, float roll);
    static Quat Euler(Vec3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    static Quat AngleAxis(float degrees, Vec3 axis);
    static Quat FromTo(Vec3 from, Vec3 to);
    /// Identity for a zero direction.
    static Quat Look(Vec3 forward, Vec3 up = Vec3::Up);

    /// Degrees in [0, 360).
    Vec3 EulerAngles() const;
    Quat Normalized() const {
        const float squared = x * x + y * y + z * z + w * w;
        if (std::abs(squared - 1) < 1e-6f) return *this; // as most are
        const float length = std::sqrt(squared);
        return length < 1e-12f ? Quat() : Quat{x / length, y / length, z / length, w / length};
    }
    Quat Inverse() const { return {-x, -y, -z, w}; }
    std::string ToString() const;

    /// The right one acts first.
    friend constexpr Quat operator*(Quat a, Quat b) {
        return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
                a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    /// Leaves the vector unchanged for the quaternion (0, 0, 0, 0).
    friend constexpr Vec3 operator*(Quat q, Vec3 v) {
        const float x2 = q.x * 2, y2 = q.y * 2, z2 = q.z * 2;
        const float xx = q.x * x2, yy = q.y * y2, zz = q.z * z2, xy = q.x * y2, xz = q.x * z2, yz = q.y * z2;
        const float wx = q.w * x2, wy = q.w * y2, wz = q.w * z2;
        return {(1 - (yy + zz)) * v.x + (xy - wz) * v.y + (xz + wy) * v.z,
                (xy + wz) * v.x + (1 - (xx + zz)) * v.y + (yz - wx) * v.z,
                (xz - wy) * v.x + (yz + wx) * v.y + (1 - (xx + yy)) * v.z};
    }
    /// Equal when the dot product exceeds 0.999999.
    friend bool operator==(Quat a, Quat b);
};
inline constexpr Quat Quat::Identity{0, 0, 0, 1};

constexpr float Dot(Quat a, Quat b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
float Angle(Quat a, Quat b);
Quat Lerp(Quat from, Quat to, float t);
Quat Slerp(Quat from, Quat to, float t);
Quat RotateTowards(Quat from, Quat to, float maxDegrees);

/// Four numbers as shaders take them.
struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
    friend bool operator==(const Vec4&, const Vec4&) = default;
};

struct Color {
    float r = 0, g = 0, b = 0, a = 1;
    friend bool operator==(const Color&, const Color&) = default;
};
Color Lerp(Color from, Color to, float t);

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool Contains(Vec2 point) const {
        return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
    }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    friend bool operator==(const Rect&, const Rect&) = default;
};

struct Ray {
    Vec3 origin, direction;
    Vec3 At(float distance) const { return origin + direction * distance; }
};

} // namespace base
