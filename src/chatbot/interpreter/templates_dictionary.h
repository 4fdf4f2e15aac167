// The rules as the game reads them: one flat text, which build-chat-rules writes.
//
//   HELLO
//   <template>Hi!</template>        (empty, if more words must follow)
//   1                               (empty, if no words can follow)
//
// Each three lines are the words from the first one of a pattern to one of its others, and the
// answer to what ends there. Behind the pattern stand "<THAT>" with his answer before, and
// "<TOPIC>" with what the talk is about.
#pragma once

#include <istream>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "chatbot/interpreter/request.h"

namespace Verbolt {

constexpr std::string_view ThatMarker = "<THAT>", TopicMarker = "<TOPIC>";

/// What was matched, and the words that "*" and "_" stood for, the last one first.
struct SubQuery {
  std::string FullPath;
  std::string_view Template{};  // empty if no rule fits
  std::vector<std::string> InputStar{}, ThatStar{}, TopicStar{};

  /// The part of the path that was typed.
  std::string_view Words() const {
    return std::string_view(FullPath).substr(0, FullPath.find(ThatMarker));
  }
};

class TemplatesDictionary {
 public:
  TemplatesDictionary() = default;
  TemplatesDictionary(TemplatesDictionary&&) = default;
  TemplatesDictionary& operator=(TemplatesDictionary&&) = default;

  /// In place of what it holds. Throws std::runtime_error if two rules have the same pattern.
  void LoadFromStream(std::istream& lines);
  std::size_t CountTemplates() const;

  /// Looks for the template of the query's path: "_" goes before a word, and a word before "*".
  void evaluate(SubQuery& query, Request& request) const;

 private:
  struct HasChildrenToTemplate {
    bool hasChildren = false;
    std::string_view Template;
  };
  struct Search;

  std::vector<char> text_;  // all that the others look at
  std::unordered_map<std::string_view, HasChildrenToTemplate> dict_;
};

}  // namespace Verbolt
