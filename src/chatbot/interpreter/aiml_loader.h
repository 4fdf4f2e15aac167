// Makes the flat text that TemplatesDictionary reads out of rules that people can read:
//
//   <aiml>
//     <category>
//       <pattern>^ SHEEP|LAMB ^</pattern>   <that>* FAVOURITE ANIMAL</that>
//       <template>Sheep! They are clouds with legs.</template>
//     </category>
//     <topic name="SOUP"> <category> ... </category> </topic>
//   </aiml>
//
// Besides what the language has, a category may hold several patterns and several answers that go
// before ("that"). In both, "^" stands for any words or none, and A|B for either word. Where two
// categories have the same pattern then, the one with fewer "^" has it.
//
// Only tools and tests use it; the game reads what they wrote.
#pragma once

#include <memory>
#include <ostream>
#include <pugixml.hpp>

#include "chatbot/interpreter/bot.h"

namespace Verbolt {

/// A word of the patterns, and those that can follow it.
class Node {
 public:
  /// Throws std::runtime_error if another answer of the same `looseness` is there already.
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
  /// Patterns get the form that the bot gives to what is typed.
  explicit AIMLLoader(const Bot& bot) : bot_(bot) {}

  /// Throws std::runtime_error, which says what is wrong with which category.
  void loadAIML(const std::string& xml);
  /// How many categories there are.
  int Count() const { return count_; }
  void Save(std::ostream& out) const { root_.SaveIntoStream(out); }

 private:
  void ReadCategory(pugi::xml_node category, const std::string& topic);

  const Bot& bot_;
  Node root_;
  int count_ = 0;
};

}  // namespace Verbolt
