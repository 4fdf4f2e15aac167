#pragma once

#include <memory>

#include "engine/graphics/sprite.h"

/// Soft pictures, such as the game behind a window.
namespace States::LinearBlur {

std::shared_ptr<engine::Texture> ScaleTexture(const engine::Texture& source, int width, int height);
/// Gives each pixel the average colour of those up to `radius` beside it, then of those above and
/// below; more iterations are softer. The result is opaque.
std::shared_ptr<engine::Texture> Blur(std::shared_ptr<engine::Texture> image, int radius,
                                      int iterations);
/// The world as the player sees it now; none without a camera.
std::shared_ptr<engine::Sprite> View();

}  // namespace States::LinearBlur
