/*
 * Fills the palette with one default colour for each category and answers lookups with a linear
 * search of that list.
 */
#include "screens/widgets/color_manager.h"

REGISTER_COMPONENT(ColorManager)

using Category = ColorManager::ColorCategory;

ColorManager::ColorManager()
    : colors{{Category::MAIN_COLOR, {0.458f, 0.812f, 0.855f, 1}},
             {Category::SECONDARY_COLOR, {0.761f, 0.635f, 0.537f, 1}},
             {Category::HIGHLIGHT_COLOR, {0.82f, 0.855f, 0.506f, 1}},
             {Category::FONT_COLOR, {0.134f, 0.134f, 0.134f, 1}},
             {Category::THIRD_COLOR, {0.71f, 0.71f, 0.71f, 1}},
             {Category::SECONDARY_FONT_COLOR, {0, 0, 0, 1}},
             {Category::FONT_COLOR_RED, {0.9f, 0.134f, 0.134f, 1}},
             {Category::FONT_COLOR_GREEN, {0.134f, 0.9f, 0.134f, 1}},
             {Category::FONT_COLOR_WHITE, {1, 1, 1, 1}},
             {Category::DISABLED_COLOR, {0.921f, 0.921f, 0.894f, 1}},
             {Category::SC_COLOR, {1, 0.8f, 0.13f, 1}},
             {Category::HEADER_FONT_COLOR, {1, 0.5f, 0.13f, 1}}} {}

engine::Color ColorManager::GetColorForCategory(ColorCategory category) const {
  // The first match wins, so a second entry for the same category has no effect.
  for (const auto& entry : colors)
    if (entry.category == category) return entry.color;
  // Opaque black, so that a category without an entry still gives a usable colour.
  return {0, 0, 0, 1};
}
