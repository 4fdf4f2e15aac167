#pragma once

#include <string>
#include <string_view>

namespace GameUtils {

/// Adds 1 to the stored number under `key`. A missing one counts as 0.
void IncreaseStoredCounter(std::string_view key);
/// Returns the Chinese name for "Witch", which has no key in the translations, whatever the game's
/// language. Any other text is returned unchanged.
std::string Tr(const std::string& text);

}  // namespace GameUtils
