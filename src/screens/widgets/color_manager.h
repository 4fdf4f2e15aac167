/*
 * Keeps the palette as a plain list of category and colour pairs, which the constructor fills with
 * defaults and GetColorForCategory searches.
 */
#pragma once

#include <vector>

#include "engine/core/math.h"
#include "framework/managers/manager.h"

/// The UI's colour palette, by category.
class ColorManager : public Common::Managers::Manager {
 public:
  enum class ColorCategory {
    MAIN_COLOR,
    SECONDARY_COLOR,
    HIGHLIGHT_COLOR,
    FONT_COLOR,
    THIRD_COLOR,
    SECONDARY_FONT_COLOR,
    FONT_COLOR_RED,
    FONT_COLOR_GREEN,
    FONT_COLOR_WHITE,
    DISABLED_COLOR,
    SC_COLOR,
    HEADER_FONT_COLOR
  };
  // The list has no order and isn't checked for duplicates or gaps.
  struct CategoryToColor {
    ColorCategory category = ColorCategory::MAIN_COLOR;
    engine::Color color;
    DESCRIBE(CategoryToColor, void, category, color)
  };
  std::vector<CategoryToColor> colors;
  DESCRIBE(ColorManager, Manager, colors)

  ColorManager();
  /// The palette's colour for a category; black if it has no entry.
  engine::Color GetColorForCategory(ColorCategory category) const;

  void Init() override {}
};
// Repeats the enumerators of ColorCategory. A new category belongs here, in the enum and in the
// constructor's list; without a list entry its colour is black.
DESCRIBE_ENUM_IN(ColorManager, ColorCategory, MAIN_COLOR, SECONDARY_COLOR, HIGHLIGHT_COLOR,
                 FONT_COLOR, THIRD_COLOR, SECONDARY_FONT_COLOR, FONT_COLOR_RED, FONT_COLOR_GREEN,
                 FONT_COLOR_WHITE, DISABLED_COLOR, SC_COLOR, HEADER_FONT_COLOR)
