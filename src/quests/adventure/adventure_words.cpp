/*
 * Looks up dialogue texts in two stages: the game's translations first, then an English table that
 * is loaded at the first need and kept until the engine's reset phase.
 */
#include "quests/adventure/adventure_words.h"

#include "engine/core/loop.h"
#include "framework/config/model_downloaders.h"
#include "framework/config/model_reading.h"
#include "framework/config/translations_manager.h"

namespace {
using Common::Model::Settings;

std::optional<Settings> english;
const engine::LoopStep reset(engine::Phase::Reset, [] { english.reset(); });

// The reference is valid only until the next reset. If the texts can't be parsed, an empty table
// is kept, so Get returns its fallback and parsing isn't tried again before a reset.
const Settings& English() {
  if (!english)
    english = Common::Model::JSONToSettings::ParseTwoStepsTranslations(
                  Common::Connection::LoadModelText("adventure/words"),
                  Common::Model::ModelDescription("adventure"))
                  .value_or(Settings());
  return *english;
}
}  // namespace

std::string AdventureWords::Get(std::string_view key, std::string_view fallback) {
  // Asks with an empty default so that a missing translation can be told from a found one.
  std::string translated = Common::Managers::TranslationsManager::GetText(key, "");
  return translated.empty() ? English().GetString(key, fallback) : translated;
}
