// What sprites, particles and lines share: plain pictures that turn to a camera.
#pragma once

#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"

namespace engine {

/// A camera as seen by what turns to it.
struct Viewer {
  explicit Viewer(const Camera& camera);
  vec3 ToEye(vec3 from) const { return flat ? -forward : eye - from; }

  vec3 eye, right, up, forward;
  bool flat;  // without perspective: all look the same way
};

/// White, unlit and blended: the look of effects that name no material.
const std::shared_ptr<Material>& PlainMaterial();
/// What a triangle list of an effect is drawn with; the last material serves the lists after it.
const Material& MaterialOf(const Renderer& renderer, std::size_t triangleList = 0);

/// Makes room for `count` faces of four corners each (lower left, upper left, upper right, lower
/// right as seen), whose vertices the caller fills in. Keeps what is allocated.
void SetFaces(Mesh& mesh, std::size_t count);

}  // namespace engine
