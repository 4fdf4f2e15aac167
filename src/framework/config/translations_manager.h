#pragma once

#include <functional>

#include "framework/config/settings.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

/// Localisation: knows the game's texts in the player's language. English stands beside each key in
/// the code; the Chinese of content/cn/, a file for each part of the game, is read on a Chinese
/// desktop:
///
///   TranslationsManager::GetText("quest.completed", "Quest completed!")
class TranslationsManager : public Manager {
 public:
  DESCRIBE(TranslationsManager, Manager)

  /// The number of the language that is stored for the player. Chinese is the one there is so far,
  /// whatever it says.
  static int currentLanguage();

  static std::string GetText(std::string_view key, std::string_view fallback);

  void Init() override;
};

}  // namespace Common::Managers

namespace Common::Utils::TranslationsHelper {

/// The texts of the keys for 0, 1, 2 ..., up to the first that has none.
std::vector<std::string> GetAllTranslationsWithKey(const std::function<std::string(int)>& key);

}  // namespace Common::Utils::TranslationsHelper

namespace TranslationHelper = Common::Utils::TranslationsHelper;
