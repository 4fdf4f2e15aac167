/*
 * Checks that a mesh gives the same pixels whether or not it says where the triangles of each side
 * end. It builds a box, puts the camera at places all around it, and renders two pictures per
 * place, first without and then with the side ends.
 */
#include "engine/graphics/sided_mesh.h"

#include "tests/engine/drawing.h"

namespace {
using namespace engine;

struct SidedMeshes : DrawingTest {};

// Draws a box with sides of different colours from all directions.
TEST_F(SidedMeshes, LookTheSameWithAndWithoutSkippingBackFaces) {
  auto box = std::make_shared<SidedMesh>();
  SidedMesh::SideEnds ends{};
  const vec3 normals[] = {-Right, Forward, Up, Right, -Forward, -Up};
  for (int side = 0; side < 6; ++side) {
    // Rotating the coordinates of an axis gives another axis, here the first direction of the
    // side. For (0, 1, 0) it is (1, 0, 0), and the cross product gives (0, 0, 1) as the second.
    const vec3 out = normals[side], across(out.y, out.z, out.x), along = glm::cross(across, out);
    const Color color{0.3f + 0.1f * float(side), side % 2 ? 1.0f : 0.2f, 0.5f, 1};
    box->AddQuad(out - across - along, out - across + along, out + across + along,
                 out + across - along, {0, 0}, {1, 1}, color);
    // A running total: side n takes up the triangle indices from the end of side n - 1 to its own
    // end. So the quads have to be added in the order of the sides.
    ends[side] = std::uint32_t(box->triangles[0].size());
  }
  box->Changed();
  auto& model = CreateObject("box").Add<Model>();
  model.mesh = box;
  model.Owner().SetAngles({0, 30, 0});
  model.Owner().SetPosition({0.5f, 0, 0});
  for (float x : {-4.0f, 0.0f, 4.0f})
    for (float y : {-4.0f, 0.0f, 4.0f})
      for (float z : {-4.0f, 0.3f, 4.0f}) {
        // This leaves out the one position inside the box.
        if (x == 0 && y == 0 && z < 1 && z > -1) continue;
        camera->Owner().SetPosition({x, y, z});
        camera->Owner().LookAt({0.5f, 0, 0});
        for (float size : {0.0f, 3.0f}) {
          camera->orthographicSize = size;
          box->sideEnds = {};
          const auto whole = Picture()->Pixels();
          box->sideEnds = {ends};
          EXPECT_EQ(Picture()->Pixels(), whole) << x << " " << y << " " << z;
        }
      }
}

}  // namespace
