#pragma once

#include <string>
#include <string_view>

namespace GameUtils {

/// Adds 1 to the stored number under `key`. A missing one counts as 0.
void IncreaseStoredCounter(std::string_view key);
/// The one name in the templates that is not a key of the translations.
std::string Tr(const std::string& text);

}  // namespace GameUtils
