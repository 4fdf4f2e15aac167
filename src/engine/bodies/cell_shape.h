// A grid of solid cells as a shape. It reads the cells that it is asked about, and keeps nothing.
#pragma once

#include <functional>
#include <vector>

#include "engine/bodies/standing_shape.h"

namespace engine {

class CellShape : public StandingShape {
 public:
  /// One of Bullet's numbers that it has no use for itself.
  static constexpr int ShapeType = FAST_CONCAVE_MESH_PROXYTYPE;
  /// How much of a cell is solid, from its floor up: 0..1.
  using Solid = std::function<float(int x, int y, int z)>;

  /// Reads `solid` whenever it is asked, so the function must outlive the shape.
  CellShape(const Solid& solid, int count, const btVector3& corner, const btVector3& cell);

  /// The first face that a ray enters from outside. The distance is along `direction` (length 1)
  /// and at most `length`; both are in the shape's own space.
  bool Ray(const btVector3& from, const btVector3& direction, float length, float& distance,
           btVector3& normal) const;
  /// The point is inside a solid cell.
  bool Contains(const btVector3& point) const;

  /// Solid cells in a row along x, or one that is partly solid, as one box, whose six sides (low x,
  /// high x, low y, ...) are open to the air or lie against other solid cells.
  struct Block {
    btVector3 low, high;
    unsigned open;  // a bit for each side
    bool Open(int axis, bool high) const { return open >> (2 * axis + high) & 1; }
  };
  /// The blocks near a box that have an open side. The list is good until the next call, of any
  /// grid.
  const std::vector<Block>& BlocksNear(const btVector3& low, const btVector3& high) const;

  /// The open sides only, which makes the cells solid from outside.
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
