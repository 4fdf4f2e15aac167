// A triangle-mesh collision shape that is cheap to build, because the world's meshes change during
// play.
#pragma once

#include <vector>

#include "engine/bodies/static_shape.h"
#include "engine/graphics/mesh.h"

namespace engine {

/// Copies the triangles, so the mesh may change afterwards. It builds no tree. Consecutive
/// triangles usually lie close together, so they are culled in groups with one bounding box each.
class MeshShape : public StaticShape {
 public:
  MeshShape(const Mesh& mesh, vec3 scale);
  bool Empty() const { return corners_.empty(); }

  /// Calls the callback for every triangle that the line segment may hit, and perhaps for some
  /// more.
  void TrianglesAlongRay(btTriangleCallback& callback, const btVector3& from,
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
  std::vector<Box> groups_;         // one bounding box for each group of consecutive triangles
  Box all_;
};

}  // namespace engine
