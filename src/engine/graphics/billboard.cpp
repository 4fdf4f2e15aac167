/*
 * Gives effects their view of the camera, a fallback material and the index pattern of their
 * quads.
 */
#include "engine/graphics/billboard.h"

namespace engine {

Viewer::Viewer(const Camera& camera) {
  const Object& object = camera.Owner();
  eye = object.Position();
  right = object.Right();
  up = object.Up();
  forward = object.Forward();
  flat = camera.orthographicSize > 0;
}

const std::shared_ptr<Material>& PlainMaterial() {
  static const auto plain = [] {
    auto material = std::make_shared<Material>();
    material->name = "plain";
    material->shader = "unlit";
    material->surface = Surface::Blended;
    material->twoSided = true;
    return material;
  }();
  return plain;
}

const Material& MaterialOf(const Renderer& renderer, std::size_t triangleList) {
  const auto& all = renderer.materials;
  // With two materials, list 5 uses index 1. An empty slot counts as no material and gets the
  // plain one.
  const Material* own = all.empty() ? nullptr : all[std::min(triangleList, all.size() - 1)].get();
  return own ? *own : *PlainMaterial();
}

void SetQuadCount(Mesh& mesh, std::size_t count) {
  mesh.vertices.resize(count * 4);
  mesh.triangles.resize(1);
  auto& corners = mesh.triangles[0];
  // The indices are rebuilt in full at each call; the second quad gets 4, 5, 6, 4, 6, 7.
  corners.clear();
  for (std::uint32_t first = 0; first < count * 4; first += 4)
    for (std::uint32_t corner : {0, 1, 2, 0, 2, 3}) corners.push_back(first + corner);
}

}  // namespace engine
