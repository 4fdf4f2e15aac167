/*
 * Stores each value in the table for its type, so one key may have up to four entries, one per
 * type. Single values are reached through TableOf, and operations on whole settings go through
 * ForEachTable; those that modify also raise changes_. Serialising copies the tables and puts a
 * backslash before the quotes in the texts, and FromSerializableSettings takes these away again.
 */
#include "framework/config/settings.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/utf.h"
#include "engine/core/values.h"

namespace Common::Model {

namespace {
/// The settings have one table for each type of value. Calls `visit` with the member pointer of
/// each table.
template <class Visit>
void ForEachTable(Visit&& visit) {
  engine::ForEachField<Settings::SerializableSettings>(
      [&](std::string_view, auto table) { visit(table); });
}

template <class T>
auto& TableOf(auto& tables) {
  if constexpr (std::is_same_v<T, std::string>)
    return tables.strings;
  else if constexpr (std::is_same_v<T, int>)
    return tables.ints;
  else if constexpr (std::is_same_v<T, float>)
    return tables.floats;
  else
    return tables.bools;
}

void Replace(std::string& text, std::string_view from, std::string_view to) {
  // Continues after the inserted text: when a quote becomes a backslash and a quote, searching
  // from the same place would find that quote forever.
  for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
    text.replace(at, from.size(), to);
}

std::string TextOf(const std::string& value) { return value; }
std::string TextOf(bool value) { return value ? "True" : "False"; }
std::string TextOf(int value) { return std::to_string(value); }
std::string TextOf(float value) { return engine::PrintNumber(value); }
}  // namespace

template <class T>
void Settings::Set(std::string_view key, T value) {
  // An equal value leaves changes_ alone, so caches stay valid.
  if (const T* known = Find<T>(key); known && *known == value) return;
  TableOf<T>(tables_).insert_or_assign(key, std::move(value));
  ++changes_;
}
template <class T>
const T* Settings::Find(std::string_view key) const {
  const auto& table = TableOf<T>(tables_);
  auto entry = table.find(key);
  return entry == table.end() ? nullptr : &entry->second;
}
// The templates are defined here and not in the header, so other files can link only to the types
// instantiated below.
#define FOR_VALUES_OF(T)                                \
  template void Settings::Set(std::string_view key, T); \
  template const T* Settings::Find(std::string_view key) const;
FOR_VALUES_OF(std::string)
FOR_VALUES_OF(int)
FOR_VALUES_OF(float)
FOR_VALUES_OF(bool)

void Settings::Missing(std::string_view key) {
  throw std::out_of_range("The settings have no \"" + std::string(key) + "\" of that type");
}

void Settings::DeleteKey(std::string_view key) {
  // Counts as a change even if no table has the key.
  ++changes_;
  ForEachTable([&](auto table) { (tables_.*table).erase(key); });
}

void Settings::AppendSettingsFrom(const Settings& addition) {
  ++changes_;
  ForEachTable([&](auto table) {
    for (const auto& [key, value] : addition.tables_.*table)
      (tables_.*table).insert_or_assign(key, value);
  });
}

void Settings::OverrideWithSettingsFrom(const Settings& addition) {
  ++changes_;
  ForEachTable([&](auto table) {
    // Goes through the entries here and not those of the addition, which is why no new key can
    // appear.
    for (auto& [key, value] : tables_.*table)
      if (auto entry = (addition.tables_.*table).find(key);
          entry != (addition.tables_.*table).end())
        value = entry->second;
  });
}

std::string Settings::ToString() const {
  std::string text;
  ForEachTable([&](auto table) {
    for (const auto& [key, value] : tables_.*table) text += key + " : " + TextOf(value) + "\n";
  });
  return text;
}

std::string Settings::ToString(const std::vector<std::string>& forbidden,
                               const std::vector<std::string>& allowed) const {
  std::string all = ToString(), text;
  bool first = true;
  // If there are entries, the full text ends in a line break, so the last round sees an empty
  // line. With both lists empty that line is kept, and the result ends in a line break too.
  for (std::size_t start = 0, end; start <= all.size(); start = end + 1) {
    end = std::min(all.find('\n', start), all.size());
    auto line = std::string_view(all).substr(start, end - start);
    if (IsInArray(line, forbidden, false) || !IsInArray(line, allowed, true)) continue;
    if (!std::exchange(first, false)) text += '\n';
    text += line;
  }
  return text;
}

bool Settings::IsInArray(std::string_view value, const std::vector<std::string>& array,
                         bool defaultValue) {
  // An empty list gives the default: false for forbidden and true for allowed, so neither then
  // filters anything out.
  if (array.empty()) return defaultValue;
  std::string upper = engine::Utf::ToUpper(value);
  return std::any_of(array.begin(), array.end(), [&](const std::string& word) {
    return upper.find(engine::Utf::ToUpper(word)) != upper.npos;
  });
}

Settings::SerializableSettings Settings::ToSerializableSettings() const {
  // Works on a copy, so the live texts keep their plain quotes.
  SerializableSettings record = tables_;
  for (auto& [key, text] : record.strings) Replace(text, "\"", "\\\"");
  return record;
}

Settings Settings::FromSerializableSettings(SerializableSettings record) {
  Settings settings;
  settings.tables_ = std::move(record);
  for (auto& [key, text] : settings.tables_.strings) Replace(text, "\\\"", "\"");
  return settings;
}

}  // namespace Common::Model
