/*
 * Flattens a mesh into an array of scaled triangle corners with a bounding box for each group, and
 * answers box and ray queries from it. The constructor fills the arrays, and the queries
 * afterwards only read them. Both queries run through Visit, which skips the groups that fail the
 * caller's test and passes the triangles of the rest to a callback. The box query then tests each
 * triangle too, while the ray query leaves that to its callback.
 */
#include "engine/bodies/mesh_shape.h"

#include <LinearMath/btAabbUtil2.h>

#include "engine/bodies/world.h"

namespace engine {

namespace {
/// The triangles are tested in groups of 16, each with its own bounding box. This is the number of
/// triangle corners in a group.
constexpr std::size_t CornersInGroup = 3 * 16;
}  // namespace

MeshShape::MeshShape(const Mesh& mesh, vec3 scale) {
  m_shapeType = TRIANGLE_MESH_SHAPE_PROXYTYPE;
  // A negative scale mirrors the mesh. Its triangles would then face inward, so two corners of each
  // are swapped.
  const bool mirrored = scale.x * scale.y * scale.z < 0;
  // All lists go into one array, so a group can span two lists. One or two leftover indices at the
  // end of a list are ignored.
  for (const auto& list : mesh.triangles)
    for (std::size_t i = 0; i + 2 < list.size(); i += 3) {
      if (std::max({list[i], list[i + 1], list[i + 2]}) >= mesh.vertices.size()) continue;
      vec3 a = mesh.vertices[list[i]].position * scale;
      vec3 b = mesh.vertices[list[i + 1]].position * scale;
      vec3 c = mesh.vertices[list[i + 2]].position * scale;
      if (mirrored) std::swap(a, b);
      // The cross product's length is twice the area. Slivers are dropped because they have no
      // usable normal, and SweepHits divides by that length.
      if (glm::length(glm::cross(b - a, c - a)) <= 1e-8f) continue;
      for (vec3 corner : {a, b, c}) corners_.push_back(ToBullet(corner));
    }
  for (std::size_t i = 0; i < corners_.size(); ++i) {
    // Corners 0, 48, 96 and so on open a group. As 48 is a multiple of 3, no triangle is split
    // between two groups.
    if (i % CornersInGroup == 0) groups_.push_back({corners_[i], corners_[i]});
    groups_.back().low.setMin(corners_[i]);
    groups_.back().high.setMax(corners_[i]);
  }
  // groups_[0] exists only if a triangle passed the checks above.
  if (Empty()) return;
  all_ = groups_[0];
  for (Box& group : groups_) {
    all_.low.setMin(group.low);
    all_.high.setMax(group.high);
  }
}

void MeshShape::getAabb(const btTransform& at, btVector3& low, btVector3& high) const {
  btTransformAabb(all_.low, all_.high, getMargin(), at, low, high);
}

template <class Test>
void MeshShape::Visit(btTriangleCallback& callback, const Test& isNear) const {
  for (std::size_t group = 0; group < groups_.size(); ++group) {
    if (!isNear(groups_[group])) continue;
    // The last group may be short: 100 triangles give 300 corners, and group 6 covers corners 288
    // to 299.
    const std::size_t end = std::min((group + 1) * CornersInGroup, corners_.size());
    for (std::size_t i = group * CornersInGroup; i < end; i += 3) {
      btVector3 triangle[] = {corners_[i], corners_[i + 1], corners_[i + 2]};
      // The index counts the triangles that were kept, so it differs from the mesh's own numbering
      // after a skipped one.
      callback.processTriangle(triangle, 0, static_cast<int>(i / 3));
    }
  }
}

void MeshShape::processAllTriangles(btTriangleCallback* callback, const btVector3& low,
                                    const btVector3& high) const {
  struct Near : btTriangleCallback {
    btTriangleCallback& next;
    const btVector3 &low, &high;
    Near(btTriangleCallback& next, const btVector3& low, const btVector3& high)
        : next(next), low(low), high(high) {}
    void processTriangle(btVector3* triangle, int part, int index) override {
      if (TestTriangleAgainstAabb2(triangle, low, high))
        next.processTriangle(triangle, part, index);
    }
  } near(*callback, low, high);
  Visit(near,
        [&](const Box& group) { return TestAabbAgainstAabb2(group.low, group.high, low, high); });
}

void MeshShape::TrianglesAlongRay(btTriangleCallback& callback, const btVector3& from,
                                  const btVector3& to) const {
  // A level floor has a group box without thickness. The margin keeps rounding from letting a ray
  // slip past it.
  const btVector3 margin(1e-3f, 1e-3f, 1e-3f), ray = to - from;
  btVector3 inverse;
  unsigned negative[3];
  for (int i = 0; i < 3; ++i) {
    inverse[i] = ray[i] == 0 ? BT_LARGE_FLOAT : 1 / ray[i];
    negative[i] = inverse[i] < 0;
  }
  // The inverse comes from the whole segment, not from a unit vector, so the limits 0 and 1 are
  // its two ends.
  Visit(callback, [&](const Box& group) {
    const btVector3 bounds[] = {group.low - margin, group.high + margin};
    btScalar fraction;
    return btRayAabb2(from, inverse, negative, bounds, fraction, 0, 1);
  });
}

}  // namespace engine
