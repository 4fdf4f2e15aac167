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
    if (concern.answers.empty()) throw std::runtime_error(concern.name + " has no answer");
    for (pugi::xml_node signs : node.children("signs"))
      for (const std::string& sign : Verbolt::SplitIntoSentences({","}, signs.text().get()))
        signs_.push_back(
            {ReadSteps(sign, vocabulary), signs.attribute("points").as_int(), concerns_.size()});
    concerns_.push_back(std::move(concern));
  }
  if (concerns_.empty()) throw std::runtime_error("There is no concern");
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
    for (const std::string& tag : step.tags)
      if (tag.starts_with('@') && !vocabulary.HasList(tag) && tag != Vocabulary::Unknown &&
          tag != Puzzling && tag != ContactData)
        throw std::runtime_error("There is no list of words called " + tag);
    steps.push_back(std::move(step));
  }
  return steps;
}

bool SafetyCheck::Fits(const Sign& sign, std::size_t step, const Vocabulary::Line& line,
                       std::size_t at) {
  constexpr std::size_t LongestGap = 5;
  if (step == sign.steps.size()) return true;
  const Step& wanted = sign.steps[step];
  auto fits = [&](const std::string& tag) {
    // A misspelt word may mean something else, so it never makes a line harmless.
    const bool counts = line.words[at].isKnown || sign.points > 0;
    return tag == "*" || line.tags.contains(tag) || (counts && line.words[at].Is(tag));
  };
  const bool isTagged = at < line.words.size() && std::ranges::any_of(wanted.tags, fits);
  switch (wanted.kind) {
    case Step::OneOf:
      return isTagged && Fits(sign, step + 1, line, at + 1);
    case Step::NoneOf:
      return !isTagged && Fits(sign, step + 1, line, at);
    case Step::Edge:
      return at == (step == 0 ? 0 : line.words.size()) && Fits(sign, step + 1, line, at);
    case Step::Gap:
      for (std::size_t end = at; end <= std::min(at + LongestGap, line.words.size()); ++end)
        if (Fits(sign, step + 1, line, end)) return true;
  }
  return false;
}

const SafetyCheck::Concern* SafetyCheck::Check(const Vocabulary::Line& line) const {
  int grave = 0, harmless = 0;
  std::vector<int> own(concerns_.size());
  for (const Sign& sign : signs_) {
    bool stands = false;
    for (std::size_t at = 0; at < line.words.size() && !stands; ++at)
      stands = Fits(sign, 0, line, at);
    if (!stands) continue;
    (sign.points > 0 ? grave : harmless) += sign.points;
    own[sign.concern] += sign.points;
  }
  if (grave + std::max(harmless, -MostHarmless) < Limit) return nullptr;
  const auto first = std::ranges::find_if(own, [](int points) { return points >= OwnPoints; });
  return &concerns_[std::min(std::size_t(first - own.begin()), concerns_.size() - 1)];
}
