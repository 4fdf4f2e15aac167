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

/// Makes room for `count` faces of four corners each (lower left, upper left, upper right, lower
/// right as seen), whose vertices the caller fills in. Keeps what is allocated.
void SetFaces(Mesh& mesh, std::size_t count);

}  // namespace engine
