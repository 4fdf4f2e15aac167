// Records that a store keeps as JSON texts.
#pragma once

#include "common/core/json.h"
#include "engine/core/log.h"
#include "engine/store/store.h"

namespace Common::Utils {

/// Reads the text that some table keeps under `key`; none if there is no record. One that is
/// damaged is none too: that is logged, and `keep(key, text)` puts it under a second key, so that
/// the next save does not end it.
template <class T, class Keep>
std::optional<T> ReadStored(std::string_view key, const std::string& text, Keep&& keep) {
  std::string why = "it is no JSON text";
  try {
    auto record = JSONHelper::Deserialize<T>(text);
    if (record || text.empty() || text == "null") return record;
  } catch (const std::exception& error) {
    why = error.what();
  }
  auto second = std::string(key) + ".damaged";
  engine::Log::Error("The record \"", key, "\" can't be read: ", why, ". Its text is kept as \"",
                     second, "\"");
  keep(second, text);
  return std::nullopt;
}

/// The same for the game's store.
template <class T>
std::optional<T> ReadStored(std::string_view key) {
  return ReadStored<T>(key, engine::Store::GetText(key), [](const auto& second, const auto& text) {
    engine::Store::Set(second, text);
  });
}

}  // namespace Common::Utils
