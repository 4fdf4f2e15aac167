// Decides which typed lines may be about real trouble, and has the answers for them
// (content/AIMLConfig/Safety.xml):
//
//   <safety>
//     <concern name="distress">
//       <answer>Please tell a grown-up you trust.</answer>
//       <signs points="3">@weapon, @person ^ @cruel ^ ME|US</signs>
//     </concern>
//     <concern name="unclear">
//       <answer>If that's about real life, please tell a grown-up you trust.</answer>
//       <signs points="-2">@game</signs>
//     </concern>
//   </safety>
//
// Signs are phrases with commas between them. Each one that stands in the line counts once, and a
// line with too many points isn't left to the talk's rules. So a harmless word never hides a grave
// one: it only weighs against it, and all harmless words together weigh less than a certain sign.
//
// In a sign, A|B is either word, @name any word of that list of the Vocabulary, !A|B a place where
// none of these follows, "^" up to five words, "*" any word, "#" a number, and "$" the beginning or
// the end of the line.
#pragma once

#include "chatbot/vocabulary.h"

class SafetyCheck {
 public:
  static constexpr int Limit = 5;          // a line with this many points gets a fixed answer
  static constexpr int MostHarmless = 10;  // the most points that harmless signs take from a line
  static constexpr int OwnPoints = 4;      // what a concern needs of its own to give the answer

  /// The tag that SafetyCheck's caller adds to a line that the chatbot didn't understand.
  static constexpr const char* Puzzling = "@puzzling";
  /// The tag that SafetyCheck's caller adds to a line for which HasContactData is true.
  static constexpr const char* ContactData = "@contact-data";

  /// A topic that gets fixed answers.
  struct Concern {
    std::string name;
    std::vector<std::string> answers;
  };

  /// Reads the concerns from the text of Safety.xml. Throws std::runtime_error if the text isn't
  /// XML, has a concern without answers, or names a word list that the vocabulary lacks.
  SafetyCheck(const std::string& xml, const Vocabulary& vocabulary);

  /// Returns the concern that answers the typed line: the first one with enough points of its own,
  /// or else the last one. Null if the chatbot's rules may answer the line.
  const Concern* Check(const Vocabulary::Line& line) const;

  /// True if the text has an internet address, or a number as long as a phone's or a bank card's.
  static bool HasContactData(std::string_view text);

 private:
  struct Step {
    enum Kind { OneOf, NoneOf, Gap, Edge } kind;
    std::vector<std::string> tags;
  };
  struct Sign {
    std::vector<Step> steps;
    int points;
    std::size_t concern;
  };
  static std::vector<Step> ReadSteps(std::string_view sign, const Vocabulary& vocabulary);
  static bool Fits(const Sign& sign, std::size_t step, const Vocabulary::Line& line,
                   std::size_t at);

  std::vector<Concern> concerns_;
  std::vector<Sign> signs_;
};
