/*
 * Measures the gap between two convex shapes with Bullet's GJK and EPA solvers, and builds sweeps,
 * rays and overlap tests on it. GapBetween is the base: SweepConvex calls it repeatedly while it
 * moves a shape forward. RayHits, SweepHits and Overlaps first bring the query into the local
 * space of the other shape. Sweeps and overlaps take a concave shape apart into triangles and
 * treat each as a thin convex shape. Hits are returned in world space, and no state survives a
 * call.
 */
#include "engine/bodies/shapes.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include "engine/bodies/cell_shape.h"
#include "engine/bodies/mesh_shape.h"

namespace engine {

namespace {
/// Passes the shape to `use`. A box is passed without the margin with which Bullet rounds its
/// edges.
template <class Use>
Gap WithSharpEdges(const btConvexShape& shape, const Use& use) {
  // The outer size stays the same. A box with half extents 0.5 and margin 0.04 has a core of 0.46
  // with rounded edges, and its replacement has a core of 0.5 and no margin. The copy lives only
  // until `use` returns.
  if (shape.getShapeType() != BOX_SHAPE_PROXYTYPE || shape.getMargin() == 0) return use(shape);
  btBoxShape box(static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin());
  box.setMargin(0);
  return use(box);
}

Gap GapOf(const btConvexShape& shape, const btTransform& at, const btConvexShape& other,
          const btTransform& otherAt) {
  btVector3 guess = at.getOrigin() - otherAt.getOrigin();
  // The solvers need a direction to start from, and the last line of this function normalises it,
  // so it must not be zero when the centres coincide.
  if (guess.fuzzyZero()) guess = {0, 1, 0};
  btGjkEpaSolver2::sResults found;  // its normal is in the first shape's local space
  // Usually only the margins of the shapes overlap, if anything. The distance between the shapes
  // without their margins is the most exact result.
  if (btGjkEpaSolver2::Distance(&shape, at, &other, otherAt, guess, found) &&
      found.distance > 1e-4f) {
    btVector3 normal = at.getBasis() * found.normal;
    // Two spheres of radius 1 whose centres are 3 apart have cores at distance 3 and margins of 1
    // each, so the gap is 3 - 1 - 1 = 1. The witness point lies on the other core and is moved out
    // to its real surface.
    return {found.distance - shape.getMargin() - other.getMargin(), normal,
            found.witnesses[1] + normal * other.getMargin()};
  }
  if (btGjkEpaSolver2::Penetration(&shape, at, &other, otherAt, guess, found))
    return {found.distance, at.getBasis() * found.normal, found.witnesses[1]};
  // Neither solver gave a result. The margins serve as the depth and the line between the centres
  // as the normal.
  return {-shape.getMargin() - other.getMargin(), guess.normalized(), otherAt.getOrigin()};
}

}  // namespace

Gap GapBetween(const btConvexShape& shape, const btTransform& at, const btConvexShape& other,
               const btTransform& otherAt) {
  return WithSharpEdges(shape, [&](const btConvexShape& sharp) {
    return WithSharpEdges(other, [&](const btConvexShape& sharpOther) {
      return GapOf(sharp, at, sharpOther, otherAt);
    });
  });
}

bool SweepConvex(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
                 const btConvexShape& other, const btTransform& otherAt, float skin,
                 float& fraction, Gap& gap) {
  // Conservative advancement: each step moves the shape by as much as the present distance allows
  // at the present rate of approach, which never goes too far.
  constexpr int MaxSteps = 32;
  constexpr float Tolerance = 1e-4f;
  btTransform at = from;
  float length = motion.length();
  fraction = 0;
  for (int i = 0; i < MaxSteps; ++i) {
    gap = GapBetween(shape, at, other, otherAt);
    // `approach` is how far the whole motion would close in along the normal. With a gap of 4 and
    // a motion of 10 straight ahead, the first step sets the fraction to 4 / 10 = 0.4, and the
    // next one finds the gap closed.
    float approach = -gap.normal.dot(motion), left = gap.distance - skin;
    // This comes before the distance test, so that a shape that is already too close may still
    // slide along or move away.
    if (approach <= 1e-5f * length) return false;
    if (left <= Tolerance) return true;
    fraction += left / approach;
    if (fraction > 1) return false;
    // The position is computed from the start each time, so rounding errors do not add up.
    at.setOrigin(from.getOrigin() + motion * fraction);
  }
  // The steps ran out, as can happen at a grazing approach. Being within 0.001 of the skin still
  // counts as a hit.
  return gap.distance - skin <= 10 * Tolerance;
}

namespace {
bool RayHits(const MeshShape& mesh, const btVector3& from, const btVector3& to, float& fraction,
             btVector3& normal) {
  struct Callback : btTriangleRaycastCallback {
    using btTriangleRaycastCallback::btTriangleRaycastCallback;
    // Bullet reports only hits nearer than m_hitFraction. Lowering it each time makes the last
    // reported normal that of the nearest triangle.
    btScalar reportHit(const btVector3& face, btScalar hit, int, int) override {
      normal = face;
      return m_hitFraction = hit;
    }
    btVector3 normal;
  } callback(from, to, btTriangleRaycastCallback::kF_FilterBackfaces);
  mesh.TrianglesAlongRay(callback, from, to);
  fraction = callback.m_hitFraction;
  normal = callback.normal;
  // The fraction starts at 1 and stays there if nothing is hit.
  return fraction < 1;
}

}  // namespace

bool RayHits(const btVector3& from, const btVector3& direction, float length,
             const btCollisionShape& shape, const btTransform& pose, ShapeHit& hit) {
  const btVector3 start = pose.invXform(from);
  // A vector times a matrix applies the transposed matrix, which undoes a rotation. Lengths do not
  // change, so local distances are also world distances.
  const btVector3 localDirection = direction * pose.getBasis();
  const btVector3 end = start + localDirection * length;
  // btRayAabb reads this as the farthest fraction allowed, so it must be set before the call.
  float fraction = 1;
  btVector3 normal(0, 0, 0);
  if (auto* box = dynamic_cast<const btBoxShape*>(&shape)) {
    btVector3 half = box->getHalfExtentsWithMargin();
    // The normal stays zero if the ray starts inside the box, which counts as a miss. Otherwise it
    // points into the box and is turned round below.
    if (!btRayAabb(start, end, -half, half, fraction, normal) || normal.isZero()) return false;
    normal = -normal;
  } else if (shape.isConvex()) {
    Gap gap;
    btTransform at(btQuaternion::getIdentity(), start);
    auto& convex = static_cast<const btConvexShape&>(shape);
    btSphereShape point(0);
    // A point is swept as a sphere of radius 0. The start needs its own test, because SweepConvex
    // would report a point inside the shape as a hit at fraction 0.
    if (GapBetween(point, at, convex, btTransform::getIdentity()).distance <= 0 ||
        !SweepConvex(point, at, end - start, convex, btTransform::getIdentity(), 0, fraction, gap))
      return false;
    normal = gap.normal;
  } else if (auto* cells = dynamic_cast<const CellShape*>(&shape)) {
    float distance;
    if (!cells->Ray(start, localDirection, length, distance, normal)) return false;
    fraction = distance / length;
  } else if (!RayHits(static_cast<const MeshShape&>(shape), start, end, fraction, normal)) {
    // The cast above relies on a concave shape being either a cell grid or a mesh.
    return false;
  }
  hit = {fraction * length, from + direction * (fraction * length), pose.getBasis() * normal};
  return true;
}

bool SweepHits(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
               const btCollisionShape& obstacle, const btTransform& pose, ShapeHit& hit) {
  // Computes in the obstacle's local space, where numbers are small.
  btTransform start = pose.inverseTimes(from);
  btVector3 localMotion = motion * pose.getBasis();
  float length = localMotion.length(), nearest = INFINITY, fraction;
  Gap gap, best;
  if (obstacle.isConvex()) {
    auto& other = static_cast<const btConvexShape&>(obstacle);
    if (GapBetween(shape, start, other, btTransform::getIdentity()).distance <= 0) return false;
    if (SweepConvex(shape, start, localMotion, other, btTransform::getIdentity(), 0, fraction,
                    best))
      nearest = fraction;
  } else {
    btVector3 low, high;
    SweptBounds(shape, start, localMotion, low, high);
    auto& concave = static_cast<const btConcaveShape&>(obstacle);
    ForEachTriangle(concave, low, high, [&](auto& a, auto& b, auto& c) {
      btVector3 face = (b - a).cross(c - a).normalized();
      // Skips faces that the shape moves along or away from, and those whose plane has the shape's
      // origin behind it.
      if (localMotion.dot(face) >= -1e-5f * length || (start.getOrigin() - a).dot(face) <= 0)
        return;
      Face triangle(a, b, c);
      if (GapBetween(shape, start, triangle, btTransform::getIdentity()).distance <= 0) return;
      if (SweepConvex(shape, start, localMotion, triangle, btTransform::getIdentity(), 0, fraction,
                      gap) &&
          fraction < nearest) {
        nearest = fraction;
        best = gap;
      }
    });
  }
  // A hit has a fraction of at most 1, so this is true only if `nearest` is still infinite.
  if (nearest > 1) return false;
  hit = {nearest * length, pose * best.point, pose.getBasis() * best.normal};
  return true;
}

bool Overlaps(const btCollisionShape& shape, const btTransform& pose, const btCollisionShape& other,
              const btTransform& otherPose) {
  // Swaps the arguments so that the first shape is convex. With two concave shapes this returns
  // false instead of calling itself again.
  if (!shape.isConvex()) return other.isConvex() && Overlaps(other, otherPose, shape, pose);
  auto& moving = static_cast<const btConvexShape&>(shape);
  const btTransform localPose = otherPose.inverseTimes(pose);
  auto overlaps = [&](const btConvexShape& piece) {
    // Shapes must reach this many units into each other, because those that only touch don't
    // overlap.
    constexpr float MinDepth = 0.001f;
    return GapBetween(moving, localPose, piece, btTransform::getIdentity()).distance < -MinDepth;
  };
  if (other.isConvex()) return overlaps(static_cast<const btConvexShape&>(other));
  // A shape deep inside the grid may reach none of its triangles, so its centre is tested first.
  if (auto* cells = dynamic_cast<const CellShape*>(&other))
    if (cells->Contains(localPose.getOrigin())) return true;
  btVector3 low, high;
  shape.getAabb(localPose, low, high);
  bool found = false;
  // The visit can't be stopped early, but after the first overlap the remaining triangles skip the
  // costly test.
  ForEachTriangle(static_cast<const btConcaveShape&>(other), low, high,
                  [&](auto& a, auto& b, auto& c) { found = found || overlaps(Face(a, b, c)); });
  return found;
}

}  // namespace engine
