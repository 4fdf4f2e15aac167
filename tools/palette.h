// The limited colour palette of blocks, creatures and people, tools/tiles/palette.xml. A pixel is
// given as a colour of the palette and a brightness, which selects one of the colour's few shades.
#pragma once

#include <string>
#include <vector>

#include "engine/core/resources.h"
#include "engine/graphics/texture.h"

struct PaletteColor {
  std::string name;
  std::vector<engine::Color> shades;  // from dark to light
  DESCRIBE(PaletteColor, void, name, shades)
};
struct Palette : engine::DataRecord {
  std::vector<PaletteColor> color;
  DESCRIBE(Palette, void, color)
};
inline Palette palette;

/// A colour of the palette, written as its name.
struct Paint {
  const PaletteColor* color = nullptr;  // null: the pixel keeps its colour
};

template <>
struct engine::Value<Paint> {
  static bool Read(std::string_view text, Paint& out, ReadContext&) {
    for (const auto& color : palette.color)
      if (color.name == text) out.color = &color;
    return out.color;
  }
};

/// Returns one of the colour's shades, or the average of two neighbours. `shade` is 0..1, from dark
/// to light.
inline engine::Pixel ShadeOf(const PaletteColor* color, float shade, float alpha = 1) {
  if (!color || color->shades.empty()) return {0, 0, 0, 0};
  const auto& shades = color->shades;
  int half = engine::RoundToInt(engine::Clamp01(shade) * (shades.size() - 1) * 2);
  engine::vec4 c = (engine::vec4(shades[half / 2]) + engine::vec4(shades[(half + 1) / 2])) * 0.5f;
  auto byte = [](float x) { return static_cast<std::uint8_t>(engine::Clamp01(x) * 255 + 0.5f); };
  return {byte(c.r), byte(c.g), byte(c.b), byte(alpha)};
}
