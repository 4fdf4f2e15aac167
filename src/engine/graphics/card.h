// Hands triangles to the card, changing as little of its state as it can. Drawing code only.
#pragma once

#include <span>

#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/shader.h"

namespace engine::Card {

/// From now on everything goes into this part of the picture: left, bottom, width and height in
/// pixels.
void DrawInto(const Target& target, vec4 area);
vec4 Area();
/// Draws only within this part of the area, which is left at the next `DrawInto`.
void Clip(vec4 pixels);

/// What all surfaces of a camera share; the block `Surroundings` of the shaders.
struct Surroundings {
  vec4 eye{0}, toSun{0, 1, 0, 0}, sunColor{0}, ambient{1}, fogColor{1}, skyColor{1}, haze{0};
  vec4 fog{1e9f, 0, 0, 0};  // start, 1 / length
  vec4 lens{1, 1, 0, 1};    // x and y at the picture's edges one unit away, near and far clip
  mat4 fromClip{1};
};
/// Materials and the card's state may have changed since the last drawing.
void Begin(const Surroundings& now);
void Begin();

/// The nearest lights of one object.
struct PointLights {
  int count = 0;
  vec4 places[Shader::Lights];  // w: 1 / range
  vec4 colors[Shader::Lights];
};
void Draw(const Mesh& mesh, int triangleList, const Material& material, const mat4& toClip,
          const mat4& toWorld = mat4(1), const PointLights& lights = {},
          std::span<const glm::mat3x4> partPlaces = {});

/// Covers the area by a shader that reads a picture by its number on the card. `multiplied` keeps
/// what is there, times the result.
void Cover(const std::string& shader, unsigned picture, bool multiplied = false);

/// From now on surfaces go behind what is there already, as far as its alpha lets them through.
/// Their colours count as they are written; their alpha is how much they hide of those to follow.
void DrawBehind(bool on);
/// Nothing shows through the area any more.
void MakeOpaque();

/// What was drawn since the program began.
struct Drawn {
  std::int64_t calls = 0, triangles = 0;
};
inline Drawn drawn;

/// Values for every shader.
void SetGlobal(const std::string& name, float value);
float GetGlobal(const std::string& name);

/// Sends the card's complaints to the log, once a window is open.
void ListenForErrors();

}  // namespace engine::Card
