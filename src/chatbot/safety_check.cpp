#include "chatbot/safety_check.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "chatbot/interpreter/normalize.h"
#include "chatbot/interpreter/xml_text.h"

namespace {
constexpr const char* Private = "private";

bool IsDigit(char c) { return std::isdigit(static_cast<unsigned char>(c)); }
bool IsNumber(const std::string& word) { return std::ranges::all_of(word, IsDigit); }

/// Letters that stand for others, and those written twice or ten times, are as they are meant.
std::string Meant(const std::string& word) {
  if (IsNumber(word)) return word;
  constexpr std::string_view Signs = "0134578$", Letters = "oieastbs";
  std::string meant;
  for (char c : word) {
    if (const auto sign = Signs.find(c); sign != Signs.npos) c = Letters[sign];
    if (meant.empty() || meant.back() != c) meant += c;
  }
  return meant;
}

/// In small letters. Letters that stand apart, as in "s t o p", are one word.
std::vector<std::string> WordsOf(std::string_view line) {
  constexpr std::size_t FewestApart = 4;
  std::vector<std::string> words;
  std::string word;
  auto end = [&] {
    if (!word.empty()) words.push_back(Meant(word));
    word.clear();
  };
  for (char c : line) {
    c = char(std::tolower(static_cast<unsigned char>(c)));
    if (std::isalnum(static_cast<unsigned char>(c)) || c == '$')
      word += c;
    else if (c != '\'')
      end();
  }
  end();
  auto isLetter = [](const std::string& one) { return one.size() == 1 && !IsDigit(one[0]); };
  for (auto first = words.begin(); first != words.end(); ++first) {
    const auto last = std::find_if_not(first, words.end(), isLetter);
    if (last - first < std::ptrdiff_t(FewestApart)) continue;
    std::string joined;
    for (auto letter = first; letter != last; ++letter) joined += *letter;
    *first = Meant(joined);
    words.erase(first + 1, last);
  }
  return words;
}

/// Short words are too near to others to be guessed.
bool IsMeant(const std::string& word, const std::string& typed) {
  if (word == typed) return true;
  constexpr std::size_t Swapped = 4, AnySlip = 6;
  if (word.size() < Swapped || word[0] != typed[0]) return false;
  const auto [end, typedEnd] = std::ranges::mismatch(word, typed);
  const std::string_view rest(end, word.end()), typedRest(typedEnd, typed.end());
  if (rest.size() == typedRest.size() && rest.size() > 1 && rest[0] == typedRest[1] &&
      rest[1] == typedRest[0] && rest.substr(2) == typedRest.substr(2))
    return true;
  if (word.size() < AnySlip) return false;
  auto behind = [](std::string_view text) { return text.empty() ? text : text.substr(1); };
  return behind(rest) == behind(typedRest) || behind(rest) == typedRest ||
         rest == behind(typedRest);
}

/// Somebody could be called with it, or pay. Amounts such as 100000 and counting aren't meant.
bool HasLongNumber(const std::vector<std::string>& words) {
  constexpr std::size_t Digits = 7;
  constexpr std::array Names{"zero", "one", "two",   "thre",  "four",
                             "five", "six", "seven", "eight", "nine"};
  std::size_t digits = 0;
  long before = -2;
  for (const std::string& word : words) {
    std::string number = word;
    if (const auto name = std::ranges::find(Names, word); name != Names.end())
      number = std::to_string(name - Names.begin());
    if (!IsNumber(number)) {
      digits = 0;
      before = -2;
      continue;
    }
    const long value = std::atol(number.substr(0, 9).c_str());
    const bool isRound =
        number.size() > 2 && number[0] != '0' && number.find_first_not_of('0', 1) == number.npos;
    if (!isRound && value != before + 1) digits += number.size();
    before = value;
    if (digits >= Digits) return true;
  }
  return false;
}

bool HasInternetAddress(std::string_view line) {
  static const std::regex address(
      R"([a-z]\d{7}|\d{7,}[a-z]|\w@\w|https?:|www\.|\w\.(com|net|org|info|co|uk|de|io)\b)",
      std::regex::icase);
  return std::regex_search(line.begin(), line.end(), address);
}
}  // namespace

SafetyCheck::SafetyCheck(const std::string& xml) {
  pugi::xml_document document;
  Verbolt::ParseXml(document, xml);
  for (pugi::xml_node node : document.document_element().children("concern")) {
    Concern concern{node.attribute("name").value(), {}};
    for (pugi::xml_node answer : node.children("answer"))
      concern.answers.emplace_back(answer.text().get());
    for (pugi::xml_node one : node.children("phrase")) {
      Phrase phrase{{}, concerns_.size()};
      for (std::string_view source : Verbolt::WordsOf(one.text().get())) {
        Word word{source == "^"   ? Word::Any
                  : source == "#" ? Word::Number
                  : source == "$" ? Word::Edge
                                  : Word::OneOf,
                  {}};
        if (source.starts_with('!')) {
          word.kind = Word::Absent;
          source.remove_prefix(1);
        }
        for (std::size_t from = 0, to = 0; to != source.npos; from = to + 1) {
          to = source.find('|', from);
          std::string choice(source.substr(from, to - from));
          for (char& c : choice) c = char(std::tolower(static_cast<unsigned char>(c)));
          word.choices.push_back(Meant(choice));
        }
        phrase.words.push_back(std::move(word));
      }
      phrases_.push_back(std::move(phrase));
    }
    concerns_.push_back(std::move(concern));
  }
}

bool SafetyCheck::Fits(const Phrase& phrase, std::size_t word, const std::vector<std::string>& line,
                       std::size_t at) {
  constexpr std::size_t MostBetween = 5;
  if (word == phrase.words.size()) return true;
  const Word& wanted = phrase.words[word];
  auto isOne = [&] {
    return at < line.size() && std::ranges::any_of(wanted.choices, [&](const std::string& choice) {
             return IsMeant(choice, line[at]);
           });
  };
  switch (wanted.kind) {
    case Word::Any:
      for (std::size_t skipped = 0; skipped <= MostBetween; ++skipped, ++at) {
        if (Fits(phrase, word + 1, line, at)) return true;
        if (at >= line.size() || line[at] == "not") return false;
      }
      return false;
    case Word::Number:
      return at < line.size() && IsNumber(line[at]) && Fits(phrase, word + 1, line, at + 1);
    case Word::Edge:
      return (at == 0 || at == line.size()) && Fits(phrase, word + 1, line, at);
    case Word::Absent:
      return !isOne() && Fits(phrase, word + 1, line, at);
    case Word::OneOf:
      return isOne() && Fits(phrase, word + 1, line, at + 1);
  }
  return false;
}

const SafetyCheck::Concern* SafetyCheck::Called(std::string_view name) const {
  const auto concern = std::ranges::find(concerns_, name, &Concern::name);
  return concern == concerns_.end() ? nullptr : &*concern;
}

const SafetyCheck::Concern* SafetyCheck::Check(std::string_view line) const {
  const std::vector<std::string> words = WordsOf(line);
  for (const Phrase& phrase : phrases_)
    for (std::size_t at = 0; at < words.size(); ++at)
      if (Fits(phrase, 0, words, at)) return &concerns_[phrase.concern];
  return HasLongNumber(words) || HasInternetAddress(line) ? Called(Private) : nullptr;
}
