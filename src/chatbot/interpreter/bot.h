// Answers what is typed by rules in AIML 1.0.1, a published language for that:
//
//   <category> <pattern>I LIKE *</pattern> <template>Tell me more about <star/>.</template>
//   </category>
//
//   Verbolt::Bot bot;
//   bot.RuleGraph.LoadFromStream(rules);
//   Verbolt::User player("player", bot);
//   bot.Chat("I like sheep", player).Output;   // "Tell me more about sheep."
//
// The rules are made by AIMLLoader. It needs no engine.
#pragma once

#include <deque>

#include "chatbot/interpreter/normalize.h"
#include "chatbot/interpreter/templates_dictionary.h"

namespace Verbolt {

class Bot;

/// An answered request.
struct Result {
  std::string Output;
  /// Each sentence apart.
  std::vector<std::string> InputSentences{}, OutputSentences{};
  std::vector<std::string> NormalizedPaths{};
  bool hasTimedOut = false;
};

/// Whom the bot talks with, and what it knows of him.
class User {
 public:
  static constexpr std::size_t LONGEST_HISTORY = 32, LONGEST_MEMORY = 200;

  /// Throws std::invalid_argument without an id.
  User(std::string id, const Bot& bot);

  const std::string id;
  SettingsDictionary Predicates;
  std::deque<Result> Results;      // the newest first
  std::deque<std::size_t> said{};  // what was chosen at random; the newest last

  /// What the talk is about; "*" for nothing.
  std::string Topic() const { return Predicates.grabSetting("topic"); }
  void LoadDefaultPredicates();
  std::string getLastBotOutput() const { return Results.empty() ? "*" : Results[0].Output; }
  void addResult(Result result);

 private:
  const Bot* bot_;
};

class Bot {
 public:
  static constexpr std::size_t MaxThatSize = 256, LONGEST_REQUEST = 1000, MOST_SENTENCES = 4;

  /// "name", "timeout" in milliseconds, "timeoutmessage", "closedmessage", "version",
  /// "strippattern", and whatever the rules ask for.
  SettingsDictionary GlobalSettings;
  SettingsDictionary GenderSubstitutions, PersonSubstitutions, Person2Substitutions;
  SettingsDictionary Substitutions;  // for all that is typed
  SettingsDictionary DefaultPredicates;
  std::vector<std::string> Splitters{".", "!", "?", ";"};
  TemplatesDictionary RuleGraph;
  bool isAcceptingUserInput = true;

  /// <root> <item value="."/> ... </root>
  void loadSplittersXml(const std::string& xml);
  Result Chat(std::string_view input, User& user) const;

  /// For rules, with the wildcards in their patterns, and for what is typed.
  std::string generatePath(std::string_view pattern, std::string_view that, std::string_view topic,
                           bool isUserInput) const;

 private:
  friend class TemplateReader;
  Result Chat(std::string_view input, User& user, Request& request) const;
  std::string Normalized(std::string_view text, bool isUserInput) const;
  std::string Joined(const std::vector<std::string>& sentences) const;
};

}  // namespace Verbolt
