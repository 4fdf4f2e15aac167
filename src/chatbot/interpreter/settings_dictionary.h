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

  /// Goes to the end, also if it was there before. Without a name it is nothing.
  void addSetting(std::string_view name, std::string value);
  /// Only one that is there.
  void updateSetting(std::string_view name, std::string value);
  void removeSetting(std::string_view name);
  /// Empty if there is none.
  std::string grabSetting(std::string_view name) const;
  bool containsSettingCalled(std::string_view name) const;
  void clearSettings() { items_.clear(); }
  const Items& Settings() const { return items_; }

  /// In place of what it holds. Throws std::runtime_error, and holds what it held, if the text is
  /// no XML.
  void loadSettings(const std::string& xml);
  std::string DictionaryAsXML() const;

 private:
  Items items_;
};

}  // namespace Verbolt
