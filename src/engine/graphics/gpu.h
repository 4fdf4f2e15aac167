// Submits draw calls to the GPU with as few state changes as possible. Only rendering code uses it.
#pragma once

#include <span>

#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/shader.h"

namespace engine::Gpu {

/// Sets the render target, and the viewport as left, bottom, width and height in pixels.
void DrawInto(const Target& target, vec4 area);
vec4 Area();
/// Sets the scissor rectangle until the next `DrawInto`: left, bottom, width and height in pixels
/// of the viewport.
void Clip(vec4 pixels);

/// The uniforms that all surfaces of a camera share: the block `Surroundings` of the shaders.
struct Surroundings {
  vec4 eye{0}, toSun{0, 1, 0, 0}, sunColor{0}, ambient{1}, fogColor{1}, skyColor{1}, haze{0};
  /// X: the distance at which fog starts; y: 1 / the distance over which it thickens; z: 1 if
  /// vertical distance counts too, else 0.
  vec4 fog{1e9f, 0, 0, 0};
  vec4 lens{1, 1, 0, 1};  // x, y: half the view's size one unit away; z, w: near and far clip
  mat4 fromClip{1};
};
/// Starts a pass: sets the shared uniforms, and forgets the cached material and GPU state.
void Begin(const Surroundings& now);
void Begin();

/// The point lights that shine on the mesh of one draw call.
struct PointLights {
  int count = 0;
  vec4 positions[Shader::Lights];  // for each light, xyz: its world position; w: 1 / its range
  vec4 colors[Shader::Lights];
};
/// Draws one triangle list of a mesh. `partMatrices` are those of a combined mesh (figure.h).
void Draw(const Mesh& mesh, int triangleList, const Material& material, const mat4& toClip,
          const mat4& toWorld = mat4(1), const PointLights& lights = {},
          std::span<const glm::mat3x4> partMatrices = {});

/// Draws a full-viewport pass with a shader that samples the GL texture `picture`. With
/// `multiplied` the result is multiplied into what is there.
void Cover(const std::string& shader, unsigned picture, bool multiplied = false);

/// While this is on, surfaces are blended under what is drawn already (front to back). Their
/// colours count as premultiplied, and their alpha hides the surfaces that follow.
void DrawBehind(bool on);
/// Sets the alpha of the whole viewport to 1.
void MakeOpaque();

/// Counts of what was drawn since the program started.
struct Drawn {
  std::int64_t calls = 0, triangles = 0;
};
inline Drawn drawn;

/// Sets a value that every shader can read.
void SetGlobal(const std::string& name, float value);
float GetGlobal(const std::string& name);

/// Sends the GL driver's debug messages to the log. Call it once a window is open.
void ListenForErrors();

}  // namespace engine::Gpu
