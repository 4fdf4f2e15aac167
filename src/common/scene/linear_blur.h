#pragma once

#include <memory>

#include "engine/graphics/sprite.h"

/// Blurred pictures, such as the game behind a popup.
namespace States::LinearBlur {

std::shared_ptr<engine::Texture> ScaleTexture(const engine::Texture& source, int width, int height);
/// Applies a box blur of `radius` pixels, horizontally and then vertically. More iterations are
/// softer. The result is opaque.
std::shared_ptr<engine::Texture> Blur(std::shared_ptr<engine::Texture> image, int radius,
                                      int iterations);
/// A blurred picture of the player's present view. Null if there is no camera.
std::shared_ptr<engine::Sprite> View();

}  // namespace States::LinearBlur
