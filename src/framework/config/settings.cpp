#include "framework/config/settings.h"

#include <algorithm>

#include "engine/core/utf.h"
#include "engine/core/values.h"

namespace Common::Model {

namespace {
/// Calls visit with the place of each table within the record.
template <class Visit>
void ForEachTable(Visit&& visit) {
  engine::ForEachField<Settings::SerializableSettings>(
      [&](std::string_view, auto table) { visit(table); });
}

void Replace(std::string& text, std::string_view from, std::string_view to) {
  for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
    text.replace(at, from.size(), to);
}

std::string TextOf(const std::string& value) { return value; }
std::string TextOf(bool value) { return value ? "True" : "False"; }
std::string TextOf(int value) { return std::to_string(value); }
std::string TextOf(float value) { return engine::PrintNumber(value); }
}  // namespace

void Settings::DeleteKey(std::string_view key) {
  ForEachTable([&](auto table) { (tables_.*table).erase(key); });
}

void Settings::AppendSettingsFrom(const Settings& addition) {
  ForEachTable([&](auto table) {
    for (const auto& [key, value] : addition.tables_.*table)
      (tables_.*table).insert_or_assign(key, value);
  });
}

void Settings::OverrideWithSettingsFrom(const Settings& addition) {
  ForEachTable([&](auto table) {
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
  if (array.empty()) return defaultValue;
  std::string upper = engine::Utf::ToUpper(value);
  return std::any_of(array.begin(), array.end(), [&](const std::string& word) {
    return upper.find(engine::Utf::ToUpper(word)) != upper.npos;
  });
}

Settings::SerializableSettings Settings::ToSerializableSettings() const {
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
