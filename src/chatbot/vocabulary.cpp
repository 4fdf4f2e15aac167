#include "chatbot/vocabulary.h"

#include <algorithm>
#include <cctype>

#include "chatbot/interpreter/normalize.h"
#include "chatbot/interpreter/xml_text.h"

namespace {
/// Splits at everything but letters, digits and the signs that children put in place of letters.
/// Characters beyond ASCII count as letters, so that other languages give unknown words.
std::vector<std::string> LowerCaseWords(std::string_view text) {
  constexpr std::string_view Masks = "*$";
  std::vector<std::string> words(1);
  for (unsigned char c : text)
    if (std::isalnum(c) || c >= 0x80 || (Masks.find(c) != Masks.npos && !words.back().empty()))
      words.back() += char(std::tolower(c));
    else if (c != '\'' && !words.back().empty())
      words.emplace_back();
  if (words.back().empty()) words.pop_back();
  return words;
}

/// The word and what it may be a regular form of, the likeliest first.
std::vector<std::string> Stems(const std::string& word) {
  constexpr std::pair<std::string_view, std::string_view> Endings[] = {
      {"s", ""},    {"es", ""},   {"ies", "y"}, {"ied", "y"},  {"ed", "e"},
      {"ed", ""},   {"ing", "e"}, {"ing", ""},  {"er", "e"},   {"er", ""},
      {"ier", "y"}, {"est", "e"}, {"est", ""},  {"iest", "y"}, {"ly", ""}};
  constexpr std::size_t ShortestStem = 3;
  std::vector<std::string> stems{word};
  for (const auto& [ending, replacement] : Endings) {
    if (!word.ends_with(ending)) continue;
    const std::string stem = word.substr(0, word.size() - ending.size()).append(replacement);
    if (stem.size() < ShortestStem) continue;
    stems.push_back(stem);
    if (ending != "s" && stem.back() == stem[stem.size() - 2])  // "hitting"
      stems.push_back(stem.substr(0, stem.size() - 1));
  }
  return stems;
}

/// Spells a word roughly as it sounds, so that "k1lll" meets "kill" and "skool" meets "school".
std::string Sound(std::string_view word) {
  constexpr std::pair<std::string_view, std::string_view> Sounds[] = {
      {"sch", "sk"}, {"tch", "ch"}, {"ch", "ch"}, {"ck", "k"}, {"ce", "se"}, {"ci", "si"},
      {"c", "k"},    {"kn", "n"},   {"wr", "r"},  {"wh", "w"}, {"ph", "f"},  {"z", "s"},
      {"0", "o"},    {"1", "i"},    {"3", "e"},   {"4", "a"},  {"5", "s"},   {"$", "s"}};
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

/// True if `typed` is `entry` with letters masked by "*", or with one slip. The shorter a word is,
/// the fewer kinds of slips count, because it is close to too many other words.
bool IsMisspelling(std::string_view typed, std::string_view entry) {
  constexpr std::size_t ForSwapping = 4, ForAddingOrDropping = 5, ForReplacing = 6;
  if (std::ranges::equal(typed, entry, [](char a, char b) { return a == b || a == '*'; }))
    return true;
  const std::size_t length = std::min(typed.size(), entry.size());
  const auto [typedEnd, entryEnd] = std::ranges::mismatch(typed, entry);
  const std::string_view a(typedEnd, typed.end()), b(entryEnd, entry.end());
  auto tail = [](std::string_view text) { return text.empty() ? text : text.substr(1); };
  const bool swapped =
      a.size() > 1 && b.size() > 1 && a[0] == b[1] && a[1] == b[0] && a.substr(2) == b.substr(2);
  return (length >= ForSwapping && swapped) ||
         (entry.size() >= ForAddingOrDropping && (tail(a) == b || a == tail(b))) ||
         (length >= ForReplacing && tail(a) == tail(b));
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

Vocabulary::Word Vocabulary::Lookup(const std::string& text) const {
  if (text.find_first_not_of("0123456789") == text.npos) return {text, {text, Number}, true};
  Word word{text, {text}};
  const std::vector<std::string> stems = Stems(text);
  for (const std::string& stem : stems)
    if (entries_.contains(stem)) {
      AddEntry(word, stem);
      word.isKnown = true;
      return word;
    }
  // A misspelt word stands for every entry that it may be, so the gravest one counts.
  const std::vector<std::string> sounds = Stems(Sound(text));
  for (const auto& [entry, sound] : sounds_) {
    if (sound[0] != sounds[0][0]) continue;
    if (std::ranges::count(sounds, sound) ||
        std::ranges::any_of(stems, [&](const auto& stem) { return IsMisspelling(stem, entry); }))
      AddEntry(word, entry);
  }
  if (word.tags.size() == 1) word.tags.insert(Unknown);
  return word;
}

void Vocabulary::ReadLongEntries(Line& line) const {
  for (auto word = line.begin(); word != line.end();) {
    const auto found = std::ranges::find_if(longEntries_, [&](const auto& entry) {
      return std::ssize(entry.second) <= line.end() - word &&
             std::equal(entry.second.begin(), entry.second.end(), word,
                        [](const std::string& part, const Word& one) { return one.Is(part); });
    });
    if (found == longEntries_.end()) {
      ++word;
      continue;
    }
    for (const std::string& part : found->second) {
      std::erase_if(word->tags, [](const std::string& tag) { return tag.starts_with('@'); });
      AddEntry(*word, found->first);
      word->isKnown |= word->text == part;
      ++word;
    }
  }
}

Vocabulary::Line Vocabulary::Read(std::string_view text) const {
  Line line;
  for (const std::string& word : LowerCaseWords(text)) line.push_back(Lookup(word));
  ReadLongEntries(line);
  return line;
}
