/*
 * Does the maths behind transforms and random values: it moves boxes, converts between Euler
 * angles and quaternions, and draws from one shared generator. Normalized turns very short vectors
 * into zero, and LookRotation and FromTo test for that to fall back to another axis or to no turn.
 * Angles enter and leave in degrees and are radians only inside.
 */
#include "engine/core/math.h"

#include "engine/core/random_sequence.h"

namespace engine {

namespace {
constexpr float ToRadians = 3.14159265358979f / 180, ToDegrees = 180 / 3.14159265358979f;

/// Wraps an angle into [0, 360).
float WrapDegrees(float degrees) {
  float wrapped = std::fmod(degrees, 360.0f);
  if (wrapped < 0) wrapped += 360;
  // A tiny negative angle plus 360 can round to exactly 360, which is outside the range.
  return wrapped >= 360 ? 0 : wrapped;
}
}  // namespace

Bounds Bounds::Transformed(const mat4& m) const {
  vec3 half = size * 0.5f;
  // Adds up the reach of the three transformed half axes. A box of size (2, 4, 6) turned by 90
  // degrees about y gets the size (6, 4, 2).
  vec3 newHalf =
      glm::abs(vec3(m[0])) * half.x + glm::abs(vec3(m[1])) * half.y + glm::abs(vec3(m[2])) * half.z;
  return {vec3(m * vec4(center, 1)), newHalf * 2.0f};
}

quat FromEuler(vec3 degrees) {
  vec3 half = degrees * (ToRadians / 2);
  quat x{std::cos(half.x), std::sin(half.x), 0, 0}, y{std::cos(half.y), 0, std::sin(half.y), 0},
      z{std::cos(half.z), 0, 0, std::sin(half.z)};
  return y * x * z;
}

vec3 ToEuler(quat q) {
  q = glm::normalize(q);
  float sinX = 2 * (q.w * q.x - q.y * q.z);
  vec3 angles;
  if (std::abs(sinX) >
      0.99999f) {  // gimbal lock, looking straight up or down: the whole rotation is given as yaw
    // Yaw and roll turn about the same axis here, so the angles (90, 30, 10) given to FromEuler
    // come back as (90, 20, 0).
    angles = {std::copysign(90.0f, sinX), 2 * std::atan2(q.y, q.w) * ToDegrees, 0};
  } else {
    angles = {std::asin(sinX) * ToDegrees,
              std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y)) * ToDegrees,
              std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)) * ToDegrees};
  }
  return {WrapDegrees(angles.x), WrapDegrees(angles.y), WrapDegrees(angles.z)};
}

vec3 Normalized(vec3 v) {
  float length = glm::length(v);
  return length < 1e-5f ? vec3(0) : v / length;
}

quat LookRotation(vec3 forward, vec3 up) {
  vec3 z = Normalized(forward);
  if (z == vec3(0)) return NoTurn;
  vec3 x = Normalized(glm::cross(up, z));
  if (x == vec3(0)) return FromTo(Forward, z);
  return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

quat FromTo(vec3 from, vec3 to) {
  from = Normalized(from);
  to = Normalized(to);
  float cosine = glm::dot(from, to);
  if (cosine < -0.99999f) {  // opposite directions: any perpendicular axis will do
    vec3 axis = Normalized(glm::cross(Up, from));
    if (axis == vec3(0)) axis = Right;
    return {0, axis.x, axis.y, axis.z};
  }
  vec3 axis = glm::cross(from, to);
  return glm::normalize(quat(1 + cosine, axis.x, axis.y, axis.z));
}

float AngleBetween(quat a, quat b) {
  // A quaternion and its negative are the same rotation, so the sign is dropped. Rounding may push
  // the value above 1, where acos has no result.
  float cosine = std::min(std::abs(glm::dot(a, b)), 1.0f);
  return cosine > 0.999999f ? 0 : 2 * std::acos(cosine) * ToDegrees;
}

quat RotateTowards(quat from, quat to, float degrees) {
  float angle = AngleBetween(from, to);
  return angle <= degrees ? to : glm::slerp(from, to, degrees / angle);
}

namespace Random {
namespace {
std::mt19937& Generator() {
  static std::mt19937 generator{std::random_device{}()};
  return generator;
}
}  // namespace

// Keeps the whole state of the shared generator and puts it back at the end, so the draws after a
// Sequence go on as if it had not been there.
Sequence::Sequence(std::uint32_t seed) : interrupted_(Generator()) { Generator().seed(seed); }
Sequence::~Sequence() { Generator() = interrupted_; }

int Range(int low, int high) {
  if (high <= low) return low;
  return std::uniform_int_distribution<int>(low, high - 1)(Generator());
}

float Range(float low, float high) {
  // The upper 24 bits, 0 to 16777215, fit a float exactly, so both ends can be reached.
  return low + (high - low) * (static_cast<float>(Generator()() >> 8) / 16777215.0f);
}

vec3 InsideUnitSphere() {
  while (true) {
    // Points of the cube outside the sphere are drawn again, which keeps the spread even; the
    // number of draws varies.
    vec3 p{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
    if (glm::dot(p, p) <= 1) return p;
  }
}

vec2 InsideUnitCircle() {
  while (true) {
    vec2 p{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
    if (glm::dot(p, p) <= 1) return p;
  }
}

quat Rotation() {
  std::normal_distribution<float> normal;
  quat q{normal(Generator()), normal(Generator()), normal(Generator()), normal(Generator())};
  return glm::length(q) < 1e-5f ? NoTurn : glm::normalize(q);
}
}  // namespace Random

}  // namespace engine
