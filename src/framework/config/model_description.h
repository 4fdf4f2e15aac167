// The schema of a set of settings.
#pragma once

#include <optional>

#include "framework/config/settings.h"

namespace Common::Model {

/// The schema of a set of settings: its identifier, and its keys with their types and defaults.
class ModelDescription {
 public:
  enum class ValueType { TEXT, INT, FLOAT, BOOL };

  explicit ModelDescription(int version) : identifier_(std::to_string(version)) {}
  explicit ModelDescription(std::string uniqueIdentifier)
      : identifier_(std::move(uniqueIdentifier)) {}

  const std::string& GetIdentifier() const { return identifier_; }
  const Utils::OrderedMap<std::string, ValueType>& GetKeysAndTypes() const { return keysToTypes_; }
  const Settings& GetDefaultSettings() const { return defaultSettings_; }

  /// Declares a key with its default value. The last declaration of a key gives its type.
  void AddDescription(std::string_view key, std::string defaultValue);
  void AddDescription(std::string_view key, const char* defaultValue) {
    AddDescription(key, std::string(defaultValue));
  }
  void AddDescription(std::string_view key, int defaultValue);
  void AddDescription(std::string_view key, float defaultValue);
  void AddDescription(std::string_view key, bool defaultValue);
  /// Declares all keys of another description.
  void AddDescriptions(const ModelDescription& other);

  /// The type of a key, or nothing if it is not declared.
  std::optional<ValueType> GetTypeFor(std::string_view key) const;

 private:
  template <class T>
  void Declare(std::string_view key, ValueType type, T defaultValue);

  std::string identifier_;
  Utils::OrderedMap<std::string, ValueType> keysToTypes_;
  Settings defaultSettings_;
};

}  // namespace Common::Model
