// The game's fonts: a round Latin one, and a Chinese one of the same weight.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// Identifies the picture of one glyph at one size, or of a shape, in the `Atlas`.
struct GlyphKey {
  /// The value of `face` for a drawn shape, such as a disc, instead of a font's glyph.
  static constexpr std::uint8_t Shape = 255;

  std::uint32_t index = 0;   // the glyph's number within its font face
  std::uint16_t pixels = 0;  // the font size, in pixels
  std::uint16_t radius = 0;  // the radius of a letter's outline or a disc, in quarters of a pixel
  std::uint16_t blur = 0;    // the blur's radius, in quarters of a pixel
  std::uint8_t face = 0;
  std::uint8_t shift = 0;  // subpixel offset to the right, in quarters of a pixel
  bool operator==(const GlyphKey&) const = default;
};

/// A rasterised glyph: the alpha of each pixel, in rows from the bottom. The lower left pixel is
/// `left` and `bottom` pixels away from the pen.
struct Coverage {
  int left = 0, bottom = 0, width = 0, height = 0;
  std::vector<std::uint8_t> alpha;
};

namespace Fonts {
/// The distance between baselines, and from the top to the first one, relative to the font size.
inline constexpr float LineHeight = 1.25f, Ascent = 0.99f;

/// One shaped glyph. Lengths are relative to the font size.
struct Shaped {
  std::uint32_t index;
  std::uint32_t character;  // the index in the text of the glyph's first character
  float advance;
  vec2 offset;
  std::uint8_t face;
};
/// Shapes a text from left to right and appends its glyphs to `out`. A character usually comes from
/// the first font that has it. `first` is added to each glyph's `character` index.
void Shape(std::u32string_view text, std::uint32_t first, bool bold, std::vector<Shaped>& out);

Coverage Draw(const GlyphKey& key);
}  // namespace Fonts

}  // namespace engine
