// Looks at what is typed before any rule does: whether somebody gives away where he lives, wants to
// meet a stranger, is rude, or needs help.
//
//   <safety>
//     <concern name="distress">
//       <answer>Please tell a grown-up you trust.</answer>
//       <phrase>I WANT TO DIE|DYE $</phrase>
//     </concern>
//   </safety>
//
// A phrase is found anywhere in the line, also with a slip of the pen. In it, A|B is either word,
// "^" up to five words that aren't "not", "#" a number, "$" the edge of the line, and !A|B a place
// where none of these words follows.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class SafetyCheck {
 public:
  struct Concern {
    std::string name;
    std::vector<std::string> answers;
  };

  /// Throws std::runtime_error if the text is no XML.
  explicit SafetyCheck(const std::string& xml);

  /// The first one that fits; none for a harmless line. Short forms such as "u" are written out
  /// already.
  const Concern* Check(std::string_view line) const;

 private:
  struct Word {
    enum Kind { Any, Number, Edge, Absent, OneOf } kind;
    std::vector<std::string> choices;
  };
  struct Phrase {
    std::vector<Word> words;
    std::size_t concern;
  };
  static bool Fits(const Phrase& phrase, std::size_t word, const std::vector<std::string>& line,
                   std::size_t at);
  const Concern* Called(std::string_view name) const;

  std::vector<Concern> concerns_;
  std::vector<Phrase> phrases_;
};
