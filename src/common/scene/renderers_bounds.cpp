/*
 * Measures an object tree as one box along the world axes and projects that box to the screen.
 * MaximumBounds collects the box, and the other two functions build on it. Its centre is an offset
 * from the object's position, still along the world axes, so adding the position leads back to the
 * world.
 */
#include "common/scene/renderers_bounds.h"

#include <optional>

#include "engine/graphics/line.h"
#include "engine/graphics/particles.h"

namespace Common::Utils {

using engine::Bounds;
using engine::Rect;
using engine::vec2;
using engine::vec3;

Bounds RenderersBounds::MaximumBounds(const engine::Object& object) {
  std::optional<Bounds> all;
  for (const auto* renderer : object.GetAllInChildren<engine::Renderer>()) {
    if (engine::As<engine::ParticleSystem>(renderer) || engine::As<engine::TrailRenderer>(renderer))
      continue;
    Bounds bounds = renderer->WorldBounds();
    // A renderer without size would stretch the box to its position, so it is left out.
    if (bounds.size != vec3(0)) all = all ? all->Union(bounds) : bounds;
  }
  if (!all) return {};
  all->center -= object.Position();
  return *all;
}

vec3 RenderersBounds::MiddlePoint(const engine::Object& object) {
  return MaximumBounds(object).center;
}

Rect RenderersBounds::Calculate3DElementRectOnUI(const engine::Object& element,
                                                 const engine::Camera& camera,
                                                 float rectMultiplier) {
  Bounds box = MaximumBounds(element);
  box.center += element.Position();
  // Starts inside out, so that the first corner replaces both limits.
  Rect tight{vec2(std::numeric_limits<float>::max()), vec2(std::numeric_limits<float>::lowest())};
  for (int corner = 0; corner < 8; ++corner) {
    // Each bit of `corner` picks a side of one axis: 5 is binary 101 and gives (0.5, -0.5, 0.5).
    vec3 side(corner & 4 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 1 ? 0.5f : -0.5f);
    vec2 pixel(camera.ToScreen(box.center + side * box.size));
    tight = {glm::min(tight.min, pixel), glm::max(tight.max, pixel)};
  }
  // Scales about the centre: a multiplier of 1.2 widens 100 pixels to 120.
  vec2 half = tight.Size() * 0.5f * rectMultiplier;
  return {tight.Center() - half, tight.Center() + half};
}

}  // namespace Common::Utils
