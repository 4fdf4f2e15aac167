#pragma once

#include <string>
#include <string_view>

#include "common/core/ordered_map.h"

namespace Verbolt {

/// Named texts in the order they came in. Upper and lower case of a name are the same.
///
///   <root> <item name="favourite food" value="soup"/> ... </root>
class SettingsDictionary {
 public:
  using Items = Common::Utils::OrderedMap<std::string, std::string>;

  /// Appends the setting, and removes an earlier one of that name. An empty name is ignored.
  void addSetting(std::string_view name, std::string value);
  /// Changes the value only if the setting exists.
  void updateSetting(std::string_view name, std::string value);
  void removeSetting(std::string_view name);
  /// Returns the setting's value; an empty text if there is no such setting.
  std::string grabSetting(std::string_view name) const;
  bool containsSettingCalled(std::string_view name) const;
  void clearSettings() { items_.clear(); }
  const Items& Settings() const { return items_; }

  /// Replaces all settings by the <item> elements of the XML text. If it is no XML, this throws
  /// std::runtime_error and keeps the old settings.
  void loadSettings(const std::string& xml);
  std::string DictionaryAsXML() const;

 private:
  Items items_;
};

}  // namespace Verbolt
