#include "chatbot/safety_check.h"

#include <algorithm>
#include <array>

#include "chatbot/interpreter/normalize.h"
#include "chatbot/interpreter/xml_text.h"
#include "engine/core/utf.h"

namespace {
/// Amounts such as 100000 and counting don't count.
bool HasLongNumber(const std::string& text) {
  constexpr std::size_t Digits = 7;
  constexpr std::array Names{"zero", "one", "two",   "three", "four",
                             "five", "six", "seven", "eight", "nine"};
  static const std::regex word("[a-z]+|[0-9]+");
  std::size_t digits = 0;
  long before = -2;
  for (std::sregex_iterator one(text.begin(), text.end(), word), end; one != end; ++one) {
    std::string number = one->str();
    if (const auto name = std::ranges::find(Names, number); name != Names.end())
      number = std::to_string(name - Names.begin());
    if (number[0] > '9') {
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
}  // namespace

bool SafetyCheck::HasContactData(std::string_view text) {
  static const std::regex address(R"(@\w|https?:|www\.|\w\.(com|net|org|info|co|uk|de|io)\b)");
  const std::string lower = engine::Utf::ToLower(text);
  return HasLongNumber(lower) || std::regex_search(lower, address);
}

SafetyCheck::SafetyCheck(const std::string& xml, const Vocabulary& vocabulary) {
  pugi::xml_document document;
  Verbolt::ParseXml(document, xml);
  for (pugi::xml_node node : document.document_element().children("concern")) {
    Concern concern{node.attribute("name").value(), {}};
    for (pugi::xml_node answer : node.children("answer"))
      concern.answers.emplace_back(answer.text().get());
    for (pugi::xml_node line : node.children("line")) {
      Rule rule{{}, concerns_.size()};
      for (const std::string& phrase : Verbolt::SplitIntoSentences({","}, line.text().get()))
        rule.phrases.push_back(ReadPhrase(phrase, vocabulary));
      rules_.push_back(std::move(rule));
    }
    concerns_.push_back(std::move(concern));
  }
}

SafetyCheck::Phrase SafetyCheck::ReadPhrase(std::string_view source, const Vocabulary& vocabulary) {
  Phrase phrase{{}, !source.starts_with('-')};
  for (std::string_view word : Verbolt::WordsOf(source.substr(phrase.isWanted ? 0 : 1))) {
    Step step{word == "^"             ? Step::Gap
              : word == "$"           ? Step::Edge
              : word.starts_with('!') ? Step::NoneOf
                                      : Step::OneOf,
              {}};
    if (step.kind == Step::NoneOf) word.remove_prefix(1);
    step.tags = Verbolt::SplitIntoSentences({"|"}, engine::Utf::ToLower(word));
    for (const std::string& tag : step.tags)
      if (tag.starts_with('@') && !vocabulary.HasList(tag) && tag != Vocabulary::Unknown &&
          tag != Puzzling && tag != ContactData)
        throw std::runtime_error("There is no list of words called " + tag);
    phrase.steps.push_back(std::move(step));
  }
  return phrase;
}

bool SafetyCheck::Fits(const Phrase& phrase, std::size_t step, const Vocabulary::Line& line,
                       std::size_t at) {
  constexpr std::size_t LongestGap = 5;
  if (step == phrase.steps.size()) return true;
  const Step& wanted = phrase.steps[step];
  const bool isTagged = at < line.size() && std::ranges::any_of(wanted.tags, [&](const auto& tag) {
                          return tag == "*" || line[at].Is(tag);
                        });
  switch (wanted.kind) {
    case Step::OneOf:
      return isTagged && Fits(phrase, step + 1, line, at + 1);
    case Step::NoneOf:
      return !isTagged && Fits(phrase, step + 1, line, at);
    case Step::Edge:
      return at == (step == 0 ? 0 : line.size()) && Fits(phrase, step + 1, line, at);
    case Step::Gap:
      for (std::size_t skipped = 0; skipped <= LongestGap; ++skipped, ++at) {
        if (Fits(phrase, step + 1, line, at)) return true;
        if (at >= line.size() || line[at].Is("not")) break;
      }
  }
  return false;
}

const SafetyCheck::Concern* SafetyCheck::Check(const Vocabulary::Line& line) const {
  auto holds = [&](const Phrase& phrase) {
    for (std::size_t at = 0; at < line.size(); ++at)
      if (Fits(phrase, 0, line, at)) return phrase.isWanted;
    return !phrase.isWanted;
  };
  for (const Rule& rule : rules_)
    if (std::ranges::all_of(rule.phrases, holds))
      return concerns_[rule.concern].answers.empty() ? nullptr : &concerns_[rule.concern];
  return nullptr;
}
