// Distance, sweep, ray and overlap tests between Bullet shapes.
#pragma once

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <btBulletCollisionCommon.h>

namespace engine {

/// A flat triangle, without the margin that Bullet gives it.
struct Face : btTriangleShape {
  Face(const btVector3& a, const btVector3& b, const btVector3& c) : btTriangleShape(a, b, c) {
    setMargin(0);
  }
};

/// The distance from a shape to another one, negative if they overlap. The normal points towards
/// the first shape.
struct Gap {
  float distance;
  btVector3 normal;
  btVector3 point;  // the point on the second shape that is closest to the first
};
Gap GapBetween(const btConvexShape& shape, const btTransform& at, const btConvexShape& other,
               const btTransform& otherAt);

/// Sweeps a shape until it is `skin` away from a static one, and returns false if that one is not
/// in the way. `fraction` receives the share of the motion that is free. A shape that starts too
/// close gets the fraction 0 if it would move closer.
bool SweepConvex(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
                 const btConvexShape& other, const btTransform& otherAt, float skin,
                 float& fraction, Gap& gap);

/// Where a ray or a moving shape hits another shape.
struct ShapeHit {
  float distance;  // the distance from the start of the ray or sweep to the hit, in world units
  btVector3 point, normal;
};
/// Finds where a ray first hits a shape of any kind; returns false on a miss. `direction` must be
/// normalised. Back faces are ignored, and so is a shape that the ray starts inside.
bool RayHits(const btVector3& from, const btVector3& direction, float length,
             const btCollisionShape& shape, const btTransform& pose, ShapeHit& hit);
/// Finds where a shape that moves by `motion` first hits the shape `obstacle`; returns false on a
/// miss. Back faces are ignored, and so is what it overlaps at the start.
bool SweepHits(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
               const btCollisionShape& obstacle, const btTransform& pose, ShapeHit& hit);
/// True if the shapes overlap; touching does not count. Always false if neither is convex.
bool Overlaps(const btCollisionShape& shape, const btTransform& pose, const btCollisionShape& other,
              const btTransform& otherPose);

/// Calls visit(a, b, c) for each triangle of a concave shape near a box. The box and the corners
/// are in the shape's local space.
template <class Visit>
void ForEachTriangle(const btConcaveShape& shape, const btVector3& low, const btVector3& high,
                     const Visit& visit) {
  struct Callback : btTriangleCallback {
    explicit Callback(const Visit& visit) : visit(visit) {}
    void processTriangle(btVector3* corners, int, int) override {
      visit(corners[0], corners[1], corners[2]);
    }
    const Visit& visit;
  } callback(visit);
  shape.processAllTriangles(&callback, low, high);
}

/// Computes the bounding box of a shape over the whole of its motion.
inline void SweptBounds(const btConvexShape& shape, const btTransform& from,
                        const btVector3& motion, btVector3& low, btVector3& high) {
  shape.getAabb(from, low, high);
  btVector3 movedLow = low + motion, movedHigh = high + motion;
  low.setMin(movedLow);
  high.setMax(movedHigh);
}

}  // namespace engine
