#pragma once

#include <string>
#include <string_view>

/// All that is said in the stories of the worlds. The English stands in content/adventure/words/, a
/// file for each person; other languages have the same keys beside the game's other texts.
namespace AdventureWords {

/// `fallback` if nobody wrote words for the key.
std::string Get(std::string_view key, std::string_view fallback = "");

}  // namespace AdventureWords
