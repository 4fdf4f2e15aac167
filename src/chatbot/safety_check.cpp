/*
 * Reads concerns and their signs from XML, and matches the signs against lines that the Vocabulary
 * has tagged. The constructor turns each sign into steps and refuses words that the vocabulary
 * lacks. Check counts the fitting signs of each concern, and together with the Clues decides
 * whether the line is about trouble and which concern answers. HasContactData works apart from
 * this, on the plain text.
 */
#include "chatbot/safety_check.h"

#include <algorithm>
#include <array>

#include "chatbot/interpreter/normalize.h"
#include "chatbot/interpreter/xml_text.h"
#include "engine/core/utf.h"

namespace {
/// True if the text contains seven or more digits in a row, like a phone number. Round amounts such
/// as 100000 and counting ("1 2 3") are ignored.
bool HasLongNumber(const std::string& text) {
  constexpr std::size_t Digits = 7;
  // The index of a name is its digit.
  constexpr std::array Names{"zero", "one", "two",   "three", "four",
                             "five", "six", "seven", "eight", "nine"};
  static const std::regex word("[a-z]+|[0-9]+");
  std::size_t digits = 0;
  // No number follows -2, so a first 0 is counted too. With -1 it would pass for counting on.
  long before = -2;
  for (std::sregex_iterator one(text.begin(), text.end(), word), end; one != end; ++one) {
    std::string number = one->str();
    if (const auto name = std::ranges::find(Names, number); name != Names.end())
      number = std::to_string(name - Names.begin());
    // In lower-case text only letters sort above '9'. Any other word ends the row, while blanks
    // and signs between numbers don't: "555-1234" gives 3 + 4 = 7 digits.
    if (number[0] > '9') {
      digits = 0;
      before = -2;
      continue;
    }
    // Nine digits fit into a long even where it has 32 bits.
    const long value = std::atol(number.substr(0, 9).c_str());
    const bool isRound =
        number.size() > 2 && number[0] != '0' && number.find_first_not_of('0', 1) == number.npos;
    // In "1 2 3" only the 1 adds a digit, as each later number is one more than the number before
    // it.
    if (!isRound && value != before + 1) digits += number.size();
    before = value;
    if (digits >= Digits) return true;
  }
  return false;
}

/// True if a sign, which is a pattern of words that hint at trouble, may contain this word or tag.
/// Words outside the vocabulary are refused, because their misspellings wouldn't be recognised.
bool IsKnown(const std::string& tag, const Vocabulary& vocabulary) {
  // These are tags rather than words of a list, so they are allowed without asking the vocabulary.
  static const std::set<std::string_view> others{"*", Vocabulary::Number, Vocabulary::Unknown,
                                                 SafetyCheck::ContactData};
  return others.contains(tag) || vocabulary.HasList(tag) || vocabulary.ReadWord(tag).isKnown;
}
}  // namespace

bool SafetyCheck::HasContactData(std::string_view text) {
  // Expects lower-case text. The last \b keeps ".co" or ".com" from matching in "ok.come on".
  static const std::regex address(R"(@\w|https?:|www\.|\w\.(com|net|org|info|co|uk|de|io)\b)");
  const std::string lower = engine::Utf::ToLower(text);
  return HasLongNumber(lower) || std::regex_search(lower, address);
}

SafetyCheck::SafetyCheck(const std::string& xml, const Vocabulary& vocabulary, Clues clues)
    : clues_(std::move(clues)) {
  pugi::xml_document document;
  Verbolt::ParseXml(document, xml);
  const pugi::xml_node root = document.document_element();
  for (pugi::xml_node node : root.children("concern")) {
    Concern concern{node.attribute("name").value(), {}, node.attribute("harmless").as_bool()};
    for (pugi::xml_node answer : node.children("answer"))
      concern.answers.emplace_back(answer.text().get());
    if (concern.answers.empty()) throw std::runtime_error(concern.name + " has no answer");
    // Must run before the concern is added, because the signs take the present size of concerns_
    // as their concern's index.
    ReadSigns(node, vocabulary);
    concerns_.push_back(std::move(concern));
  }
  // Check falls back on the first concern, so there has to be one.
  if (concerns_.empty()) throw std::runtime_error("There is no concern");
}

/// Reads the signs (patterns of words) of the concern that is added next.
void SafetyCheck::ReadSigns(pugi::xml_node concern, const Vocabulary& vocabulary) {
  for (const char* kind : {"always", "signs"})
    for (pugi::xml_node signs : concern.children(kind))
      for (const std::string& sign : Verbolt::SplitIntoSentences({","}, signs.text().get()))
        signs_.push_back(
            {ReadSteps(sign, vocabulary), concerns_.size(), std::string_view(kind) == "always"});
}

std::vector<SafetyCheck::Step> SafetyCheck::ReadSteps(std::string_view sign,
                                                      const Vocabulary& vocabulary) {
  std::vector<Step> steps;
  for (std::string_view word : Verbolt::WordsOf(sign)) {
    Step step{word == "^"             ? Step::Gap
              : word == "$"           ? Step::Edge
              : word.starts_with('!') ? Step::NoneOf
                                      : Step::OneOf,
              {}};
    if (step.kind == Step::NoneOf) word.remove_prefix(1);
    step.tags = Verbolt::SplitIntoSentences({"|"}, engine::Utf::ToLower(word));
    // Relies on OneOf and NoneOf standing before Gap in the enum: the "^" and "$" of the other
    // kinds are no words to look up.
    for (const std::string& tag : step.tags)
      if (step.kind < Step::Gap && !IsKnown(tag, vocabulary))
        throw std::runtime_error("The vocabulary lacks " + tag);
    steps.push_back(std::move(step));
  }
  return steps;
}

// Tells whether the steps from `step` on fit the words from `at` on. Words may be left over after
// the last step.
bool SafetyCheck::Fits(const Sign& sign, std::size_t step, const Vocabulary::Line& line,
                       std::size_t at) {
  // A sign is a pattern of words. A gap in it stands for up to this many words of any kind.
  constexpr std::size_t MaxGap = 3;
  if (step == sign.steps.size()) return true;
  const Step& wanted = sign.steps[step];
  auto fits = [&](const std::string& tag) {
    return tag == "*" || line.tags.contains(tag) || line.words[at].Is(tag);
  };
  // Behind the last word nothing is tagged, so a NoneOf fits there and a OneOf doesn't.
  const bool isTagged = at < line.words.size() && std::ranges::any_of(wanted.tags, fits);
  switch (wanted.kind) {
    case Step::OneOf:
      return isTagged && Fits(sign, step + 1, line, at + 1);
    case Step::NoneOf:
      // Takes no word: the next step looks at the same place.
      return !isTagged && Fits(sign, step + 1, line, at);
    case Step::Edge:
      // As the first step it means the beginning of the line, anywhere else the end.
      return at == (step == 0 ? 0 : line.words.size()) && Fits(sign, step + 1, line, at);
    case Step::Gap:
      // Tries no word first, then up to three: in "scared ^ dog" the gap takes two words of
      // "scared of the dog".
      for (std::size_t end = at; end <= std::min(at + MaxGap, line.words.size()); ++end)
        if (Fits(sign, step + 1, line, end)) return true;
  }
  return false;
}

const SafetyCheck::Concern* SafetyCheck::Check(const Vocabulary::Line& line) const {
  constexpr int Always = 10;  // as many other signs as one of an <always> is worth
  std::vector<int> found(concerns_.size());
  bool isTrouble = clues_.SpeakForTrouble(line);
  for (const Sign& sign : signs_) {
    bool fits = false;
    // A sign counts once, however many places it fits.
    for (std::size_t at = 0; at < line.words.size() && !fits; ++at) fits = Fits(sign, 0, line, at);
    if (!fits) continue;
    found[sign.concern] += sign.isAlways ? Always : 1;
    // A harmless concern's <always> adds its 10 points but doesn't make the line trouble.
    isTrouble |= sign.isAlways && !concerns_[sign.concern].isHarmless;
  }
  const Concern* answering = isTrouble ? &concerns_.front() : nullptr;
  int most = 0;
  // In trouble only the serious concerns compete, otherwise only the harmless ones. An <always>
  // and one sign make 11 and beat three signs; on a tie the earlier concern stays.
  for (std::size_t i = 0; i < concerns_.size(); ++i)
    if (concerns_[i].isHarmless != isTrouble && found[i] > most) {
      most = found[i];
      answering = &concerns_[i];
    }
  return answering;
}
