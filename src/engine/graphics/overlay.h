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

/// Runs every frame when the cameras have drawn, and before those with an order of at least
/// Camera::AboveCanvas, which draw over it. Made once, as a global in a .cpp.
struct Overlay {
  explicit Overlay(std::function<void()> draw);
};

/// Draws a triangle list over everything that is there: without depth, fog or sun, from both
/// sides. Only within an Overlay or a camera's `drawn` event, where clip space is the area of that
/// camera.
void DrawNow(const Mesh& mesh, int triangleList, const Material& material, const mat4& toClip);
/// The matrix from pixels, counted from the lower left corner, to clip space.
mat4 PixelsToClip();
/// Sets the scissor rectangle: left, bottom, width and height in pixels.
void ClipTo(vec4 pixels);

}  // namespace engine
