#pragma once

#include <string>
#include <vector>

#include "chatbot/interpreter/bot.h"

/// What the player could say next, for who doesn't like to type: answers to the question that a
/// line ends with, or else something to begin with, which has no name.
///
///   <item name="How are you" value="I'm fine! / Not so good"/>     content/AIMLConfig/Replies.xml
class SuggestedReplies {
 public:
  struct Question {
    std::string words;  // as the bot compares them; empty for what fits always
    std::vector<std::string> replies;
  };

  /// Throws std::runtime_error if the text is no XML.
  SuggestedReplies(const Verbolt::Bot& bot, const std::string& xml);

  std::vector<std::string> For(std::string_view line) const;
  const std::vector<Question>& Questions() const { return questions_; }

 private:
  std::string Words(std::string_view line) const;

  const Verbolt::Bot& bot_;
  std::vector<Question> questions_;
};
