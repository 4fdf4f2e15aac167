// The guard between the interpreter and the screen. Children type here, so it holds for every rule,
// however that is written:
//
// - The SafetyCheck sees a line before the rules do, and once more if they didn't understand it.
//   A rule says so with <puzzled/>.
// - A rule can repeat or store only typed words of the Vocabulary's list "thing", and a first name.
//   <set name="food"> takes only words of the list "food".
// - Answer::isUnderstood tells which lines may be stored.
#pragma once

#include <optional>

#include "chatbot/interpreter/bot.h"
#include "chatbot/safety_check.h"

/// Base of the two front ends, which differ in where they load from and save to.
class Chatbot {
 public:
  static constexpr std::size_t LONGEST_LINE = 120;  // in bytes; the rules see no more

  struct Answer {
    std::string text;
    /// The name of the SafetyCheck's concern that gave the answer; empty if the rules gave it.
    std::string concern{};
    /// True if a rule knew the line and each of its words is known.
    bool isUnderstood = false;
  };

  Verbolt::Bot bot;
  Verbolt::User myUser;

  explicit Chatbot(const std::string& userId);
  Chatbot(const Chatbot&) = delete;

  /// Takes the texts of Words.xml and Safety.xml. Throws std::runtime_error if one is broken.
  void LoadGuard(const std::string& words, const std::string& safety);

  /// Forgets the last answer and the topic, and keeps the facts about the player.
  void BeginTalk();
  /// Answers a line that the player typed. LoadGuard must have been called.
  Answer getOutput(std::string_view input);
  /// Returns what a rule says by itself, such as "GREETING".
  std::string Say(std::string_view rule) { return bot.Chat(rule, myUser).Output; }

 protected:
  /// The facts about the player that DefaultPredicates.xml names, as XML.
  std::string Facts() const;
  /// Takes over what Facts returned. Throws std::runtime_error if the text is no XML.
  void SetFacts(const std::string& xml);

 private:
  Vocabulary::Line Read(std::string_view input) const;
  Answer Warn(const SafetyCheck::Concern& concern);
  std::string AskRules(std::string_view input);
  std::string Quote(pugi::xml_node element, std::string typed);
  std::string KnownWords(std::string_view typed, const std::string& list) const;

  std::optional<Vocabulary> vocabulary_;
  std::optional<SafetyCheck> safety_;
  // The rules set these while they answer a line.
  bool isPuzzled_ = false, quotedUnknownWords_ = false;
};
