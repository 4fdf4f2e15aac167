// The rules as the game reads them: one flat text, which build-talk writes.
//
//   HELLO
//   <template>Hi!</template>        (empty, if more words must follow)
//   1                               (empty, if no words can follow)
//
// A record of three lines holds a prefix of a path, the template of the rule that ends there, and
// whether longer paths exist. A path is a pattern, "<THAT>" with the bot's previous answer, and
// "<TOPIC>" with the subject of the talk.
#pragma once

#include <istream>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "chatbot/interpreter/request.h"

namespace Verbolt {

constexpr std::string_view ThatMarker = "<THAT>", TopicMarker = "<TOPIC>";

/// The match for one sentence. The stars are the words that "*" and "_" stood for, last to first.
struct SubQuery {
  std::string FullPath;
  std::string_view Template{};  // the matching rule's reply template; empty if no rule matches
  std::vector<std::string> InputStar{}, ThatStar{}, TopicStar{};

  /// The player's own words: the part of `FullPath` before ThatMarker.
  std::string_view Words() const {
    return std::string_view(FullPath).substr(0, FullPath.find(ThatMarker));
  }
};

class TemplatesDictionary {
 public:
  TemplatesDictionary() = default;
  TemplatesDictionary(TemplatesDictionary&&) = default;
  TemplatesDictionary& operator=(TemplatesDictionary&&) = default;

  /// Replaces all rules. Throws std::runtime_error if two rules have the same pattern.
  void LoadFromStream(std::istream& lines);
  std::size_t CountTemplates() const;

  /// Finds the rule for the query's path, and fills in the query's template and stars. In patterns,
  /// "_" is tried before an exact word, and an exact word before "*".
  void evaluate(SubQuery& query, Request& request) const;

 private:
  struct HasChildrenToTemplate {
    bool hasChildren = false;
    std::string_view Template;
  };
  struct Search;

  std::vector<char> text_;  // the loaded text, which the views in dict_ point into
  std::unordered_map<std::string_view, HasChildrenToTemplate> dict_;
};

}  // namespace Verbolt
