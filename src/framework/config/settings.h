// Named values of four types.
//
//   settings.SetInt("coins", 3);
//   settings.GetInt("coins", 0);       // 3
//   settings.GetString("coins", "");   // "": a key of another type is another entry
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/core/ordered_map.h"
#include "engine/core/describe.h"

namespace Common::Model {

class Settings {
 public:
  template <class T>
  using Table = Utils::OrderedMap<std::string, T>;

  /// The form in which settings are stored: quotes in the texts have a backslash before them.
  struct SerializableSettings {
    Table<std::string> strings;
    Table<int> ints;
    Table<float> floats;
    Table<bool> bools;
    DESCRIBE(SerializableSettings, void, strings, ints, floats, bools)
  };

  void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }
  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetBool(std::string_view key, bool value) { Set(key, value); }

  bool HasString(std::string_view key) const { return GetStrings().contains(key); }
  bool HasInt(std::string_view key) const { return GetInts().contains(key); }
  bool HasFloat(std::string_view key) const { return GetFloats().contains(key); }
  bool HasBool(std::string_view key) const { return GetBools().contains(key); }
  bool HasKey(std::string_view key) const {
    return HasString(key) || HasInt(key) || HasFloat(key) || HasBool(key);
  }

  // The getters without a default throw std::out_of_range if the key has no entry of that type.
  const std::string& GetString(std::string_view key) const { return Get<std::string>(key); }
  int GetInt(std::string_view key) const { return Get<int>(key); }
  float GetFloat(std::string_view key) const { return Get<float>(key); }
  bool GetBool(std::string_view key) const { return Get<bool>(key); }

  std::string GetString(std::string_view key, std::string_view defaultValue) const {
    return std::string(GetOr<std::string>(key, defaultValue));
  }
  int GetInt(std::string_view key, int defaultValue) const { return GetOr<int>(key, defaultValue); }
  float GetFloat(std::string_view key, float defaultValue) const {
    return GetOr<float>(key, defaultValue);
  }
  bool GetBool(std::string_view key, bool defaultValue) const {
    return GetOr<bool>(key, defaultValue);
  }

  /// A number that grows with every change of the settings, so that caches can tell when they are
  /// out of date.
  int Changes() const { return changes_; }

  const Table<std::string>& GetStrings() const { return tables_.strings; }
  const Table<int>& GetInts() const { return tables_.ints; }
  const Table<float>& GetFloats() const { return tables_.floats; }
  const Table<bool>& GetBools() const { return tables_.bools; }

  /// Adds or overwrites the key's entry of type T, which is std::string, int, float or bool.
  template <class T>
  void Set(std::string_view key, T value);
  template <class T>
  const T& Get(std::string_view key) const {
    if (const T* value = Find<T>(key)) return *value;
    Missing(key);
  }

  void DeleteKey(std::string_view key);
  void ClearAll() {
    tables_ = {};
    ++changes_;
  }
  /// Copies all entries of `addition` into these settings, overwriting those that exist already.
  void AppendSettingsFrom(const Settings& addition);
  /// Overwrites the entries that exist here with their values in `addition`; adds no new ones.
  void OverrideWithSettingsFrom(const Settings& addition);

  /// Lists the entries, each on a line "key : value".
  std::string ToString() const;
  /// Lists the entries as lines "key : value", but only the lines that contain no `forbidden` word,
  /// and one of the `allowed` words if any are given. Letter case does not matter.
  std::string ToString(const std::vector<std::string>& forbidden,
                       const std::vector<std::string>& allowed) const;
  static bool IsInArray(std::string_view value, const std::vector<std::string>& array,
                        bool defaultValue);

  SerializableSettings ToSerializableSettings() const;
  static Settings FromSerializableSettings(SerializableSettings record);

 private:
  /// Returns the entry's value, or null if there is no such entry.
  template <class T>
  const T* Find(std::string_view key) const;
  [[noreturn]] static void Missing(std::string_view key);
  template <class T, class Default>
  Default GetOr(std::string_view key, Default defaultValue) const {
    const T* value = Find<T>(key);
    return value ? Default(*value) : defaultValue;
  }

  SerializableSettings tables_;
  int changes_ = 0;
};

}  // namespace Common::Model
