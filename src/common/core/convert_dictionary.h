#pragma once

#include <any>
#include <map>
#include <stdexcept>
#include <string>

#include "engine/core/describe.h"

namespace Common::Utils::Misc {

/// Makes a described record and sets each field that the dictionary names. Values are not
/// converted: it throws if one has another type than its field, or if a key names no field.
template <engine::Described T>
T ConvertDictionaryTo(const std::map<std::string, std::any>& dictionary) {
  T record{};
  for (const auto& entry : dictionary) {
    bool found = false;
    engine::ForEachField<T>([&](std::string_view name, auto field) {
      if (name != entry.first) return;
      record.*field = std::any_cast<std::remove_cvref_t<decltype(record.*field)>>(entry.second);
      found = true;
    });
    if (!found) throw std::invalid_argument("There is no field " + entry.first);
  }
  return record;
}

}  // namespace Common::Utils::Misc
