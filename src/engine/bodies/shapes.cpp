#include "engine/bodies/shapes.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include "engine/bodies/cell_shape.h"
#include "engine/bodies/mesh_shape.h"

namespace engine {

namespace {
/// Calls use(shape); a box is handed on without the margin that rounds its edges.
template <class Use>
Gap WithSharpEdges(const btConvexShape& shape, const Use& use) {
  if (shape.getShapeType() != BOX_SHAPE_PROXYTYPE || shape.getMargin() == 0) return use(shape);
  btBoxShape box(static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin());
  box.setMargin(0);
  return use(box);
}

Gap GapOf(const btConvexShape& shape, const btTransform& at, const btConvexShape& other,
          const btTransform& otherAt) {
  btVector3 guess = at.getOrigin() - otherAt.getOrigin();
  if (guess.fuzzyZero()) guess = {0, 1, 0};
  btGjkEpaSolver2::sResults found;  // its normal is along the first shape's own axes
  // The cores of round shapes are apart as a rule, which gives the most exact answer.
  if (btGjkEpaSolver2::Distance(&shape, at, &other, otherAt, guess, found) &&
      found.distance > 1e-4f) {
    btVector3 normal = at.getBasis() * found.normal;
    return {found.distance - shape.getMargin() - other.getMargin(), normal,
            found.witnesses[1] + normal * other.getMargin()};
  }
  if (btGjkEpaSolver2::Penetration(&shape, at, &other, otherAt, guess, found))
    return {found.distance, at.getBasis() * found.normal, found.witnesses[1]};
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

bool MeetsOnWay(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
                const btConvexShape& other, const btTransform& otherAt, float skin, float& fraction,
                Gap& gap) {
  // Along a straight way the distance falls ever slower. So going on to where it would be used up
  // at the present rate comes nearer each time, and never too far.
  constexpr int MostSteps = 32;
  constexpr float NearEnough = 1e-4f;
  btTransform at = from;
  float length = motion.length();
  fraction = 0;
  for (int i = 0; i < MostSteps; ++i) {
    gap = GapBetween(shape, at, other, otherAt);
    float approach = -gap.normal.dot(motion), left = gap.distance - skin;
    if (approach <= 1e-5f * length) return false;
    if (left <= NearEnough) return true;
    fraction += left / approach;
    if (fraction > 1) return false;
    at.setOrigin(from.getOrigin() + motion * fraction);
  }
  return gap.distance - skin <= 10 * NearEnough;
}

namespace {
bool RayHits(const MeshShape& mesh, const btVector3& from, const btVector3& to, float& fraction,
             btVector3& normal) {
  struct Callback : btTriangleRaycastCallback {
    using btTriangleRaycastCallback::btTriangleRaycastCallback;
    btScalar reportHit(const btVector3& face, btScalar hit, int, int) override {
      normal = face;
      return m_hitFraction = hit;
    }
    btVector3 normal;
  } callback(from, to, btTriangleRaycastCallback::kF_FilterBackfaces);
  mesh.TrianglesOnWay(callback, from, to);
  fraction = callback.m_hitFraction;
  normal = callback.normal;
  return fraction < 1;
}

}  // namespace

bool RayHits(const btVector3& from, const btVector3& direction, float length,
             const btCollisionShape& shape, const btTransform& place, Strike& strike) {
  const btVector3 start = place.invXform(from);
  const btVector3 along = direction * place.getBasis();  // turned into the shape's space
  const btVector3 end = start + along * length;
  float fraction = 1;
  btVector3 normal(0, 0, 0);
  if (auto* box = dynamic_cast<const btBoxShape*>(&shape)) {
    btVector3 half = box->getHalfExtentsWithMargin();
    if (!btRayAabb(start, end, -half, half, fraction, normal) || normal.isZero()) return false;
    normal = -normal;
  } else if (shape.isConvex()) {
    Gap gap;
    btTransform at(btQuaternion::getIdentity(), start);
    auto& convex = static_cast<const btConvexShape&>(shape);
    btSphereShape point(0);
    if (GapBetween(point, at, convex, btTransform::getIdentity()).distance <= 0 ||
        !MeetsOnWay(point, at, end - start, convex, btTransform::getIdentity(), 0, fraction, gap))
      return false;
    normal = gap.normal;
  } else if (auto* cells = dynamic_cast<const CellShape*>(&shape)) {
    float distance;
    if (!cells->Ray(start, along, length, distance, normal)) return false;
    fraction = distance / length;
  } else if (!RayHits(static_cast<const MeshShape&>(shape), start, end, fraction, normal)) {
    return false;
  }
  strike = {fraction * length, from + direction * (fraction * length), place.getBasis() * normal};
  return true;
}

bool SweepHits(const btConvexShape& shape, const btTransform& from, const btVector3& motion,
               const btCollisionShape& still, const btTransform& place, Strike& strike) {
  // In the still one's space, where numbers are small.
  btTransform start = place.inverseTimes(from);
  btVector3 way = motion * place.getBasis();
  float length = way.length(), nearest = INFINITY, fraction;
  Gap gap, best;
  if (still.isConvex()) {
    auto& other = static_cast<const btConvexShape&>(still);
    if (GapBetween(shape, start, other, btTransform::getIdentity()).distance <= 0) return false;
    if (MeetsOnWay(shape, start, way, other, btTransform::getIdentity(), 0, fraction, best))
      nearest = fraction;
  } else {
    btVector3 low, high;
    BoxOnWay(shape, start, way, low, high);
    auto& concave = static_cast<const btConcaveShape&>(still);
    ForEachTriangle(concave, low, high, [&](auto& a, auto& b, auto& c) {
      btVector3 face = (b - a).cross(c - a).normalized();
      if (way.dot(face) >= -1e-5f * length || (start.getOrigin() - a).dot(face) <= 0) return;
      Face triangle(a, b, c);
      if (GapBetween(shape, start, triangle, btTransform::getIdentity()).distance <= 0) return;
      if (MeetsOnWay(shape, start, way, triangle, btTransform::getIdentity(), 0, fraction, gap) &&
          fraction < nearest) {
        nearest = fraction;
        best = gap;
      }
    });
  }
  if (nearest > 1) return false;
  strike = {nearest * length, place * best.point, place.getBasis() * best.normal};
  return true;
}

bool Overlaps(const btCollisionShape& shape, const btTransform& place,
              const btCollisionShape& other, const btTransform& otherPlace) {
  if (!shape.isConvex()) return other.isConvex() && Overlaps(other, otherPlace, shape, place);
  auto& moving = static_cast<const btConvexShape&>(shape);
  const btTransform here = otherPlace.inverseTimes(place);
  auto overlaps = [&](const btConvexShape& one) {
    constexpr float Touch = 0.001f;
    return GapBetween(moving, here, one, btTransform::getIdentity()).distance < -Touch;
  };
  if (other.isConvex()) return overlaps(static_cast<const btConvexShape&>(other));
  if (auto* cells = dynamic_cast<const CellShape*>(&other))
    if (cells->Contains(here.getOrigin())) return true;
  btVector3 low, high;
  shape.getAabb(here, low, high);
  bool found = false;
  ForEachTriangle(static_cast<const btConcaveShape&>(other), low, high,
                  [&](auto& a, auto& b, auto& c) { found = found || overlaps(Face(a, b, c)); });
  return found;
}

}  // namespace engine
