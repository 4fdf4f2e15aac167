#pragma once

#include <functional>

#include "framework/config/settings.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

/// Localisation: knows the game's texts in the player's language. The code has the English text
/// beside each key. The Chinese texts are in content/cn/, in one file for each part of the game.
/// They are loaded only on a Chinese desktop.
///
///   TranslationsManager::GetText("quest.completed", "Quest completed!")
class TranslationsManager : public Manager {
 public:
  DESCRIBE(TranslationsManager, Manager)

  /// The stored number of the player's language. It has no effect, as Chinese is the only
  /// translation.
  static int currentLanguage();

  static std::string GetText(std::string_view key, std::string_view fallback);

  void Init() override;
};

}  // namespace Common::Managers

namespace Common::Utils::TranslationsHelper {

/// Returns the texts of the keys `key(0)`, `key(1)` and so on, up to the first missing one.
std::vector<std::string> GetAllTranslationsWithKey(const std::function<std::string(int)>& key);

}  // namespace Common::Utils::TranslationsHelper

namespace TranslationHelper = Common::Utils::TranslationsHelper;
