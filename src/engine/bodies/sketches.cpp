// Debug drawing of the colliders near the camera, in the poses that the physics world has for them.
#include "engine/sketch/sketch.h"

#include "engine/bodies/world.h"

namespace engine {
namespace {
using Part = World::Part;

/// Colliders are drawn up to the distance Range from the camera, and the triangles of meshes only
/// up to TriangleRange. Both are in units.
constexpr float Range = 16, TriangleRange = 8;
constexpr Color Static{0.3f, 0.9f, 0.4f, 1}, Awake{1, 0.6f, 0.1f, 1}, Asleep{0.6f, 0.6f, 0.7f, 1},
    Mover{0.2f, 0.8f, 1, 1}, Trigger{1, 0.3f, 0.9f, 1};

// The first match wins, so a trigger keeps its colour even if it is also a mover. A part without a
// host must be sorted out before its rigid body is read.
Color ColorOf(const Part& part) {
  if (part.trigger) return Trigger;
  if (World::IsMover(part.collider)) return Mover;
  if (!part.host) return Static;
  return part.host->rigid.isActive() ? Awake : Asleep;
}

/// Draws the edges of the triangles, except the diagonals of rectangles.
void DrawTriangles(const Sketch& sketch, const Part& part, vec3 eye, const SketchLook& look) {
  const btVector3 around(TriangleRange, TriangleRange, TriangleRange);
  btVector3 low, high;
  // The box around the eye is turned into the shape's local space and grows if the part is
  // rotated: at 45 degrees about one axis, 8 units become about 11.3. Some triangles beyond
  // TriangleRange are therefore drawn too.
  btTransformAabb(around, 0, part.pose.inverseTimes(ToBullet(eye, NoTurn)), low, high);
  ForEachTriangle(static_cast<const btConcaveShape&>(*part.shape), low, high,
                  [&](const btVector3& a, const btVector3& b, const btVector3& c) {
                    const btVector3* corners[] = {&a, &b, &c};
                    for (int i = 0; i < 3; ++i) {
                      const btVector3 &from = *corners[i], &to = *corners[(i + 1) % 3],
                                      &third = *corners[(i + 2) % 3];
                      // A rectangle's diagonal lies opposite a right angle. For the corners (0,
                      // 0), (1, 0) and (0, 1), the edge between the last two gives the dot product
                      // 0 and is left out. Any other right-angled triangle loses its longest side
                      // in the same way.
                      bool isDiagonal = std::abs((from - third).dot(to - third)) < 1e-4f;
                      if (!isDiagonal)
                        sketch.Line(FromBullet(part.pose * from), FromBullet(part.pose * to), look);
                    }
                  });
}

void Draw(const Sketch& sketch, bool trigger, vec3 eye) {
  // Brings the poses up to date before they are read.
  World::The().Update();
  const btVector3 around(Range, Range, Range);
  World::The().ForEachNear(ToBullet(eye) - around, ToBullet(eye) + around, [&](const Part& part) {
    // Each of the two sketches below draws only its own kind, so either can be on without the
    // other.
    if (!part.shape || part.trigger != trigger) return;
    const SketchLook look{ColorOf(part)};
    const vec3 center = FromBullet(part.pose.getOrigin());
    const quat rotation = FromBullet(part.pose.getRotation());
    const btCollisionShape* shape = part.shape.get();
    if (auto* box = dynamic_cast<const btBoxShape*>(shape)) {
      // Bullet stores half extents, while the sketch takes the full size.
      sketch.Box(center, FromBullet(box->getHalfExtentsWithMargin()) * 2.0f, rotation, look);
    } else if (auto* ball = dynamic_cast<const btSphereShape*>(shape)) {
      sketch.Sphere(center, ball->getRadius(), look);
    } else if (auto* capsule = dynamic_cast<const btCapsuleShape*>(shape)) {
      // The half height leaves out the round ends, so these two points are the centres of the end
      // spheres.
      vec3 half = rotation * Up * capsule->getHalfHeight();
      sketch.Capsule(center - half, center + half, capsule->getRadius(), look);
    } else if (shape->isConcave()) {
      DrawTriangles(sketch, part, eye, look);
    }
  });
}

const Sketch colliders("colliders",
                       [](const Sketch& sketch, vec3 eye) { Draw(sketch, false, eye); });
const Sketch triggers("triggers", [](const Sketch& sketch, vec3 eye) { Draw(sketch, true, eye); });

}  // namespace
}  // namespace engine
