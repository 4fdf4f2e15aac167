// Immediate drawing on top of the frame so far, for the canvas, fades and debug lines.
//
//   Overlay canvas([] {
//     DrawNow(mesh, 0, material, PixelsToClip());   // the mesh's corners are pixels of the window
//   });
#pragma once

#include <functional>

#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace engine {

/// Registers a function that draws every frame, after the ordinary cameras and before those with an
/// order of at least Camera::AboveCanvas. Define it once, as a global in a .cpp.
struct Overlay {
  explicit Overlay(std::function<void()> draw);
};

/// Draws one triangle list of a mesh at once, without fog or lights; the material decides on depth
/// test and culling. Call it only within an Overlay, or in a camera's `drawn` event, where clip
/// space is that camera's viewport.
void DrawNow(const Mesh& mesh, int triangleList, const Material& material, const mat4& toClip);
/// The matrix from pixels, counted from the current viewport's lower left corner, to clip space.
mat4 PixelsToClip();
/// Sets the scissor rectangle: left, bottom, width and height in pixels.
void ClipTo(vec4 pixels);

}  // namespace engine
