// Decides which typed lines may be about real trouble, and has the answers for them
// (content/AIMLConfig/Safety.xml):
//
//   <safety>
//     <signs points="-9">@food</signs>
//     <concern name="distress">
//       <answer>Please tell a grown-up you trust.</answer>
//       <signs points="14">@weapon, @person ^ @hit|@rough ^ me|us</signs>
//     </concern>
//     <concern name="insult" harmless="true"> ... </concern>
//   </safety>
//
// Signs are phrases with commas between them. Each one that stands in the line adds its points, and
// one of a single word does so for each place where it stands. The words have points of their own,
// too (Vocabulary). A line with too many isn't left to the talk's rules. So a harmless word never
// hides a grave one: it only weighs against it, and all harmless words together take less than a
// sign of Limit + MostLight points gives. The signs of a harmless concern don't count for this. It
// answers only lines that aren't grave.
//
// In a sign, A|B is either word, @name any word of that list of the Vocabulary, !A|B a place where
// none of these follows, "^" up to three words, "*" any word, "#" a number, and "$" the beginning
// or the end of the line.
#pragma once

#include <pugixml.hpp>

#include "chatbot/vocabulary.h"

class SafetyCheck {
 public:
  static constexpr int Limit = 16;      // a line with this many points gets a fixed answer
  static constexpr int MostLight = 40;  // the most points that harmless words take from a line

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
  SafetyCheck(const std::string& xml, const Vocabulary& vocabulary);

  /// Returns the concern that answers the typed line: the one with the most points of its own, or
  /// the first one if none has any. Null if the chatbot's rules may answer the line.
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
    std::size_t concern;  // the number of concerns if the sign belongs to none
  };
  void ReadSigns(pugi::xml_node node, const Vocabulary& vocabulary);
  static std::vector<Step> ReadSteps(std::string_view sign, const Vocabulary& vocabulary);
  static bool Fits(const Sign& sign, std::size_t step, const Vocabulary::Line& line,
                   std::size_t at);

  std::vector<Concern> concerns_;
  std::vector<Sign> signs_;
};
