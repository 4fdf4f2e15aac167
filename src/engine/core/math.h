// Vectors, rotations and colours of the whole game.
//
// Space is left-handed: x right, y up, z forward. Angles are degrees; a positive
// yaw turns clockwise seen from above. The projection is the only place that mirrors.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;

inline constexpr vec3 Right{1, 0, 0}, Up{0, 1, 0}, Forward{0, 0, 1};
inline constexpr quat NoTurn{1, 0, 0, 0};

/// Red, green, blue and alpha, each 0..1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  operator vec4() const { return {r, g, b, a}; }
  /// Multiplies the channels, which tints one colour with the other.
  Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
};

/// A rectangle of the plane, y up.
struct Rect {
  vec2 min{0}, max{0};
  bool operator==(const Rect&) const = default;
  vec2 Size() const { return max - min; }
  vec2 Center() const { return (min + max) * 0.5f; }
  /// True if the point is inside. The upper and right edges are outside, so that neighbours share
  /// no point.
  bool Contains(vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x < max.x && p.y < max.y; }
  /// The area that both rectangles cover; it is Empty() if they do not overlap.
  Rect GetOverlappingRect(const Rect& o) const {
    return {glm::max(min, o.min), glm::min(max, o.max)};
  }
  bool Empty() const { return !(min.x < max.x && min.y < max.y); }
};

/// An axis-aligned bounding box. An empty one has the size zero.
struct Bounds {
  vec3 center{0}, size{0};

  static Bounds Between(vec3 low, vec3 high) { return {(low + high) * 0.5f, high - low}; }
  vec3 Min() const { return center - size * 0.5f; }
  vec3 Max() const { return center + size * 0.5f; }
  bool Contains(vec3 p) const {
    return glm::all(glm::lessThanEqual(Min(), p)) && glm::all(glm::lessThanEqual(p, Max()));
  }
  bool Intersects(const Bounds& o) const {
    return glm::all(glm::lessThanEqual(Min(), o.Max())) &&
           glm::all(glm::lessThanEqual(o.Min(), Max()));
  }
  /// The smallest box around both.
  Bounds Union(const Bounds& o) const {
    return Between(glm::min(Min(), o.Min()), glm::max(Max(), o.Max()));
  }
  /// The smallest axis-aligned box around this one after it was transformed by `matrix`.
  Bounds Transformed(const mat4& matrix) const;
};

/// The rotation that turns about z first, then x, then y (degrees).
quat FromEuler(vec3 degrees);
/// Converts a rotation to the Euler angles that `FromEuler` takes, each in degrees in [0, 360).
vec3 ToEuler(quat rotation);
/// The rotation that looks along `forward` with its top towards `up`; the identity for a zero
/// vector.
quat LookRotation(vec3 forward, vec3 up = Up);
/// The smallest turn that brings one direction onto the other.
quat FromTo(vec3 from, vec3 to);
/// Turns from one rotation towards another by `degrees` at most.
quat RotateTowards(quat from, quat to, float degrees);
/// Degrees between two rotations, 0..180.
float AngleBetween(quat a, quat b);

/// Returns `v` at length 1, or the zero vector if `v` is shorter than 0.00001.
vec3 Normalized(vec3 v);
inline float Clamp01(float x) { return std::clamp(x, 0.0f, 1.0f); }
inline float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline Color Lerp(Color a, Color b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}
/// Rounds to the nearest whole number, halves to even.
inline int RoundToInt(float x) { return static_cast<int>(std::nearbyint(x)); }

/// The game's global random generator. Random::Sequence seeds it for a while.
namespace Random {
/// A random whole number from `low` up to but without `high`; `low` when the range is empty.
int Range(int low, int high);
/// A random float from `low` to `high`, both included.
float Range(float low, float high);
inline float Value() { return Range(0.0f, 1.0f); }
vec3 InsideUnitSphere();
vec2 InsideUnitCircle();
quat Rotation();
}  // namespace Random

}  // namespace engine
