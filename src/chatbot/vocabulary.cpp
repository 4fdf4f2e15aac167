#include "chatbot/vocabulary.h"

#include <algorithm>
#include <limits>
#include <regex>

#include "chatbot/interpreter/normalize.h"
#include "chatbot/interpreter/xml_text.h"
#include "engine/core/utf.h"

namespace {
/// Splits the text into lower-case words. Besides letters and digits, a word may contain "*" and
/// "$", which children type in place of letters.
std::vector<std::string> LowerCaseWords(std::string_view text) {
  constexpr std::u32string_view Digits = U"0123456789", Masks = U"*$";
  std::vector<std::string> words(1);
  for (std::size_t at = 0; at < text.size();) {
    const char32_t c = engine::Utf::ToLower(engine::Utf::Next(text, at));
    const bool isMask = Masks.find(c) != Masks.npos && !words.back().empty();
    if (engine::Utf::IsLetter(c) || Digits.find(c) != Digits.npos || isMask)
      engine::Utf::Append(words.back(), c);
    else if (c != '\'' && !words.back().empty())
      words.emplace_back();
  }
  if (words.back().empty()) words.pop_back();
  return words;
}

/// Returns the word and its possible stems, such as "jump" for "jumped"; the likeliest first.
std::vector<std::string> Stems(const std::string& word) {
  constexpr std::pair<std::string_view, std::string_view> Endings[] = {
      {"s", ""},    {"es", ""},    {"ies", "y"}, {"ied", "y"}, {"ed", "e"},  {"ed", ""},
      {"ing", "e"}, {"ing", ""},   {"er", "e"},  {"er", ""},   {"ier", "y"}, {"est", "e"},
      {"est", ""},  {"iest", "y"}, {"ly", ""},   {"in", "e"},  {"in", ""},   {"d", ""}};
  constexpr std::size_t MinLettersStem = 3;
  std::vector<std::string> stems{word};
  for (const auto& [ending, replacement] : Endings) {
    if (!word.ends_with(ending)) continue;
    const std::string stem = word.substr(0, word.size() - ending.size()).append(replacement);
    if (stem.size() < MinLettersStem) continue;
    stems.push_back(stem);
    if (ending != "s" && stem.back() == stem[stem.size() - 2])  // "hitting" is a form of "hit"
      stems.push_back(stem.substr(0, stem.size() - 1));
  }
  return stems;
}

/// Spells a word roughly as it sounds, so that "k1lll" meets "kill" and "skool" meets "school".
std::string Sound(std::string_view word) {
  constexpr std::pair<std::string_view, std::string_view> Sounds[] = {
      {"sch", "sk"}, {"tch", "ch"}, {"ctu", "chu"}, {"ch", "ch"}, {"ck", "k"}, {"ce", "se"},
      {"ci", "si"},  {"c", "k"},    {"q", "k"},     {"x", "ks"},  {"kn", "n"}, {"wr", "r"},
      {"wh", "w"},   {"ph", "f"},   {"ght", "t"},   {"hgt", "t"}, {"dg", "j"}, {"z", "s"},
      {"0", "o"},    {"1", "i"},    {"3", "e"},     {"4", "a"},   {"5", "s"},  {"$", "s"}};
  std::string sound;
  while (!word.empty()) {
    const auto* found =
        std::ranges::find_if(Sounds, [&](const auto& one) { return word.starts_with(one.first); });
    const auto [letters, heard] =
        found != std::end(Sounds) ? *found : std::pair(word.substr(0, 1), word.substr(0, 1));
    for (char c : heard)
      if (sound.empty() || sound.back() != c) sound += c;
    word.remove_prefix(letters.size());
  }
  return sound;
}

/// Returns how much two sounds differ: 1 for each wrong vowel and each swap of neighbours, and 2
/// for each wrong consonant. A "*" in `typed` stands for any letter.
int Difference(std::string_view typed, std::string_view entry) {
  auto cost = [](char c) {
    return std::string_view("aeiouwyh").find(c) != std::string::npos ? 1 : 2;
  };
  // least[i][j] is the difference between the first i letters of `typed` and the first j of
  // `entry`.
  std::vector<std::vector<int>> least(typed.size() + 1, std::vector<int>(entry.size() + 1));
  for (std::size_t i = 1; i <= typed.size(); ++i)
    least[i][0] = least[i - 1][0] + cost(typed[i - 1]);
  for (std::size_t j = 1; j <= entry.size(); ++j)
    least[0][j] = least[0][j - 1] + cost(entry[j - 1]);
  for (std::size_t i = 1; i <= typed.size(); ++i)
    for (std::size_t j = 1; j <= entry.size(); ++j) {
      const char a = typed[i - 1], b = entry[j - 1];
      const int replaced = a == b || a == '*' ? 0 : std::max(cost(a), cost(b));
      least[i][j] = std::min(
          {least[i - 1][j - 1] + replaced, least[i - 1][j] + cost(a), least[i][j - 1] + cost(b)});
      if (i > 1 && j > 1 && a == entry[j - 2] && typed[i - 2] == b)
        least[i][j] = std::min(least[i][j], least[i - 2][j - 2] + 1);
    }
  return least.back().back();
}
}  // namespace

Vocabulary::Vocabulary(const std::string& xml) {
  pugi::xml_document document;
  Verbolt::ParseXml(document, xml);
  for (pugi::xml_node node : document.document_element().children("list")) {
    const std::string name = std::string("@") + node.attribute("name").value();
    Names& list = lists_[name];
    for (std::string_view entry : Verbolt::WordsOf(node.text().get())) {
      if (!entry.starts_with('@'))
        list.emplace(entry);
      else if (const auto other = lists_.find(entry); other != lists_.end())
        list.insert(other->second.begin(), other->second.end());
      else
        throw std::runtime_error(name + " names no earlier list: " + std::string(entry));
    }
    for (const std::string& entry : list) entries_[entry].insert(name);
  }
  for (const auto& [entry, lists] : entries_)
    if (entry.find('_') != entry.npos)
      longEntries_.emplace_back(entry, LowerCaseWords(entry));
    else
      sounds_.emplace_back(entry, Sound(entry));
  std::ranges::stable_sort(longEntries_, std::greater(),
                           [](const auto& entry) { return entry.second.size(); });
}

void Vocabulary::AddEntry(Word& word, const std::string& entry) const {
  const Names& lists = entries_.at(entry);
  word.tags.insert(entry);
  word.tags.insert(lists.begin(), lists.end());
}

/// Returns the entry that the word is a form of. Null if there is none.
const std::string* Vocabulary::FindEntry(const std::string& text) const {
  for (const std::string& stem : Stems(text))
    if (const auto entry = entries_.find(stem); entry != entries_.end()) return &entry->first;
  return nullptr;
}

/// Returns the entries that a misspelt word sounds most like. Less than half of an entry may be
/// wrong.
std::vector<const std::string*> Vocabulary::MostAlike(const std::string& text) const {
  std::vector<const std::string*> alike;
  int least = std::numeric_limits<int>::max();
  std::vector<std::string> spellings = Stems(Sound(text));
  // These sounds are often confused: "bruvver" is "brother", and "uncel" is "uncle".
  static const std::pair<std::regex, const char*> confused[] = {{std::regex("[fv]+"), "th"},
                                                                {std::regex("c"), "k"}};
  for (const auto& [letters, meant] : confused) {
    const std::string other = Sound(std::regex_replace(text, letters, meant));
    if (other != spellings[0]) std::ranges::copy(Stems(other), std::back_inserter(spellings));
  }
  for (const std::string& typed : spellings)
    for (const auto& [entry, sound] : sounds_) {
      if (sound[0] != typed[0] || typed.size() > 2 * sound.size()) continue;
      const int difference = Difference(typed, sound);
      if (difference > least || difference * 2 >= std::ssize(sound)) continue;
      if (difference < least) alike.clear();
      least = difference;
      alike.push_back(&entry);
    }
  return alike;
}

/// Returns the entries that were written as one word, as in "hehitsme". Empty if the text can't be
/// cut into at most `most` entries.
std::vector<std::string> Vocabulary::Split(const std::string& text, int most) const {
  static const std::set<std::string_view> shortWords{"i",  "im", "me", "my", "us", "up", "he",
                                                     "we", "if", "in", "on", "it", "is", "to",
                                                     "so", "am", "at", "of", "no", "go"};
  // All other words must have at least this many letters, and more if they are forms of an entry.
  constexpr std::size_t MinLetters = 3, MinInflected = 5;
  if (text.size() < MinLetters && !shortWords.contains(text)) return {};
  if (FindEntry(text)) return {text};
  if (most == 1) return {};
  for (std::size_t at = text.size() - 1; at > 0; --at) {
    const std::string first = text.substr(0, at);
    const bool isWord = at < MinLetters     ? shortWords.contains(first)
                        : at < MinInflected ? entries_.contains(first)
                                            : FindEntry(first) != nullptr;
    if (!isWord) continue;
    std::vector<std::string> words = Split(text.substr(at), most - 1);
    if (words.empty()) continue;
    words.insert(words.begin(), first);
    return words;
  }
  return {};
}

Vocabulary::Word Vocabulary::ReadWord(const std::string& text) const {
  if (text.find_first_not_of("0123456789") == text.npos) return {text, {text, Number}, true};
  Word word{text, {text}};
  if (const std::string* entry = FindEntry(text)) {
    AddEntry(word, *entry);
    word.isKnown = true;
  } else {
    constexpr std::size_t MinLetters = 3;  // fewer say too little about the word that was meant
    if (text.size() >= MinLetters)
      for (const std::string* entry : MostAlike(text)) AddEntry(word, *entry);
    if (word.tags.size() == 1) word.tags.insert(Unknown);
  }
  return word;
}

void Vocabulary::ReadLongEntries(std::vector<Word>& words) const {
  for (auto word = words.begin(); word != words.end();) {
    const auto found = std::ranges::find_if(longEntries_, [&](const auto& entry) {
      return std::ssize(entry.second) <= words.end() - word &&
             std::equal(entry.second.begin(), entry.second.end(), word,
                        [](const std::string& part, const Word& one) { return one.Is(part); });
    });
    if (found == longEntries_.end()) {
      ++word;
      continue;
    }
    for (const std::string& part : found->second) {
      AddEntry(*word, found->first);
      word->isKnown |= word->text == part;
      ++word;
    }
  }
}

Vocabulary::Line Vocabulary::Read(std::string_view text) const {
  Line line;
  // Only words of up to this many letters are cut up, and into no more parts than this, so that
  // even a cat on the keyboard gets its answer at once.
  constexpr std::size_t MostLetters = 40;
  constexpr int MostParts = 8;
  for (const std::string& typed : LowerCaseWords(text)) {
    std::vector<std::string> joined;
    if (typed.size() <= MostLetters) joined = Split(typed, MostParts);
    if (joined.empty()) line.words.push_back(ReadWord(typed));
    for (const std::string& word : joined) line.words.push_back(ReadWord(word));
  }
  ReadLongEntries(line.words);
  return line;
}
