#pragma once

#include <string>
#include <vector>

#include "chatbot/interpreter/bot.h"

/// Lines that the player can say with one press: answers to the question that the villager's line
/// ends with, or else the openers of the item "always".
///
///   <item name="How are you" value="I'm fine! / Not so good"/>     content/AIMLConfig/Replies.xml
class SuggestedReplies {
 public:
  struct Question {
    /// The villager's question, normalised; empty for the default replies (the item "always" of
    /// Replies.xml).
    std::string words;
    std::vector<std::string> replies;
  };

  /// Reads the questions and their replies from the text of Replies.xml. Throws std::runtime_error
  /// if it is no XML.
  SuggestedReplies(const Verbolt::Bot& bot, const std::string& xml);

  /// Returns up to three replies to a line of the villager.
  std::vector<std::string> For(std::string_view line) const;
  const std::vector<Question>& Questions() const { return questions_; }

 private:
  std::string Words(std::string_view line) const;

  const Verbolt::Bot& bot_;
  std::vector<Question> questions_;
};
