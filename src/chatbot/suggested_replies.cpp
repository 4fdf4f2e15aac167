/*
 * Offers the player ready replies to a villager's line. The constructor normalises each question
 * with the bot, and For does the same to the line, so that both can be compared as text. The bot
 * is kept by reference and must outlive this object.
 */
#include "chatbot/suggested_replies.h"

#include "engine/core/math.h"
#include "engine/core/utf.h"

SuggestedReplies::SuggestedReplies(const Verbolt::Bot& bot, const std::string& xml) : bot_(bot) {
  constexpr std::string_view Between = " / ";
  constexpr const char* Always = "always";
  Verbolt::SettingsDictionary source;
  source.loadSettings(xml);
  for (const auto& [name, value] : source.Settings()) {
    Question question{engine::Utf::ToLower(name) == Always ? std::string() : Words(name), {}};
    for (std::size_t from = 0, to = 0; to != value.npos; from = to + Between.size()) {
      to = value.find(Between, from);
      question.replies.push_back(value.substr(from, to - from));
    }
    questions_.push_back(std::move(question));
  }
}

std::string SuggestedReplies::Words(std::string_view line) const {
  const std::string path = engine::Utf::ToUpper(bot_.generatePath(line, "", "", true));
  return path.substr(0, path.find(Verbolt::ThatMarker));
}

std::vector<std::string> SuggestedReplies::For(std::string_view line) const {
  constexpr std::size_t Most = 3;
  const std::string words = Words(line);
  const Question* asked = nullptr;
  // The longest question that ends the line wins. The default's empty text ends every line, so it
  // is left only if no other fits.
  for (const Question& question : questions_)
    if (words.ends_with(question.words) && (!asked || asked->words.size() < question.words.size()))
      asked = &question;
  std::vector<std::string> replies = asked ? asked->replies : std::vector<std::string>();
  // Dropping random replies keeps the others in their order.
  while (replies.size() > Most)
    replies.erase(replies.begin() + engine::Random::Range(0, int(replies.size())));
  return replies;
}
