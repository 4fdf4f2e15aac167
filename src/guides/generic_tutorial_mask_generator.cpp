/*
 * Draws the picture that darkens the screen around a tutorial's hole. CreateMask fills a texture
 * smaller than the window by the factor SCALING, converts the hole to texels, and lets one of the
 * Cut functions rewrite the texels inside it.
 */
#include "guides/generic_tutorial_mask_generator.h"

#include <cmath>

#include "common/core/easing.h"
#include "engine/graphics/window.h"

namespace GenericTutorialMaskGenerator {

using engine::Color, engine::Pixel, engine::Rect, engine::vec2;

namespace {

Pixel ToPixel(Color color) {
  auto byte = [](float value) {
    // Clamping comes first, so that values out of range saturate. Adding 0.5 rounds to the
    // nearest: 0.5 gives 128.
    return static_cast<std::uint8_t>(engine::Clamp01(value) * 255 + 0.5f);
  };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

/// Sets each texel inside `hole` to the colour that `colorAt` returns for its position.
template <class ColorAt>
void Cut(engine::Texture& mask, Rect hole, const ColorAt& colorAt) {
  auto& pixels = mask.Change();
  // Covers texels from the first at or after the low edge to the last before the high one: 2.3 to
  // 5 gives 3 and 4. Holes that reach past the texture are cut off at its borders.
  const int left = std::max(int(std::ceil(hole.min.x)), 0),
            bottom = std::max(int(std::ceil(hole.min.y)), 0);
  for (int y = bottom; y < mask.Height() && float(y) < hole.max.y; ++y)
    for (int x = left; x < mask.Width() && float(x) < hole.max.x; ++x)
      pixels[y * mask.Width() + x] = ToPixel(colorAt(vec2(x, y)));
}

Color Fade(Color dark, float progress) {
  using Common::Utils::EaseType;
  // The alpha falls slowly at first: halfway, only a sixteenth of it is gone. Progress may exceed
  // 1 deep inside a hole; an alpha below 0 would be clamped by ToPixel.
  dark.a = Common::Utils::Easing::Ease(EaseType::InQuart, dark.a, 0, progress);
  return dark;
}

void CutRect(engine::Texture& mask, Rect hole, Color dark) {
  const float edge = 0.1f * std::min(hole.Size().x, hole.Size().y);
  Cut(mask, hole, [&](vec2 at) {
    const vec2 inside = glm::min(at - hole.min, hole.max - at);
    return Fade(dark, std::min(inside.x, inside.y) / edge);
  });
}

void CutCircle(engine::Texture& mask, Rect hole, Color dark) {
  const vec2 center = hole.Center();
  const float radius = std::max(hole.Size().x, hole.Size().y) / 2;
  // In a small hole the soft edge is narrower, or the whole hole would stay dark.
  const float edge = std::min(40.0f, radius / 4);
  Cut(mask, {center - radius, center + radius}, [&](vec2 at) {
    const vec2 offset = at - center;
    return Fade(dark, (radius * radius - glm::dot(offset, offset)) / (edge * radius));
  });
}

void CutPicture(engine::Texture& mask, Rect hole, const engine::Sprite& picture) {
  const float aspect = picture.Size().y / picture.Size().x;  // height / width
  vec2 size = hole.Size();
  // One side grows to match the picture's proportions and neither shrinks: a hole of 100 by 100
  // with aspect 2 becomes 100 by 200, then 130 by 260 with the margin.
  if (size.y < aspect * size.x)
    size.y = aspect * size.x;
  else
    size.x = size.y / aspect;
  const vec2 half = size * 1.3f * 0.5f, low = hole.Center() - half;
  const vec2 from = picture.UvLow(), to = picture.UvHigh();
  Cut(mask, {low, hole.Center() + half}, [&](vec2 at) {
    const vec2 uv = from + (to - from) * (at - low) / (half * 2.0f);
    return picture.texture->Sample(uv.x, uv.y);
  });
}

}  // namespace

std::shared_ptr<engine::Sprite> CreateMask(Rect hole, Shape shape, Color dark,
                                           const engine::Sprite* custom) {
  using engine::Window::Height, engine::Window::Width;
  auto scaled = [](int pixels) {
    return std::max(int(std::nearbyint(pixels / float(SCALING))), 1);
  };
  const Pixel around = ToPixel(shape == Shape::WHOLE_SCREEN_BRIGHT ? Color(0, 0, 0, 0) : dark);
  auto mask = std::make_shared<engine::Texture>(scaled(Width()), scaled(Height()), around);
  mask->filter = engine::Texture::Filter::Smooth;
  mask->edge = engine::Texture::Edge::Clamp;
  mask->mipmaps = false;
  hole = {hole.min / float(SCALING), hole.max / float(SCALING)};
  // A CUSTOM step without a picture falls through to the circle. WHOLE_SCREEN_BRIGHT matches no
  // branch, as its texture is already transparent.
  if (shape == Shape::CUSTOM && custom)
    CutPicture(*mask, hole, *custom);
  else if (shape == Shape::RECT)
    CutRect(*mask, hole, dark);
  else if (shape == Shape::CIRCLE || shape == Shape::CUSTOM)
    CutCircle(*mask, hole, dark);
  return std::make_shared<engine::Sprite>(mask);
}

}  // namespace GenericTutorialMaskGenerator
