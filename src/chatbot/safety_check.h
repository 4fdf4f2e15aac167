// Decides which typed lines the talk's rules may answer, and has the answers for all others
// (content/AIMLConfig/Safety.xml):
//
//   <safety>
//     <concern name="distress">
//       <answer>Please tell a grown-up you trust.</answer>
//       <line>@violence, @person|@place, -@game</line>
//     </concern>
//   </safety>
//
// The first <line> that fits decides; a concern without answers leaves the line to the rules.
// A <line> is phrases with commas between them. Each must stand somewhere in the typed line, or
// nowhere if it begins with "-". In a phrase, A|B is either word, @name any word of that list of
// the Vocabulary, !A|B a place where none of these follows, "^" up to five words other than "not",
// "*" any word, "#" a number, and "$" the beginning or the end of the line.
#pragma once

#include "chatbot/vocabulary.h"

class SafetyCheck {
 public:
  /// The tag that SafetyCheck's caller adds to a typed line that the chatbot didn't understand.
  static constexpr const char* Puzzling = "@puzzling";
  /// The tag that SafetyCheck's caller adds to a typed line for which HasContactData is true.
  static constexpr const char* ContactData = "@contact-data";

  struct Concern {
    std::string name;
    std::vector<std::string> answers;
  };

  /// Reads the concerns, the topics that get fixed answers, from the text of Safety.xml. Throws
  /// std::runtime_error if the text isn't XML or names a word list that the vocabulary lacks.
  SafetyCheck(const std::string& xml, const Vocabulary& vocabulary);

  /// Returns the first concern (a topic in Safety.xml) that the typed line matches. Null if there
  /// is none or it has no answers, which means that the chatbot's rules may answer the line.
  const Concern* Check(const Vocabulary::Line& line) const;

  /// True if the text has an internet address, or a number as long as a phone's or a bank card's.
  static bool HasContactData(std::string_view text);

 private:
  struct Step {
    enum Kind { OneOf, NoneOf, Gap, Edge } kind;
    std::vector<std::string> tags;
  };
  struct Phrase {
    std::vector<Step> steps;
    bool isWanted;
  };
  struct Rule {
    std::vector<Phrase> phrases;
    std::size_t concern;
  };
  static Phrase ReadPhrase(std::string_view source, const Vocabulary& vocabulary);
  static bool Fits(const Phrase& phrase, std::size_t step, const Vocabulary::Line& line,
                   std::size_t at);

  std::vector<Concern> concerns_;
  std::vector<Rule> rules_;
};
