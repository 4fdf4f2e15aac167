// Makes the tutorial's overlay: a sprite that darkens the screen except for a hole.
#pragma once

#include <memory>

#include "engine/graphics/sprite.h"

namespace GenericTutorialMaskGenerator {

/// The shape of the hole in the tutorial's dark overlay. CUSTOM takes it from a sprite.
/// WHOLE_SCREEN_DARK and WHOLE_SCREEN_BRIGHT have no hole: they darken everything or nothing.
enum class Shape { CUSTOM, CIRCLE, RECT, WHOLE_SCREEN_DARK, WHOLE_SCREEN_BRIGHT };
DESCRIBE_ENUM(Shape, CUSTOM, CIRCLE, RECT, WHOLE_SCREEN_DARK, WHOLE_SCREEN_BRIGHT)

/// The tutorial mask's resolution is the screen's divided by this; the mask's edges are soft
/// anyway.
constexpr int SCALING = 4;

/// Returns a sprite for the whole window, in the colour `dark` except for a hole of this shape.
/// `hole` is in window pixels. `custom` is the picture for Shape::CUSTOM, which is a circle without
/// it.
std::shared_ptr<engine::Sprite> CreateMask(engine::Rect hole, Shape shape, engine::Color dark,
                                           const engine::Sprite* custom = nullptr);

}  // namespace GenericTutorialMaskGenerator
