// Tells by its words whether a typed line may be about real trouble: danger, or something private
// such as a street or a full name.
//
// A clue is a word or a list of the Vocabulary that occurs in a line, such as "knife" or "@parent",
// or two of them that occur in this order: "@parent shout". Each clue has points that speak for
// danger, or against it, and others for something private. They are kept apart because an unknown
// name, for example, may give away where somebody lives, but doesn't mean danger.
//
// Nobody writes the points by hand: tools/build-clues.cpp finds those that fit the typed lines of
// tests/chatbot/typed/, and puts them into content/AIMLConfig/Clues.txt:
//
//   @parent 12 shout 31 joke -20
//
// The first number of a row belongs to the clue "@parent", the others to "@parent shout" and
// "@parent joke". The rows above the file's empty line are about danger, those below it about
// private things.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "chatbot/vocabulary.h"

class Clues {
 public:
  /// The clue that each line contains.
  static constexpr const char* Any = "*";

  /// Reads the text of Clues.txt. Throws std::runtime_error if it isn't in the form above.
  explicit Clues(const std::string& text);

  /// True if the clues in the line have more than 0 points together, for danger or for something
  /// private.
  bool SpeakForTrouble(const Vocabulary::Line& line) const;

  /// Returns the clues in the line, each once.
  static std::vector<std::string> In(const Vocabulary::Line& line);

 private:
  struct Points {
    int danger = 0, privacy = 0;
  };
  std::unordered_map<std::string, Points> points_;
};
