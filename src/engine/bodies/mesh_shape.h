// The triangles of a mesh as a shape that is made quickly, since worlds change while they are in
// use.
#pragma once

#include <vector>

#include "engine/bodies/standing_shape.h"
#include "engine/graphics/mesh.h"

namespace engine {

/// Copies the triangles, so that the mesh may change. There is no tree to build: what follows each
/// other in a mesh mostly stands together, too, and is passed over together.
class MeshShape : public StandingShape {
 public:
  MeshShape(const Mesh& mesh, vec3 scale);
  bool Empty() const { return corners_.empty(); }

  /// Visits at least those that the line from one point to another hits.
  void TrianglesOnWay(btTriangleCallback& callback, const btVector3& from,
                      const btVector3& to) const;
  void processAllTriangles(btTriangleCallback* callback, const btVector3& low,
                           const btVector3& high) const override;
  void getAabb(const btTransform& at, btVector3& low, btVector3& high) const override;
  const char* getName() const override { return "Mesh"; }

 private:
  struct Box {
    btVector3 low, high;
  };
  template <class Test>
  void Visit(btTriangleCallback& callback, const Test& isNear) const;

  std::vector<btVector3> corners_;  // three for each triangle
  std::vector<Box> groups_;         // around so many triangles each
  Box all_;
};

}  // namespace engine
