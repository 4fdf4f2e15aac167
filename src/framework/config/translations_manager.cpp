/*
 * Holds the loaded texts in one optional that the static functions share. Until Init has filled
 * it, and on systems whose language isn't "zh", GetText returns the caller's fallback.
 */
#include "framework/config/translations_manager.h"

#include "engine/core/loop.h"
#include "engine/device.h"
#include "engine/store/store.h"
#include "framework/config/model_downloaders.h"
#include "framework/config/model_reading.h"

namespace Common::Managers {

REGISTER_COMPONENT(TranslationsManager)

namespace {
std::optional<Model::Settings> settings;
// Drops the texts in the Reset phase, as a static would otherwise keep them.
const engine::LoopStep reset(engine::Phase::Reset, [] { settings.reset(); });
}  // namespace

int TranslationsManager::currentLanguage() {
  constexpr int SimplifiedChinese = 40;
  return engine::Store::GetInt("game.language", SimplifiedChinese);
}

std::string TranslationsManager::GetText(std::string_view key, std::string_view fallback) {
  return settings ? settings->GetString(key, fallback) : std::string(fallback);
}

void TranslationsManager::Init() {
  settings.reset();
  if (engine::Device::Language() != "zh") return;  // the code itself contains the English texts
  settings = Model::JSONToSettings::ParseTwoStepsTranslations(
      Connection::LoadModelText("cn"), Model::ModelDescription("translations"));
}

}  // namespace Common::Managers

std::vector<std::string> Common::Utils::TranslationsHelper::GetAllTranslationsWithKey(
    const std::function<std::string(int)>& key) {
  std::vector<std::string> texts;
  while (true) {
    // The number of texts found so far is also the next index. Without loaded texts the first
    // lookup is empty, and so is the list.
    auto text = Managers::TranslationsManager::GetText(key(static_cast<int>(texts.size())), "");
    if (text.empty()) return texts;
    texts.push_back(std::move(text));
  }
}
