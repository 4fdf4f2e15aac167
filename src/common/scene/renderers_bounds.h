// Bounding boxes of what objects render.
#pragma once

#include "engine/graphics/camera.h"

namespace Common::Utils::RenderersBounds {

/// The box around the renderers of an object and its children, without particles and trails. It is
/// aligned to the world's axes and relative to the object's position. Its size is 0 if there is no
/// renderer.
engine::Bounds MaximumBounds(const engine::Object& object);
/// The centre of MaximumBounds, relative to the object's position.
engine::vec3 MiddlePoint(const engine::Object& object);
/// The rectangle of pixels that MaximumBounds covers for a camera, scaled by `rectMultiplier`.
engine::Rect Calculate3DElementRectOnUI(const engine::Object& element, const engine::Camera& camera,
                                        float rectMultiplier = 1);

}  // namespace Common::Utils::RenderersBounds
