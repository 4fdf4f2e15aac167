#pragma once

#include <string>

namespace Common::Utils {

/// The text with a value in the place of each "{0}".
inline std::string FillIn(std::string text, const std::string& value) {
  for (auto at = text.find("{0}"); at != text.npos; at = text.find("{0}", at + value.size()))
    text.replace(at, 3, value);
  return text;
}
/// With a number, "{block|blocks}" becomes the first word for 1 and the second for all others.
std::string FillIn(std::string text, int value);

}  // namespace Common::Utils
