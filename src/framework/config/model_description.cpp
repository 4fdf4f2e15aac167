/*
 * Keeps two records of every key: its type in an ordered map, and its default in a Settings
 * object. The typed overloads all go through one private template, so both records are written
 * together, and merging another description copies both as well.
 */
#include "framework/config/model_description.h"

namespace Common::Model {

// The template can stay out of the header because it is private and only the overloads below
// instantiate it.
template <class T>
void ModelDescription::Declare(std::string_view key, ValueType type, T defaultValue) {
  keysToTypes_.insert_or_assign(key, type);
  defaultSettings_.Set(key, std::move(defaultValue));
}

void ModelDescription::AddDescription(std::string_view key, std::string defaultValue) {
  Declare(key, ValueType::TEXT, std::move(defaultValue));
}
void ModelDescription::AddDescription(std::string_view key, int defaultValue) {
  Declare(key, ValueType::INT, defaultValue);
}
void ModelDescription::AddDescription(std::string_view key, float defaultValue) {
  Declare(key, ValueType::FLOAT, defaultValue);
}
void ModelDescription::AddDescription(std::string_view key, bool defaultValue) {
  Declare(key, ValueType::BOOL, defaultValue);
}
// Where both descriptions have a key, the type from `other` replaces the one held here.
void ModelDescription::AddDescriptions(const ModelDescription& other) {
  for (const auto& [key, type] : other.keysToTypes_) keysToTypes_.insert_or_assign(key, type);
  defaultSettings_.AppendSettingsFrom(other.defaultSettings_);
}

std::optional<ModelDescription::ValueType> ModelDescription::GetTypeFor(
    std::string_view key) const {
  auto entry = keysToTypes_.find(key);
  return entry == keysToTypes_.end() ? std::nullopt : std::optional(entry->second);
}

}  // namespace Common::Model
