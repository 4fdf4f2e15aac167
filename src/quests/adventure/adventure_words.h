#pragma once

#include <string>
#include <string_view>

/// The texts of adventure dialogues. English is in content/adventure/words/, one file for each
/// giver; translations use the same keys beside the game's other texts.
namespace AdventureWords {

/// Returns the text in the player's language, else in English, else `fallback`.
std::string Get(std::string_view key, std::string_view fallback = "");

}  // namespace AdventureWords
