#pragma once

#include "base/Math.h"

#include <string>

// Vectors as the rows of the local world's configuration store them. Code that uses one turns it into a vector of
// base/Math.h.

struct Float2 {
    float _x = 0, _y = 0;

    Float2() = default;
    Float2(float x, float y) : _x(x), _y(y) {}
    explicit Float2(base::Vec2 v) : Float2(v.x, v.y) {}
    explicit operator base::Vec2() const { return {_x, _y}; }
    std::string ToString() const; // "(1.5,2)"
    friend bool operator==(const Float2&, const Float2&) = default;

    template<class V>
    void Fields(V& v) {
        v("_x", _x);
        v("_y", _y);
    }
};

struct Float3 {
    float _x = 0, _y = 0, _z = 0;

    static const Float3 zero, one;

    Float3() = default;
    Float3(float x, float y, float z) : _x(x), _y(y), _z(z) {}
    explicit Float3(base::Vec3 v) : Float3(v.x, v.y, v.z) {}
    explicit operator base::Vec3() const { return {_x, _y, _z}; }

    /// 0, 1 and 2 name the components; others read as 0, and setting them changes nothing.
    float operator[](int index) const { return index == 0 ? _x : index == 1 ? _y : index == 2 ? _z : 0; }
    void Set(int index, float value);

    friend Float3 operator*(Float3 f3, float f) { return {f3._x * f, f3._y * f, f3._z * f}; }
    friend Float3 operator+(Float3 a, Float3 b) { return {a._x + b._x, a._y + b._y, a._z + b._z}; }
    friend Float3 operator-(Float3 a, Float3 b) { return {a._x - b._x, a._y - b._y, a._z - b._z}; }
    static Float3 Lerp(Float3 source, Float3 target, float pregress) {
        return source + (target - source) * base::Clamp01(pregress);
    }
    /// Gives this vector the length 1, unless it has none.
    void Normalized();
    std::string ToString() const;
    friend bool operator==(const Float3&, const Float3&) = default;

    template<class V>
    void Fields(V& v) {
        v("_x", _x);
        v("_y", _y);
        v("_z", _z);
    }
};

/// Also a rotation.
struct Float4 {
    float _x = 0, _y = 0, _z = 0, _w = 0;

    Float4() = default;
    Float4(float x, float y, float z, float w) : _x(x), _y(y), _z(z), _w(w) {}
    explicit Float4(base::Vec4 v) : Float4(v.x, v.y, v.z, v.w) {}
    explicit Float4(base::Quat q) : Float4(q.x, q.y, q.z, q.w) {}
    explicit operator base::Vec4() const { return {_x, _y, _z, _w}; }
    explicit operator base::Quat() const { return {_x, _y, _z, _w}; }
    std::string ToString() const;
    friend bool operator==(const Float4&, const Float4&) = default;

    template<class V>
    void Fields(V& v) {
        v("_x", _x);
        v("_y", _y);
        v("_z", _z);
        v("_w", _w);
    }
};
