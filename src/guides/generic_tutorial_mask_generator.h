// Makes the tutorial's overlay: a sprite that darkens the screen except for a hole.
#pragma once

#include <memory>

#include "engine/graphics/sprite.h"

namespace GenericTutorialMaskGenerator {

/// The shape of the hole. CUSTOM takes it from a sprite. The last two have no hole: they darken
/// everything or nothing.
enum class Shape { CUSTOM, CIRCLE, RECT, WHOLE_SCREEN_DARK, WHOLE_SCREEN_BRIGHT };
DESCRIBE_ENUM(Shape, CUSTOM, CIRCLE, RECT, WHOLE_SCREEN_DARK, WHOLE_SCREEN_BRIGHT)

/// The mask's resolution is the screen's divided by this; its edges are soft anyway.
constexpr int SCALING = 4;

/// Returns a mask for the whole window. `hole` is in window pixels. Without `custom`, CUSTOM is a
/// circle.
std::shared_ptr<engine::Sprite> CreateMask(engine::Rect hole, Shape shape, engine::Color dark,
                                           const engine::Sprite* custom = nullptr);

}  // namespace GenericTutorialMaskGenerator
