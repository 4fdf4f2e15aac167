// Brings what is typed into the form in which it is compared with the patterns.
#pragma once

#include <regex>
#include <string>
#include <string_view>
#include <vector>

#include "chatbot/interpreter/settings_dictionary.h"

namespace Verbolt {

constexpr std::string_view Blanks = " \r\n\t";

std::string_view Trimmed(std::string_view text);
/// Splits the text at blanks. No word is empty.
std::vector<std::string_view> WordsOf(std::string_view text);

/// Puts the value of each setting in place of its name, wherever that is a word of its own. What
/// was put in is not replaced again.
std::string Substitute(const SettingsDictionary& substitutions, std::string_view input);

/// Splits the input at the splitters. The pieces are trimmed, and empty ones are dropped.
std::vector<std::string> SplitIntoSentences(const std::vector<std::string>& splitters,
                                            std::string_view input);

/// Applies the substitutions, and replaces each character that matches `stripped` by a blank. In a
/// pattern, the wildcards "*" and "_" stay.
std::string Normalize(const SettingsDictionary& substitutions, const std::regex& stripped,
                      std::string_view text, bool isPattern = false);

}  // namespace Verbolt
