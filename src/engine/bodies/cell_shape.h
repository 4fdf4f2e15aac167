// A Bullet collision shape for a voxel grid. It reads the cells on demand and stores no geometry.
#pragma once

#include <functional>
#include <vector>

#include "engine/bodies/static_shape.h"

namespace engine {

class CellShape : public StaticShape {
 public:
  /// A shape type id that Bullet defines but never uses itself.
  static constexpr int ShapeType = FAST_CONCAVE_MESH_PROXYTYPE;
  /// A callback that returns the solid height of a cell, from 0 (empty) to 1 (full).
  using Solid = std::function<float(int x, int y, int z)>;

  /// A grid of `count` cells (at most 62) along each axis, each of the size `cell`, with its low
  /// corner at `corner`. It keeps a reference to `solid`, which must outlive it.
  CellShape(const Solid& solid, int count, const btVector3& corner, const btVector3& cell);

  /// Finds the first face that a ray enters from outside, within `length`; returns false if there
  /// is none. `direction` must be normalised. All values are in the shape's local space.
  bool Ray(const btVector3& from, const btVector3& direction, float length, float& distance,
           btVector3& normal) const;
  /// True if the point is inside a solid cell.
  bool Contains(const btVector3& point) const;

  /// A box made of a run of solid cells along x, or of one partly solid cell. Each of its six sides
  /// (low x, high x, low y, ...) is either open to the air or covered by other solid cells.
  struct Block {
    btVector3 low, high;
    unsigned open;  // bit 2 * axis + high is set if that side of the block is exposed to air
    bool Open(int axis, bool high) const { return open >> (2 * axis + high) & 1; }
  };
  /// Returns the solid blocks near the box (`low`, `high`) that have a side exposed to air. The
  /// list is only valid until the next call on any CellShape.
  const std::vector<Block>& BlocksNear(const btVector3& low, const btVector3& high) const;

  /// Reports only the triangles of open sides, so the cells collide from outside.
  void processAllTriangles(btTriangleCallback* callback, const btVector3& low,
                           const btVector3& high) const override;
  void getAabb(const btTransform& at, btVector3& low, btVector3& high) const override;
  const char* getName() const override { return "Cells"; }

 private:
  const Solid& solid_;
  int count_;
  btVector3 corner_, cell_;
};

}  // namespace engine
