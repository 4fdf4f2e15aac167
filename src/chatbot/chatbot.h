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

/// A chatbot that guards its rules with a safety check and a vocabulary. Subclasses decide where it
/// loads from and saves to.
class Chatbot {
 public:
  static constexpr std::size_t LONGEST_LINE = 120;  // bytes of a typed line that the rules see

  struct Answer {
    std::string text;
    /// The name of the SafetyCheck concern that the player's line triggered, and that supplied this
    /// answer; empty if the chat rules answered.
    std::string concern{};
    /// True if a chat rule matched the player's line, and MayKeep is true for it.
    bool isUnderstood = false;
  };

  Verbolt::Bot bot;
  Verbolt::User myUser;

  explicit Chatbot(const std::string& userId);
  Chatbot(const Chatbot&) = delete;

  /// Loads the vocabulary and the safety check from the texts of Words.xml, Safety.xml and
  /// Clues.txt. Throws std::runtime_error if one is broken.
  void LoadGuard(const std::string& words, const std::string& safety, const std::string& clues);

  /// Starts a conversation: forgets the last answer and the topic, but keeps the facts about the
  /// player.
  void BeginTalk();
  /// Answers a line that the player typed. LoadGuard must have been called.
  Answer getOutput(std::string_view input);
  /// Reads a typed line as the guard sees it.
  Vocabulary::Line Read(std::string_view input) const;
  /// True if a text that the player typed may be stored or said back: it is short, the safety check
  /// doesn't mind it, and the vocabulary has each of its words.
  bool MayKeep(std::string_view line) const;
  /// Returns the rules' answer to a keyword such as "GREETING", without the safety check.
  std::string Say(std::string_view rule) { return bot.Chat(rule, myUser).Output; }

 protected:
  /// The facts about the player that DefaultPredicates.xml names, as XML.
  std::string Facts() const;
  /// Restores the facts about the player from XML that Facts returned, keeping only words that the
  /// vocabulary allows. Throws std::runtime_error if the text is no XML.
  void SetFacts(const std::string& xml);

 private:
  Answer Warn(const SafetyCheck::Concern& concern);
  std::string AskRules(std::string_view input);
  std::string Quote(pugi::xml_node element, std::string typed);
  bool IsFirstName(std::string_view typed) const;
  std::string KnownWords(std::string_view typed, const std::string& list) const;

  std::optional<Vocabulary> vocabulary_;
  std::optional<SafetyCheck> safety_;
  // Set while the rules answer a line: a rule gave <puzzled/>; a rule quoted typed text that has no
  // allowed word.
  bool isPuzzled_ = false, quotedUnknownWords_ = false;
};
