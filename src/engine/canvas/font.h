// The game's letters: round Latin ones, and Chinese ones of the same weight.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// Names the picture of one letter at one size, or of a shape. See `Atlas`.
struct GlyphKey {
  static constexpr std::uint8_t Shape = 255;  // in place of a face

  std::uint32_t index = 0;   // within the face
  std::uint16_t pixels = 0;  // size of the letter
  std::uint16_t grown = 0;   // drawn with a round pen of this radius, in quarters of a pixel
  std::uint16_t soft = 0;    // blurred over so many quarters of a pixel
  std::uint8_t face = 0;
  std::uint8_t shift = 0;  // to the right, in quarters of a pixel
  bool operator==(const GlyphKey&) const = default;
};

/// How much of each pixel is covered, rows from the bottom. The lower left pixel is `left` and
/// `bottom` pixels away from the pen.
struct Coverage {
  int left = 0, bottom = 0, width = 0, height = 0;
  std::vector<std::uint8_t> alpha;
};

namespace Fonts {
/// Parts of the letter size: from one baseline to the next, and from the top to the first one.
inline constexpr float LineHeight = 1.25f, Ascent = 0.99f;

/// One letter in its row. Lengths are parts of the letter size.
struct Shaped {
  std::uint32_t index;
  std::uint32_t character;  // the first one it stands for
  float advance;
  vec2 offset;
  std::uint8_t face;
};
/// Adds the letters of a text, from left to right. A character is shown by the first face that has
/// it. `first` is the number of the text's first character.
void Shape(std::u32string_view text, std::uint32_t first, bool bold, std::vector<Shaped>& out);

Coverage Draw(const GlyphKey& key);
}  // namespace Fonts

}  // namespace engine
