// What is to be known of a set of settings before its texts are read.
#pragma once

#include <optional>

#include "framework/config/settings.h"

namespace Common::Model {

/// The name, the declared keys with their types, and the default of each.
class ModelDescription {
 public:
  enum class ValueType { TEXT, INT, FLOAT, BOOL };

  explicit ModelDescription(int version) : identifier_(std::to_string(version)) {}
  explicit ModelDescription(std::string uniqueIdentifier)
      : identifier_(std::move(uniqueIdentifier)) {}

  const std::string& GetIdentifier() const { return identifier_; }
  const Utils::OrderedMap<std::string, ValueType>& GetKeysAndTypes() const { return keysToTypes_; }
  const Settings& GetDefaultSettings() const { return defaultSettings_; }

  /// Declares a key. The last declaration of a key gives its type.
  void AddDescription(std::string_view key, std::string defaultValue) {
    Declare(key, ValueType::TEXT, std::move(defaultValue));
  }
  void AddDescription(std::string_view key, const char* defaultValue) {
    AddDescription(key, std::string(defaultValue));
  }
  void AddDescription(std::string_view key, int defaultValue) {
    Declare(key, ValueType::INT, defaultValue);
  }
  void AddDescription(std::string_view key, float defaultValue) {
    Declare(key, ValueType::FLOAT, defaultValue);
  }
  void AddDescription(std::string_view key, bool defaultValue) {
    Declare(key, ValueType::BOOL, defaultValue);
  }
  /// Declares all keys of another description.
  void AddDescriptions(const ModelDescription& other) {
    for (const auto& [key, type] : other.keysToTypes_) keysToTypes_.insert_or_assign(key, type);
    defaultSettings_.AppendSettingsFrom(other.defaultSettings_);
  }

  /// None for a key that is not declared.
  std::optional<ValueType> GetTypeFor(std::string_view key) const {
    auto entry = keysToTypes_.find(key);
    return entry == keysToTypes_.end() ? std::nullopt : std::optional(entry->second);
  }

 private:
  template <class T>
  void Declare(std::string_view key, ValueType type, T defaultValue) {
    keysToTypes_.insert_or_assign(key, type);
    defaultSettings_.Set(key, std::move(defaultValue));
  }

  std::string identifier_;
  Utils::OrderedMap<std::string, ValueType> keysToTypes_;
  Settings defaultSettings_;
};

}  // namespace Common::Model
