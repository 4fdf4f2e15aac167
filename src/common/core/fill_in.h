#pragma once

#include <string>

namespace Common::Utils {

/// The text with a value in the place of each "{0}".
inline std::string FillIn(std::string text, const std::string& value) {
  for (auto at = text.find("{0}"); at != text.npos; at = text.find("{0}", at + value.size()))
    text.replace(at, 3, value);
  return text;
}
inline std::string FillIn(std::string text, int value) {
  return FillIn(std::move(text), std::to_string(value));
}

}  // namespace Common::Utils
