#pragma once

#include "engine/core/values.h"
#include "framework/config/translations_manager.h"

/// A tab of the world shop.
struct WorldFilter {
  std::string id;
  std::string translationKey;
  std::string tag;  // the tab shows the worlds that have this tag
  int enabled = 0;
  DESCRIBE(WorldFilter, void, id, translationKey, tag, enabled)

  bool isEnabled() const { return enabled != 0; }
  std::string text() const {
    return Common::Managers::TranslationsManager::GetText(translationKey, id);
  }
};

/// A label on the cards of the world shop, such as "new".
struct WorldTag {
  std::string value;
  std::string translationKey;
  int visible = 0;
  std::string color;  // RGB as six hexadecimal digits, such as "FFA600"
  DESCRIBE(WorldTag, void, value, translationKey, visible, color)

  bool isVisible() const { return visible != 0; }
  /// Returns `color` parsed, or grey if it is malformed.
  engine::Color colorValue() const {
    engine::Color read;
    bool readable = engine::ReadColor(color.starts_with('#') ? color : "#" + color, read);
    return readable ? read : engine::Color{0.5f, 0.5f, 0.5f, 1};
  }
  std::string text() const {
    return Common::Managers::TranslationsManager::GetText(translationKey, value);
  }
};
