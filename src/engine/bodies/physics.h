// Questions to the world of colliders (raycasts, sweeps, overlaps), and its rules.
//
//   if (auto hit = Physics::Ray(eye, forward, 10, {Layer::Seen, Triggers::Ignored}))
//     Log::Info(hit->object->Name(), " is ", hit->distance, " away");
//
// Everything that was made, moved or destroyed before the question is taken into account.
// A ray or sweep does not report what it starts inside, nor faces seen from behind.
#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "engine/bodies/colliders.h"

namespace engine {

enum class Triggers { Ignored, Included };

namespace Physics {

/// What a question is about.
struct Among {
  Among(LayerMask layers, Triggers triggers, const Object* except = nullptr)
      : layers(layers), triggers(triggers), except(except) {}
  LayerMask layers;
  Triggers triggers;
  /// Leaves out the colliders of this object and of all below it.
  const Object* except;
};

struct Hit {
  vec3 point;
  /// Of the surface, towards where the ray came from.
  vec3 normal;
  /// Travelled until the hit.
  float distance;
  Collider* collider;
  Object* object;  // that has the collider
};

struct Sphere {
  vec3 center;
  float radius;
};
struct Box {
  vec3 center, size;
  quat rotation = NoTurn;
};
/// All points near the line from `a` to `b`.
struct Capsule {
  vec3 a, b;
  float radius;
};
using Volume = std::variant<Sphere, Box, Capsule>;

/// The nearest hit. The direction may have any length but zero.
std::optional<Hit> Ray(vec3 from, vec3 direction, float length, const Among& among);
/// Moves a volume along until it hits something.
std::optional<Hit> Sweep(const Volume& volume, vec3 direction, float length, const Among& among);
/// Every collider that is hit, nearest first; each once.
std::vector<Hit> RayAll(vec3 from, vec3 direction, float length, const Among& among);
std::vector<Hit> SweepAll(const Volume& volume, vec3 direction, float length, const Among& among);
/// What reaches into the volume; mere touching does not count.
std::vector<Collider*> Overlap(const Volume& volume, const Among& among);

/// Units a second, each second; at first {0, -9.81, 0}.
vec3 Gravity();
void SetGravity(vec3 gravity);

/// Whether things of two layers meet at all. At first, all do. Questions don't care.
void SetLayersMeet(int a, int b, bool meet);
/// Two colliders that pass through each other from now on, or no longer.
void IgnoreCollision(Collider& a, Collider& b, bool ignore = true);

}  // namespace Physics
}  // namespace engine
