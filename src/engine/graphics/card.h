// Hands triangles to the card, changing as little of its state as it can. Drawing code only.
#pragma once

#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/shader.h"

namespace engine::Card {

/// What all surfaces of a camera share; the block `Surroundings` of the shaders.
struct Air {
  vec4 eye{0}, toSun{0}, sunColor{0}, ambient{1}, fogColor{1};
  vec4 fog{0};  // start, 1 / length
  mat4 fromClip{1};
};
/// The nearest lights of one object.
struct PointLights {
  int count = 0;
  vec4 places[Shader::Lights];  // w: 1 / range
  vec4 colors[Shader::Lights];
};

/// Forgets what it knows of the card's state. Call it before drawing after somebody else.
void Begin(const Air& air);
void Draw(const Mesh& mesh, int triangleList, const Material& material, const mat4& toClip,
          const mat4& toWorld, const PointLights& lights);
/// Tells that materials may have changed since the last draw.
void MaterialsChanged();
/// Values for every shader.
void SetGlobal(const std::string& name, float value);

}  // namespace engine::Card
