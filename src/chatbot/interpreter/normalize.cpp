/*
 * Cuts text into words and sentences and brings it into a form that can be compared. Normalize
 * substitutes first, then strips each word and joins what remains with single blanks. Case is
 * ignored only while names are looked up; the text itself keeps its case. Trimmed and WordsOf
 * return views into the caller's text, which must outlive them.
 */
#include "chatbot/interpreter/normalize.h"

#include <algorithm>
#include <cctype>

namespace Verbolt {

namespace {
bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

/// Finds the word in the text, but not inside a longer word.
std::size_t FindWord(std::string_view text, std::string_view word) {
  for (std::size_t at = 0; (at = text.find(word, at)) != text.npos; ++at) {
    const std::size_t end = at + word.size();
    // A neighbour matters only if it and the adjoining end of the word are both letters: "HE"
    // isn't found in "SHE", but "'S" is found in "IT'S". The word must not be empty, because
    // front() and back() are read.
    const bool begins = at == 0 || !IsLetter(text[at - 1]) || !IsLetter(word.front());
    if (begins && (end == text.size() || !IsLetter(text[end]) || !IsLetter(word.back()))) return at;
  }
  return text.npos;
}

// Works byte by byte, so the length stays the same and a position found in the result also holds
// in the original.
std::string UpperCase(std::string_view text) {
  std::string upper(text);
  for (char& c : upper) c = char(std::toupper(static_cast<unsigned char>(c)));
  return upper;
}
}  // namespace

std::string_view Trimmed(std::string_view text) {
  const std::size_t first = text.find_first_not_of(Blanks);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(Blanks) - first + 1);
}

std::vector<std::string_view> WordsOf(std::string_view text) {
  std::vector<std::string_view> words;
  for (std::size_t at = 0; (at = text.find_first_not_of(Blanks, at)) != text.npos;) {
    const std::size_t end = std::min(text.find_first_of(Blanks, at), text.size());
    words.push_back(text.substr(at, end - at));
    at = end;
  }
  return words;
}

std::string Substitute(const SettingsDictionary& substitutions, std::string_view input) {
  struct Piece {
    std::string text, upper;
    bool isReplaced = false;
  };
  const std::string whole = UpperCase(input);
  // Replaced pieces are marked and skipped, so swaps work. With YOU -> me and ME -> you, "you like
  // me" first becomes "", "me" (replaced), " like me"; then only the last piece is searched for
  // ME, which gives "me like you".
  std::vector<Piece> pieces{{std::string(input), whole}};
  for (const auto& [name, value] : substitutions.Settings()) {  // the names are in upper case
    const std::string_view word = Trimmed(name);
    if (word.empty() || whole.find(word) == whole.npos) continue;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
      if (pieces[i].isReplaced) continue;
      const std::size_t at = FindWord(pieces[i].upper, word), end = at + word.size();
      if (at == std::string::npos) continue;
      Piece rest{pieces[i].text.substr(end), pieces[i].upper.substr(end)};
      pieces[i].text.resize(at);
      pieces[i].upper.resize(at);
      pieces.insert(pieces.begin() + std::ptrdiff_t(i) + 1,
                    {{std::string(Trimmed(value)), {}, true}, std::move(rest)});
      // Skips the inserted text, because nothing in it is replaced again.
      ++i;
    }
  }
  std::string joined;
  for (const Piece& piece : pieces) joined += piece.text;
  return joined;
}

std::vector<std::string> SplitIntoSentences(const std::vector<std::string>& splitters,
                                            std::string_view input) {
  std::vector<std::string> sentences;
  std::size_t begin = 0;
  auto end = [&](std::size_t at) {
    const std::string_view sentence = Trimmed(input.substr(begin, at - begin));
    if (!sentence.empty()) sentences.emplace_back(sentence);
  };
  for (std::size_t at = 0; at < input.size();) {
    // The first splitter in list order wins, not the longest. "Wait... what?" gives "Wait" and
    // "what", because the pieces between the dots are empty.
    const auto splitter = std::ranges::find_if(splitters, [&](const std::string& one) {
      return !one.empty() && input.substr(at).starts_with(one);
    });
    if (splitter == splitters.end()) {
      ++at;
      continue;
    }
    end(at);
    begin = at += splitter->size();
  }
  // Text after the last splitter is a sentence too, so input without any punctuation still gives
  // one.
  end(input.size());
  return sentences;
}

std::string Normalize(const SettingsDictionary& substitutions, const std::regex& stripped,
                      std::string_view text, bool isPattern) {
  // Substitution precedes stripping, which could remove characters that the names contain. The
  // variable keeps the text alive for the views from WordsOf.
  const std::string substituted = Substitute(substitutions, text);
  std::string normalized;
  for (std::string_view word : WordsOf(substituted)) {
    const bool isWildcard = isPattern && (word == "*" || word == "_");
    const std::string clean =
        isWildcard ? std::string(word)
                   : std::regex_replace(std::string(word), stripped, std::string(" "));
    // Stripping can split a word or empty it, so it is divided again: if the apostrophe is
    // stripped, "it's" gives "it s".
    for (std::string_view part : WordsOf(clean))
      normalized.append(normalized.empty() ? "" : " ").append(part);
  }
  return normalized;
}

}  // namespace Verbolt
