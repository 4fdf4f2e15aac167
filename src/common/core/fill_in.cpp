/*
 * Puts a number into a text and picks the words that go with it.
 */
#include "common/core/fill_in.h"

std::string Common::Utils::FillIn(std::string text, int value) {
  text = FillIn(std::move(text), std::to_string(value));
  // "{0} {block|blocks}" gives "1 block" or "3 blocks". A bar without braces around it ends the
  // search.
  for (auto bar = text.find('|'); bar != text.npos; bar = text.find('|', bar)) {
    const auto open = text.rfind('{', bar), close = text.find('}', bar);
    if (open == text.npos || close == text.npos) break;
    const std::string word =
        value == 1 ? text.substr(open + 1, bar - open - 1) : text.substr(bar + 1, close - bar - 1);
    text.replace(open, close - open + 1, word);
    bar = open + word.size();
  }
  return text;
}
