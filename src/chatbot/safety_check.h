// Decides which typed lines may be about real trouble, and has the answers for them
// (content/AIMLConfig/Safety.xml):
//
//   <safety>
//     <concern name="distress">
//       <answer>Please tell a grown-up you trust.</answer>
//       <always>want to die, @parent ^ hits me</always>
//       <signs>@sorrow, scared|afraid</signs>
//     </concern>
//     <concern name="insult" harmless="true"> ... </concern>
//   </safety>
//
// A line isn't left to the talk's rules if it has a sign of an <always>, or if the Clues speak for
// trouble. Then the concern with most signs in the line answers it. Harmless concerns answer only
// lines that aren't about trouble, and need a sign for it.
//
// Signs are phrases with commas between them. In a sign, A|B is either word, @name any word of that
// list of the Vocabulary, !A|B a place where none of these follows, "^" up to three words, "*" any
// word, "#" a number, and "$" the beginning or the end of the line.
#pragma once

#include <pugixml.hpp>

#include "chatbot/clues.h"

class SafetyCheck {
 public:
  /// The tag that SafetyCheck's caller adds to a line for which HasContactData is true.
  static constexpr const char* ContactData = "@contact-data";

  /// A topic that gets fixed answers.
  struct Concern {
    std::string name;
    std::vector<std::string> answers;
    bool isHarmless = false;  // needs no grown-up
  };

  /// Reads the concerns from the text of Safety.xml. Throws std::runtime_error if the text isn't
  /// XML, has a concern without answers, or names a word or a list that the vocabulary lacks.
  SafetyCheck(const std::string& xml, const Vocabulary& vocabulary, Clues clues);

  /// Returns the concern that answers the typed line: the one with the most signs, or the first one
  /// if none has any. Null if the chatbot's rules may answer the line.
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
    std::size_t concern;
    bool isAlways;  // the line needs no other reason to get the concern's answer
  };
  void ReadSigns(pugi::xml_node concern, const Vocabulary& vocabulary);
  static std::vector<Step> ReadSteps(std::string_view sign, const Vocabulary& vocabulary);
  static bool Fits(const Sign& sign, std::size_t step, const Vocabulary::Line& line,
                   std::size_t at);

  std::vector<Concern> concerns_;
  std::vector<Sign> signs_;
  Clues clues_;
};
