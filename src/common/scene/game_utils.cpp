/*
 * Counts by reading the store and writing back, and translates one fixed word.
 */
#include "common/scene/game_utils.h"

#include "engine/store/store.h"

void GameUtils::IncreaseStoredCounter(std::string_view key) {
  engine::Store::Set(key, engine::Store::GetInt(key) + 1);
}

std::string GameUtils::Tr(const std::string& text) { return text == "Witch" ? "女巫" : text; }
