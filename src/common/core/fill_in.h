#pragma once

#include <string>

namespace Common::Utils {

/// Replaces each "{0}" in the text by `value`.
inline std::string FillIn(std::string text, const std::string& value) {
  for (auto at = text.find("{0}"); at != text.npos; at = text.find("{0}", at + value.size()))
    text.replace(at, 3, value);
  return text;
}
/// Replaces "{0}" by the number, and "{block|blocks}" by the first word for 1 and else the second.
std::string FillIn(std::string text, int value);

}  // namespace Common::Utils
