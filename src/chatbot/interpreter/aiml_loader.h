// Converts AIML rules into the flat text that TemplatesDictionary loads:
//
//   <aiml>
//     <category>
//       <pattern>^ SHEEP|LAMB ^</pattern>   <that>* FAVOURITE ANIMAL</that>
//       <template>Sheep! They are clouds with legs.</template>
//     </category>
//     <topic name="SOUP"> <category> ... </category> </topic>
//   </aiml>
//
// Beyond standard AIML, a category may have several <pattern> and several <that> elements. In both,
// "^" stands for any words or none, and A|B for either word. Where two categories expand to the
// same pattern, the one with fewer "^" wins.
//
// Only tools and tests use it; the game reads what they wrote.
#pragma once

#include <memory>
#include <ostream>
#include <pugixml.hpp>

#include "chatbot/interpreter/bot.h"

namespace Verbolt {

/// A node in the tree of all patterns: one word, and the words that can follow it.
class Node {
 public:
  /// Adds a rule with the pattern `words` and the template `answer`. `looseness` is the number of
  /// "^" in the pattern; of two rules with the same words, the less loose one is kept. Throws
  /// std::runtime_error if they are equally loose and their answers differ.
  void addCategory(const std::vector<std::string_view>& words, const std::string& answer,
                   int looseness = 0);
  void SaveIntoStream(std::ostream& out, const std::string& key = {}) const;

 private:
  std::vector<std::pair<std::string, std::unique_ptr<Node>>> children_;
  std::string template_;
  int looseness_ = 0;
};

class AIMLLoader {
 public:
  /// The bot's substitutions are applied to the patterns, as they are to typed lines.
  explicit AIMLLoader(const Bot& bot) : bot_(bot) {}

  /// Adds the categories of an AIML text to the rules. Throws std::runtime_error, which says what
  /// is wrong with which category.
  void loadAIML(const std::string& xml);
  /// The number of AIML categories (rules of a pattern and an answer) loaded so far.
  int Count() const { return count_; }
  void Save(std::ostream& out) const { root_.SaveIntoStream(out); }

 private:
  void ReadCategory(pugi::xml_node category, const std::string& topic);

  const Bot& bot_;
  Node root_;
  int count_ = 0;
};

}  // namespace Verbolt
