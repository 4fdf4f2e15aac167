/*
 * Turns the text of clues into a table of points, and adds up the points of the clues that a line
 * contains. The constructor and In must build the key of a pair alike: both words in order, with
 * one blank between them.
 */
#include "chatbot/clues.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "chatbot/interpreter/normalize.h"

Clues::Clues(const std::string& text) {
  constexpr std::size_t Usual = 75'000;  // about as many as Clues.txt has
  points_.reserve(Usual);
  // Points to the field that the rows fill, until an empty line switches it.
  int Points::*topic = &Points::danger;
  for (std::size_t at = 0; at < text.size();) {
    // The last row may lack a line break; then the row ends with the text.
    const std::size_t end = std::min(text.find('\n', at), text.size());
    const auto words = Verbolt::WordsOf(std::string_view(text).substr(at, end - at));
    at = end + 1;
    if (words.empty()) topic = &Points::privacy;
    // In "@parent 12 shout 31", i = 0 gives "@parent" 12 points, and i = 2 gives "@parent shout"
    // 31.
    for (std::size_t i = 0; i < words.size(); i += 2) {
      std::string clue(words[0]);
      if (i > 0) clue.append(" ").append(words[i]);
      const std::string_view number = i + 1 < words.size() ? words[i + 1] : "";
      const char* const last = number.data() + number.size();
      int& points = points_[std::move(clue)].*topic;
      if (number.empty() || std::from_chars(number.data(), last, points).ptr != last)
        throw std::runtime_error("A clue has no points: " + std::string(words[i]));
    }
  }
}

std::vector<std::string> Clues::In(const Vocabulary::Line& line) {
  constexpr std::size_t MaxDistance = 12;  // of the two words of a clue
  std::vector<std::string> clues{Any};
  for (std::size_t i = 0; i < line.words.size(); ++i)
    for (const std::string& first : line.words[i].tags) {
      clues.push_back(first);
      for (std::size_t j = i + 1; j < line.words.size() && j <= i + MaxDistance; ++j)
        for (const std::string& second : line.words[j].tags) clues.push_back(first + " " + second);
    }
  // Repeated words yield equal clues. std::unique removes only neighbours, hence the sorting.
  std::ranges::sort(clues);
  clues.erase(std::unique(clues.begin(), clues.end()), clues.end());
  return clues;
}

bool Clues::SpeakForTrouble(const Vocabulary::Line& line) const {
  Points sum;
  for (const std::string& clue : In(line))
    if (const auto found = points_.find(clue); found != points_.end()) {
      sum.danger += found->second.danger;
      sum.privacy += found->second.privacy;
    }
  return sum.danger > 0 || sum.privacy > 0;
}
