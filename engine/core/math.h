#pragma once
#include "engine/core/describe.h"
#include <algorithm>
#include <cmath>

namespace engine {

inline constexpr float pi = 3.14159265358979f;
inline constexpr float toRadians = pi / 180, toDegrees = 180 / pi;

struct Vector2 {
    RECORD(Vector2)
    FIELD(float, x) = 0;
    FIELD(float, y) = 0;

    Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    Vector2 operator*(float n) const { return {x * n, y * n}; }
    Vector2 operator/(float n) const { return {x / n, y / n}; }
    Vector2 operator-() const { return {-x, -y}; }
    Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    bool operator==(const Vector2&) const = default;
    float Length() const { return std::sqrt(x * x + y * y); }
    Vector2 Normalized() const {
        float n = Length();
        return n > 0.00001f ? *this / n : Vector2{};
    }
};

struct Vector3 {
    RECORD(Vector3)
    FIELD(float, x) = 0;
    FIELD(float, y) = 0;
    FIELD(float, z) = 0;

    Vector3() = default;
    Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    Vector3(Vector2 v) : x(v.x), y(v.y) {}
    operator Vector2() const { return {x, y}; }
    Vector3 operator+(const Vector3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vector3 operator-(const Vector3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vector3 operator*(float n) const { return {x * n, y * n, z * n}; }
    Vector3 operator/(float n) const { return {x / n, y / n, z / n}; }
    Vector3 operator-() const { return {-x, -y, -z}; }
    Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
    Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
    bool operator==(const Vector3&) const = default;
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    Vector3 Normalized() const {
        float n = Length();
        return n > 0.00001f ? *this / n : Vector3{};
    }
};

inline float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline Vector3 Scale(const Vector3& a, const Vector3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
inline float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
inline float Lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
inline Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
float Angle(const Vector3& from, const Vector3& to);  // degrees; 0 with a zero vector
Vector3 ClampLength(const Vector3& v, float most);
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float most);

struct Color {
    RECORD(Color)
    FIELD(float, r) = 1;
    FIELD(float, g) = 1;
    FIELD(float, b) = 1;
    FIELD(float, a) = 1;

    static Color Hex(unsigned rgb, float alpha = 1) {
        return {(rgb >> 16 & 255) / 255.0f, (rgb >> 8 & 255) / 255.0f, (rgb & 255) / 255.0f, alpha};
    }
    Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    bool operator==(const Color&) const = default;
};
inline Color Lerp(const Color& a, const Color& b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

struct Rect {
    RECORD(Rect)
    FIELD(float, x) = 0;
    FIELD(float, y) = 0;
    FIELD(float, width) = 0;
    FIELD(float, height) = 0;

    float Right() const { return x + width; }
    float Top() const { return y + height; }
    Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vector2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool operator==(const Rect&) const = default;
};

// A turn in space.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion Euler(const Vector3& degrees);  // about z first, then x, then y
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    static Quaternion FromTo(const Vector3& from, const Vector3& to);  // opposite directions turn about z
    Vector3 ToEuler() const;
    Quaternion operator*(const Quaternion& o) const;
    Vector3 operator*(const Vector3& v) const;
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    bool operator==(const Quaternion&) const = default;
};

// A placement in space: three axes and an origin.
struct Matrix {
    Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin;

    static Matrix Place(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
    Vector3 Point(const Vector3& p) const { return right * p.x + up * p.y + forward * p.z + origin; }
    Vector3 Direction(const Vector3& d) const { return right * d.x + up * d.y + forward * d.z; }
    Matrix operator*(const Matrix& inner) const {
        return {Direction(inner.right), Direction(inner.up), Direction(inner.forward), Point(inner.origin)};
    }
    Matrix Inverse() const;  // a scale of 0 gives zeros, never not-a-number
};

extern template const Type* TypeOf<Vector2>();
extern template const Type* TypeOf<Vector3>();
extern template const Type* TypeOf<Color>();
extern template const Type* TypeOf<Rect>();

}
