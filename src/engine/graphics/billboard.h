// Billboard helpers that sprites, particles and lines share.
#pragma once

#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"

namespace engine {

/// What a billboard needs to know of the camera.
struct Viewer {
  explicit Viewer(const Camera& camera);
  vec3 ToEye(vec3 from) const { return flat ? -forward : eye - from; }

  vec3 eye, right, up, forward;
  bool flat;  // true for an orthographic camera, where all billboards face the same way
};

/// The default material of effects: white, unlit and blended.
const std::shared_ptr<Material>& PlainMaterial();
/// The material for a triangle list of an effect. Lists beyond the materials use the last one.
const Material& MaterialOf(const Renderer& renderer, std::size_t triangleList = 0);

/// Resizes the mesh to `count` quads and writes their triangles. The caller fills in four vertices
/// for each: lower left, upper left, upper right and lower right as seen.
void SetQuadCount(Mesh& mesh, std::size_t count);

}  // namespace engine
