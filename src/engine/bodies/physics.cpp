/*
 * Answers ray, sweep and overlap queries against the colliders of the World, and changes its
 * gravity and collision rules. Each query first updates the World, so that it sees earlier
 * changes, and then asks it for the parts near the path or volume. Passes filters these
 * candidates, and the exact tests from shapes.h decide. Nearest and All share this path through
 * two ForEachHit overloads, one for rays and one for volumes, and differ only in which hits they
 * keep.
 */
#include "engine/bodies/physics.h"

#include "engine/bodies/shapes.h"
#include "engine/bodies/world.h"
#include "engine/sketch/sketch.h"

namespace engine {

namespace {
using Part = World::Part;

// The test for a missing shape must stay in front of the exact tests, because the callers
// dereference part.shape as soon as this returns true.
bool Passes(const Part& part, const Physics::Filter& filter) {
  const Object& owner = part.collider.Owner();
  return part.shape && filter.layers & Layer::Mask(owner.Layer()) &&
         (!part.trigger || filter.triggers == Triggers::Included) &&
         !(filter.except && owner.IsInside(*filter.except));
}

/// Converts a volume to a Bullet shape and its pose, and passes both to `use`.
template <class Use>
auto AsShape(const Physics::Volume& volume, const Use& use) {
  // The shape is a temporary that lives only during the call, so `use` must not keep a reference
  // to it.
  if (auto* sphere = std::get_if<Physics::Sphere>(&volume))
    return use(btSphereShape(sphere->radius), ToBullet(sphere->center, NoTurn));
  // Bullet takes half extents. The size {2, -4, 0} becomes {1, 2, 0.001}: the sign is dropped, and
  // a flat box keeps a little thickness.
  if (auto* box = std::get_if<Physics::Box>(&volume))
    return use(btBoxShape(ToBullet(glm::max(glm::abs(box->size) * 0.5f, vec3(1e-3f)))),
               ToBullet(box->center, box->rotation));
  auto& capsule = std::get<Physics::Capsule>(volume);
  // Bullet's capsule stands along its local Y axis, and its height leaves out the round ends. With
  // a = {0, 1, 0}, b = {0, 3, 0} and radius 0.5, the height is 2, the centre is {0, 2, 0} and the
  // total length is 3.
  return use(btCapsuleShape(capsule.radius, glm::distance(capsule.a, capsule.b)),
             ToBullet((capsule.a + capsule.b) * 0.5f, FromTo(Up, capsule.b - capsule.a)));
}

// The hit refers to the collider and its owner by pointer, so it is of use only while they exist.
Physics::Hit HitOf(const Part& part, const ShapeHit& shapeHit) {
  return {FromBullet(shapeHit.point), FromBullet(shapeHit.normal), shapeHit.distance,
          &part.collider, &part.collider.Owner()};
}

/// Calls visit(part, shapeHit) for each collider that the ray hits.
template <class Visit>
void ForEachHit(vec3 from, vec3 direction, float length, const Physics::Filter& filter,
                const Visit& visit) {
  direction = Normalized(direction);
  // Written as a negation so that a length of NaN is rejected as well.
  if (direction == vec3(0) || !(length > 0)) return;
  World::The().Update();
  const btVector3 start = ToBullet(from), along = ToBullet(direction), none(0, 0, 0);
  World::The().ForEachAlongPath(start, start + along * length, none, none, [&](const Part& part) {
    ShapeHit shapeHit;
    // The filter runs first: it is cheap, and it rules out a null shape.
    if (Passes(part, filter) && RayHits(start, along, length, *part.shape, part.pose, shapeHit))
      visit(part, shapeHit);
  });
}

/// Calls visit(part, shapeHit) for each collider that the moving volume hits.
template <class Visit>
void ForEachHit(const Physics::Volume& volume, vec3 direction, float length,
                const Physics::Filter& filter, const Visit& visit) {
  direction = Normalized(direction);
  if (direction == vec3(0) || !(length > 0)) return;
  World::The().Update();
  AsShape(volume, [&](const btConvexShape& shape, const btTransform& at) {
    const btVector3 motion = ToBullet(direction) * length;
    btVector3 low, high;
    // Only the rotation is used, because the path below already supplies the position. A sphere of
    // radius 1 at x = 10 needs the bounds -1 to 1 here, not 9 to 11.
    shape.getAabb(btTransform(at.getBasis()), low, high);
    World::The().ForEachAlongPath(
        at.getOrigin(), at.getOrigin() + motion, low, high, [&](const Part& part) {
          ShapeHit shapeHit;
          if (Passes(part, filter) &&
              SweepHits(shape, at, motion, *part.shape, part.pose, shapeHit))
            visit(part, shapeHit);
        });
  });
}

/// Debug drawing of the rays and sweeps that look for one hit: green up to the hit, red on a miss.
const Sketch rays("rays");

vec3 StartOf(vec3 from) { return from; }
vec3 StartOf(const Physics::Volume& volume) {
  if (auto* capsule = std::get_if<Physics::Capsule>(&volume))
    return (capsule->a + capsule->b) * 0.5f;
  auto* box = std::get_if<Physics::Box>(&volume);
  return box ? box->center : std::get<Physics::Sphere>(volume).center;
}

/// Finds the nearest collider in a direction. `from` is the start of a ray, or the volume that a
/// sweep moves.
template <class From>
std::optional<Physics::Hit> Nearest(const From& from, vec3 direction, float length,
                                    const Physics::Filter& filter) {
  std::optional<Physics::Hit> nearest;
  ForEachHit(from, direction, length, filter, [&](const Part& part, const ShapeHit& shapeHit) {
    // Parts do not have to arrive in order of distance, so every hit is compared. At equal
    // distances the first one found stays.
    if (!nearest || shapeHit.distance < nearest->distance) nearest = HitOf(part, shapeHit);
  });
  // The caller's direction may have any length, so it is normalised again for drawing. With the
  // direction {0, 0, 2} and a hit at distance 3, the line is 3 units long.
  if (rays.On())
    rays.Line(StartOf(from),
              StartOf(from) + Normalized(direction) * (nearest ? nearest->distance : length),
              {.color = nearest ? Color{0.2f, 1, 0.3f, 1} : Color{1, 0.3f, 0.2f, 1}});
  return nearest;
}

template <class From>
std::vector<Physics::Hit> All(const From& from, vec3 direction, float length,
                              const Physics::Filter& filter) {
  std::vector<Physics::Hit> all;
  ForEachHit(from, direction, length, filter, [&](const Part& part, const ShapeHit& shapeHit) {
    all.push_back(HitOf(part, shapeHit));
  });
  // Hits at equal distances end up in no particular order, as this sort is not stable.
  std::ranges::sort(all, {}, &Physics::Hit::distance);
  return all;
}
}  // namespace

// ---- Queries and settings -----------------------------------------------------------------------

namespace Physics {

std::optional<Hit> Ray(vec3 from, vec3 direction, float length, const Filter& filter) {
  return Nearest(from, direction, length, filter);
}
std::optional<Hit> Sweep(const Volume& volume, vec3 direction, float length, const Filter& filter) {
  return Nearest(volume, direction, length, filter);
}
std::vector<Hit> RayAll(vec3 from, vec3 direction, float length, const Filter& filter) {
  return All(from, direction, length, filter);
}
std::vector<Hit> SweepAll(const Volume& volume, vec3 direction, float length,
                          const Filter& filter) {
  return All(volume, direction, length, filter);
}

std::vector<Collider*> Overlap(const Volume& volume, const Filter& filter) {
  std::vector<Collider*> all;
  World::The().Update();
  AsShape(volume, [&](const btConvexShape& shape, const btTransform& at) {
    btVector3 low, high;
    // Unlike in a sweep, the bounds include the position, because ForEachNear gets no path to add
    // it.
    shape.getAabb(at, low, high);
    World::The().ForEachNear(low, high, [&](const Part& part) {
      if (Passes(part, filter) && Overlaps(shape, at, *part.shape, part.pose))
        all.push_back(&part.collider);
    });
  });
  return all;
}

vec3 Gravity() { return World::The().gravity; }
void SetGravity(vec3 gravity) { World::The().gravity = gravity; }

void SetLayersCollide(int a, int b, bool collide) {
  // Each layer has a mask of its own, so a change is written to both sides to keep the pair
  // symmetrical. The layer numbers index the masks directly and must be valid. Passing the same
  // layer twice is harmless.
  auto set = [&](int of, int other) {
    LayerMask& mask = World::The().collisionMasks[of];
    mask = collide ? mask | Layer::Mask(other) : mask & ~Layer::Mask(other);
  };
  set(a, b);
  set(b, a);
}

void IgnoreCollision(Collider& a, Collider& b, bool ignore) {
  World::The().IgnoreCollision(a, b, ignore);
}

}  // namespace Physics
}  // namespace engine
