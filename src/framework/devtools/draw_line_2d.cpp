/*
 * Hooks into the camera's `drawn` event and, on each call, builds one mesh from all lines and
 * draws it in pixel coordinates. `lines` is read afresh every time, so changes show at the next
 * drawing.
 */
#include "framework/devtools/draw_line_2d.h"

#include "engine/graphics/overlay.h"

REGISTER_COMPONENT(DrawLine2D)

using engine::vec2;
using engine::vec3;

void DrawLine2D::OnCreated() {
  // The object must have a Camera, as the pointer is used unchecked.
  auto* camera = Owner().Get<engine::Camera>();
  camera->drawn.Add(*this, [this, camera] { Draw(*camera); });
}

void DrawLine2D::Draw(const engine::Camera& camera) const {
  if (lines.empty()) return;
  // Half the thickness of a drawn line, in pixels.
  constexpr float HalfWidth = 1;
  vec2 pixels(camera.PixelArea().z, camera.PixelArea().w);
  engine::Mesh mesh;
  for (const auto& [start, end, color] : lines) {
    vec3 from(start * pixels, 0), to(end * pixels, 0);
    // The line's direction turned by 90 degrees: from (0, 0) to (100, 0) gives (0, -1), so the
    // quad reaches from y = -1 to y = 1.
    vec3 side = engine::Normalized(vec3(to.y - from.y, from.x - to.x, 0)) * HalfWidth;
    mesh.AddQuad(from - side, from + side, to + side, to - side, {0, 0}, {1, 1}, color);
  }
  mesh.Changed();
  engine::Material plain;
  plain.shader = "canvas";
  plain.twoSided = true;
  plain.depth = false;
  engine::DrawNow(mesh, 0, plain, engine::PixelsToClip());
}
