// Pictures that darken the screen but for a hole.
#pragma once

#include <memory>

#include "engine/graphics/sprite.h"

namespace GenericTutorialMaskGenerator {

/// Of the hole. Custom: as a picture has it. The last two have none, and darken all or nothing.
enum class Shape { CUSTOM, CIRCLE, RECT, WHOLE_SCREEN_DARK, WHOLE_SCREEN_BRIGHT };
DESCRIBE_ENUM(Shape, CUSTOM, CIRCLE, RECT, WHOLE_SCREEN_DARK, WHOLE_SCREEN_BRIGHT)

/// A pixel of the mask covers so many of the screen to each side: it is soft anyway.
constexpr int SCALING = 4;

/// For the whole window. `hole` is in its pixels. Without a picture, CUSTOM is a circle.
std::shared_ptr<engine::Sprite> CreateMask(engine::Rect hole, Shape shape, engine::Color dark,
                                           const engine::Sprite* custom = nullptr);

}  // namespace GenericTutorialMaskGenerator
