// Whoever the player talks with: the rules, and what is remembered of the player.
#pragma once

#include <optional>

#include "chatbot/interpreter/bot.h"
#include "chatbot/safety_check.h"

/// All people share it; each talk gives it another character. Nothing of a talk leaves the machine.
class ChatbotMobileWeb {
 public:
  static constexpr const char *UserId = "console.user", *keyUserSettings = "aiml.brain";
  static constexpr std::size_t LONGEST_LINE = 120, LONGEST_FACT = 24;  // in bytes

  Verbolt::Bot bot;
  Verbolt::User myUser{UserId, bot};
  std::optional<SafetyCheck> safety;

  /// Nothing was said yet.
  void BeginTalk();

  struct Answer {
    std::string text;
    /// What was typed is private, or worse: nobody keeps it.
    bool caught = false;
  };
  Answer getOutput(std::string_view input);
  /// Why the rules don't answer that; none for nearly every line.
  const SafetyCheck::Concern* ConcernAbout(std::string_view input) const;
  /// What he says by himself, by a rule for that.
  std::string Say(std::string_view rule) { return bot.Chat(rule, myUser).Output; }

  // The facts that DefaultPredicates.xml names, in the store.
  void SaveBrain() const;
  void LoadBrain();
  /// Forgets them here, too.
  void ClearBrain();
};
