// Physics queries (raycasts, sweeps, overlaps) and global physics settings.
//
//   if (auto hit = Physics::Ray(eye, forward, 10, {Layer::RaycastDefault, Triggers::Ignored}))
//     Log::Info(hit->object->Name(), " is ", hit->distance, " away");
//
// A query sees every change that was made before it, even in the same frame. A ray or sweep ignores
// back faces and colliders that it starts inside.
#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "engine/bodies/colliders.h"

namespace engine {

enum class Triggers { Ignored, Included };

namespace Physics {

/// The filter of a query: which colliders it can hit.
struct Filter {
  Filter(LayerMask layers, Triggers triggers, const Object* except = nullptr)
      : layers(layers), triggers(triggers), except(except) {}
  LayerMask layers;
  Triggers triggers;
  /// The query skips the colliders of the object `except` and of its descendants; may be null.
  const Object* except;
};

struct Hit {
  vec3 point;
  /// The surface normal, on the side that the ray came from.
  vec3 normal;
  /// The distance from the start of the ray or sweep to the hit.
  float distance;
  Collider* collider;
  Object* object;  // the collider's owner
};

struct Sphere {
  vec3 center;
  float radius;
};
struct Box {
  vec3 center, size;
  quat rotation = NoTurn;
};
/// All points within `radius` of the line segment from `a` to `b`.
struct Capsule {
  vec3 a, b;
  float radius;
};
using Volume = std::variant<Sphere, Box, Capsule>;

/// Casts a ray and returns the nearest hit, if any. The direction need not be normalised, but must
/// not be zero.
std::optional<Hit> Ray(vec3 from, vec3 direction, float length, const Filter& filter);
/// Moves a volume along the direction and returns the first hit, if any.
std::optional<Hit> Sweep(const Volume& volume, vec3 direction, float length, const Filter& filter);
/// Casts a ray and returns one hit for every collider on the way, the nearest first.
std::vector<Hit> RayAll(vec3 from, vec3 direction, float length, const Filter& filter);
std::vector<Hit> SweepAll(const Volume& volume, vec3 direction, float length, const Filter& filter);
/// Returns the colliders that overlap the volume; touching does not count.
std::vector<Collider*> Overlap(const Volume& volume, const Filter& filter);

/// The acceleration of gravity, in units per second squared. The default is {0, -9.81, 0}.
vec3 Gravity();
void SetGravity(vec3 gravity);

/// Sets whether two layers collide with each other; by default all do. Queries are not affected.
void SetLayersCollide(int a, int b, bool collide);
/// Lets two colliders pass through each other, or makes them collide again.
void IgnoreCollision(Collider& a, Collider& b, bool ignore = true);

}  // namespace Physics
}  // namespace engine
