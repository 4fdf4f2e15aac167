// How large things look.
#pragma once

#include "engine/graphics/camera.h"

namespace Common::Utils::RenderersBounds {

/// The box around all that is seen of an object and its children, particles and trails aside. Along
/// the world's axes, relative to the object's position; of the size 0 if there is nothing to see.
engine::Bounds MaximumBounds(const engine::Object& object);
/// The middle of that box, from the object's position.
engine::vec3 MiddlePoint(const engine::Object& object);
/// The pixels that box covers for a camera, with its sides so many times as long.
engine::Rect Calculate3DElementRectOnUI(const engine::Object& element, const engine::Camera& camera,
                                        float rectMultiplier = 1);

}  // namespace Common::Utils::RenderersBounds
