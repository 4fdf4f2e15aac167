// Distances between shapes and the way until they meet.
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

/// How far a shape is from another; below zero they overlap. The normal points towards it.
struct Gap {
  float distance;
  btVector3 normal;
  btVector3 point;  // of the other, nearest to it
};
Gap GapBetween(const btConvexShape& shape, const btTransform& at, const btConvexShape& other,
               const btTransform& otherAt);

/// Moves a shape until it is `skin` away from another that stands still. The fraction is how much
/// of the motion it could do. False if the other is not in the way. A shape that is too near at
/// the start is stopped at 0 if it would get nearer.
bool MeetsOnWay(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
                const btConvexShape& other, const btTransform& otherAt, float skin, float& fraction,
                Gap& gap);

struct Strike {
  float distance;  // along the way
  btVector3 point, normal;
};
/// Where a ray or a moving shape comes upon a shape of any kind. What it starts inside, and faces
/// seen from behind, are passed over.
bool RayHits(const btVector3& from, const btVector3& direction, float length,
             const btCollisionShape& shape, const btTransform& place, Strike& strike);
bool SweepHits(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
               const btCollisionShape& still, const btTransform& place, Strike& strike);
/// Touching is not overlapping. Two that are not convex never overlap.
bool Overlaps(const btCollisionShape& shape, const btTransform& place,
              const btCollisionShape& other, const btTransform& otherPlace);

/// Calls visit(a, b, c) for the triangles of a concave shape near a box, all in its own space.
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

/// The smallest box around a shape on its way.
inline void BoxOnWay(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
                     btVector3& low, btVector3& high) {
  shape.getAabb(from, low, high);
  btVector3 movedLow = low + motion, movedHigh = high + motion;
  low.setMin(movedLow);
  high.setMax(movedHigh);
}

}  // namespace engine
