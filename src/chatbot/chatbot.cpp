#include "chatbot/chatbot.h"

#include <algorithm>
#include <utility>

#include "chatbot/interpreter/template_reader.h"
#include "engine/core/math.h"
#include "engine/core/utf.h"

namespace {
/// The name of a chatbot variable. One rule stores the player's sentence in it, and other rules
/// read it. It is removed after each answer.
constexpr std::string_view HeardPredicate = "heard";

/// True if the element sets or reads the variable in which rules store the player's sentence.
bool IsHeard(pugi::xml_node element) {
  return engine::Utf::ToLower(element.attribute("name").value()) == HeardPredicate;
}

/// Cuts the text to at most `longest` bytes, but never inside a UTF-8 character.
std::string_view Shortened(std::string_view text, std::size_t longest) {
  if (text.size() <= longest) return text;
  std::size_t end = longest;
  while (end > 0 && (static_cast<unsigned char>(text[end]) & 0xC0) == 0x80) --end;
  return text.substr(0, end);
}

/// Makes curly apostrophes straight, and joins letters that stand apart, as in "s t o p".
std::string Plain(std::string_view input) {
  static const std::regex curly("’"), apart(R"((^|\s)[a-zA-Z]([ .-][a-zA-Z]\b){2,})"), gap("[ .-]");
  const std::string text = std::regex_replace(std::string(input), curly, "'");
  std::string plain, rest = text;
  for (std::sregex_iterator one(text.begin(), text.end(), apart), end; one != end; ++one) {
    const std::string joined = std::regex_replace(one->str(), gap, "");
    const bool isShorthand = joined.starts_with("ru") || joined.starts_with("ur");  // "r u a bot"
    plain += one->prefix().str() + (isShorthand ? one->str() : " " + joined);
    rest = one->suffix();
  }
  return plain + rest;
}
}  // namespace

Chatbot::Chatbot(const std::string& userId) : myUser(userId, bot) {
  using Verbolt::TemplateReader;
  // Only these elements of a rule can copy the player's words into an answer or a variable, so
  // Quote removes unknown words from their text.
  for (const char* tag : {"star", "thatstar", "topicstar", "input", "get"})
    bot.CustomTags[tag] = [this, tag](TemplateReader& reader, pugi::xml_node node, std::string) {
      std::string text = reader.BuiltIn(tag, node, {});
      const bool isFact = std::string_view(tag) == "get" && !IsHeard(node);
      return isFact ? text : Quote(node, std::move(text));
    };
  bot.CustomTags["set"] = [](TemplateReader& reader, pugi::xml_node node, std::string text) {
    text = reader.BuiltIn("set", node, std::move(text));
    return IsHeard(node) ? std::string() : text;
  };
  bot.CustomTags["puzzled"] = [this](TemplateReader&, pugi::xml_node, std::string) {
    isPuzzled_ = true;
    return std::string();
  };
}

void Chatbot::LoadGuard(const std::string& words, const std::string& safety,
                        const std::string& clues) {
  safety_.emplace(safety, vocabulary_.emplace(words), Clues(clues));
}

void Chatbot::BeginTalk() {
  myUser.Results.clear();
  myUser.Predicates.addSetting("topic", "*");
}

// Answers

Vocabulary::Line Chatbot::Read(std::string_view input) const {
  const std::string text = Plain(Shortened(input, Verbolt::Bot::LONGEST_REQUEST));
  Vocabulary::Line line = vocabulary_.value().Read(Verbolt::Substitute(bot.Substitutions, text));
  if (SafetyCheck::HasContactData(text)) line.tags.insert(SafetyCheck::ContactData);
  return line;
}

Chatbot::Answer Chatbot::getOutput(std::string_view input) {
  if (const auto* concern = safety_->Check(Read(input))) return Warn(*concern);

  std::string said = AskRules(Shortened(input, LONGEST_LINE));
  return {.text = std::move(said), .isUnderstood = !isPuzzled_ && MayKeep(input)};
}

bool Chatbot::MayKeep(std::string_view line) const {
  const std::string name = engine::Utf::ToLower(myUser.Predicates.grabSetting("name"));
  const Vocabulary::Line read = Read(line);
  return line.size() <= LONGEST_LINE && !safety_->Check(read) &&
         std::ranges::all_of(read.words, [&](const Vocabulary::Word& word) {
           return word.isKnown || word.text == name;
         });
}

Chatbot::Answer Chatbot::Warn(const SafetyCheck::Concern& concern) {
  const std::string& text =
      concern.answers[std::size_t(engine::Random::Range(0, int(concern.answers.size())))];
  myUser.addResult({.Output = text});
  return {text, concern.name};
}

std::string Chatbot::AskRules(std::string_view input) {
  const Verbolt::SettingsDictionary facts = myUser.Predicates;
  // If the answer would repeat unknown words, the line is tried again as if the villager had asked
  // nothing before.
  for (int attempt = 0; attempt < 2; ++attempt) {
    isPuzzled_ = quotedUnknownWords_ = false;
    std::string said = bot.Chat(input, myUser).Output;
    myUser.Predicates.removeSetting(HeardPredicate);
    if (!quotedUnknownWords_) return said.empty() ? Say("SILENCE") : said;
    myUser.Predicates = facts;
    myUser.Results.clear();
  }
  return Say("STRANGEWORD");
}

// Typed words

std::string Chatbot::Quote(pugi::xml_node element, std::string typed) {
  std::string list = "thing";
  for (pugi::xml_node outer = element.parent(); outer; outer = outer.parent()) {
    const std::string tag = engine::Utf::ToLower(outer.name());
    // <srai> and the variable `HeardPredicate` only pass the words to other rules, so nothing is
    // removed yet.
    if (tag == "srai" || (tag == "set" && IsHeard(outer))) return typed;
    if (tag != "set") continue;
    list = engine::Utf::ToLower(outer.attribute("name").value());
    break;
  }
  std::string known = KnownWords(typed, list);
  quotedUnknownWords_ |= known.empty();
  return known;
}

/// Returns whether the text is a single word that can be a name, such as "Zorblat". Words that
/// contain a rude or grave word in any spelling are refused.
bool Chatbot::IsFirstName(std::string_view typed) const {
  static const std::regex letters("[A-Za-z]{2,14}");
  if (!std::regex_match(typed.begin(), typed.end(), letters)) return false;
  const Vocabulary::Word word = vocabulary_.value().ReadWord(engine::Utf::ToLower(typed));
  return (!word.isKnown || word.Is("@name") || word.Is("@thing")) &&
         std::ranges::none_of(vocabulary_->Read(typed).words,
                              [](const Vocabulary::Word& part) { return part.Is("@no-name"); });
}

/// Returns the first group of neighbouring words in the text that are in the list, such as
/// "chocolate cake".
std::string Chatbot::KnownWords(std::string_view typed, const std::string& list) const {
  constexpr int MaxWords = 3;
  if (list == "name") return IsFirstName(typed) ? std::string(typed) : std::string();
  const Vocabulary::Line line = vocabulary_.value().Read(typed);
  const std::string tag = vocabulary_->HasList("@" + list) ? "@" + list : "@thing";
  auto fits = [&](const Vocabulary::Word& word) {
    return word.isKnown && word.Is(tag) && word.Is("@thing");
  };
  std::string known;
  auto word = std::ranges::find_if(line.words, fits);
  for (int i = 0; i < MaxWords && word != line.words.end() && fits(*word); ++i, ++word)
    known.append(known.empty() ? "" : " ").append(word->text);
  return known;
}

// Facts about the player

std::string Chatbot::Facts() const {
  Verbolt::SettingsDictionary facts;
  for (const auto& [name, fallback] : bot.DefaultPredicates.Settings())
    if (const std::string value = myUser.Predicates.grabSetting(name); !value.empty())
      facts.addSetting(name, value);
  return facts.DictionaryAsXML();
}

void Chatbot::SetFacts(const std::string& xml) {
  Verbolt::SettingsDictionary facts;
  facts.loadSettings(xml);
  for (const auto& [name, value] : facts.Settings())
    myUser.Predicates.updateSetting(name, KnownWords(value, engine::Utf::ToLower(name)));
}
