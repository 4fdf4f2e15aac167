#include "chatbot/chatbot_mobile_web.h"

#include "engine/core/log.h"
#include "engine/core/math.h"
#include "engine/core/utf.h"
#include "engine/store/store.h"

namespace {
/// No half character stays at the end.
std::string_view Shortened(std::string_view text, std::size_t longest) {
  if (text.size() <= longest) return text;
  std::size_t end = longest;
  while (end > 0 && (static_cast<unsigned char>(text[end]) & 0xC0) == 0x80) --end;
  return text.substr(0, end);
}
}  // namespace

void ChatbotMobileWeb::BeginTalk() {
  myUser.Results.clear();
  myUser.Predicates.addSetting("topic", "*");
}

const SafetyCheck::Concern* ChatbotMobileWeb::ConcernAbout(std::string_view input) const {
  if (!safety) return nullptr;
  const auto* concern = safety->Check(Verbolt::Substitute(bot.Substitutions, input));
  return concern ? concern : safety->Check(input);
}

ChatbotMobileWeb::Answer ChatbotMobileWeb::getOutput(std::string_view input) {
  const auto* concern = ConcernAbout(input);  // the whole line: all of it is remembered
  input = Shortened(input, LONGEST_LINE);
  if (!concern || concern->answers.empty()) {
    std::string said = bot.Chat(input, myUser).Output;
    return {said.empty() ? Say("SILENCE") : std::move(said)};  // to a smiling face, for example
  }
  const int which = engine::Random::Range(0, int(concern->answers.size()));
  const std::string& answer = concern->answers[std::size_t(which)];
  myUser.addResult({.Output = answer});
  return {answer, true};
}

void ChatbotMobileWeb::SaveBrain() const {
  Verbolt::SettingsDictionary facts;
  for (const auto& [name, unknown] : bot.DefaultPredicates.Settings())
    if (const std::string value = myUser.Predicates.grabSetting(name); !value.empty())
      facts.addSetting(name, std::string(Shortened(value, LONGEST_FACT)));
  engine::Store::Set(keyUserSettings, facts.DictionaryAsXML());
}

void ChatbotMobileWeb::LoadBrain() {
  const std::string stored = engine::Store::GetText(keyUserSettings);
  if (stored.empty()) return;
  try {
    Verbolt::SettingsDictionary facts;
    facts.loadSettings(stored);
    for (const auto& [name, value] : facts.Settings()) myUser.Predicates.updateSetting(name, value);
  } catch (const std::exception& error) {
    engine::Log::Warning("What people know of the player can't be read: ", error.what());
  }
}

void ChatbotMobileWeb::ClearBrain() {
  engine::Store::Delete(keyUserSettings);
  myUser.LoadDefaultPredicates();
  BeginTalk();
}
