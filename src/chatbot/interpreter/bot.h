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
// AIMLLoader makes the rules. The interpreter needs no scene and no window.
#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <pugixml.hpp>

#include "chatbot/interpreter/bot_log.h"
#include "chatbot/interpreter/normalize.h"
#include "chatbot/interpreter/templates_dictionary.h"

namespace Verbolt {

class Bot;
class TemplateReader;

/// A callback that returns the output for one element of a template. `text` is the output of the
/// element's children.
using TagHandler = std::function<std::string(TemplateReader&, pugi::xml_node, std::string text)>;

/// Returns the file's contents. Throws std::runtime_error if it can't be opened.
std::string ReadFile(const std::filesystem::path& file);

/// The bot's answer to one typed line, with the sentences and search paths that led to it.
struct Result {
  std::string Output;
  std::vector<std::string> InputSentences{}, OutputSentences{};
  std::vector<std::string> NormalizedPaths{};
  bool hasTimedOut = false;
};

/// The bot's partner in a talk: the facts that the bot knows, and what was said so far.
class User {
 public:
  static constexpr std::size_t LONGEST_HISTORY = 32, LONGEST_MEMORY = 200;

  /// Starts with the bot's default predicates. Throws std::invalid_argument if `id` is empty.
  User(std::string id, const Bot& bot);

  const std::string id;
  SettingsDictionary Predicates;
  std::deque<Result> Results;  // the user's latest lines with the bot's answers, the newest first
  std::deque<std::size_t> said{};  // hashes of the latest <random> choices, the newest last

  /// The current topic of the user's conversation with the bot, or "*" if there is none.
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

  /// The bot's settings. It reads some itself, such as "timeout" (milliseconds), "timeoutmessage"
  /// and "strippattern". Rules can read any of them with <bot name="..."/>.
  SettingsDictionary GlobalSettings;
  SettingsDictionary GenderSubstitutions, PersonSubstitutions, Person2Substitutions;
  SettingsDictionary Substitutions;  // applied to every input before it is matched
  SettingsDictionary DefaultPredicates;
  std::vector<std::string> Splitters{".", "!", "?", ";"};
  TemplatesDictionary RuleGraph;
  bool isAcceptingUserInput = true;
  /// Handlers by the lower-case name of their element. They take the place of built-in ones.
  std::map<std::string, TagHandler, std::less<>> CustomTags;
  /// The folder that loadSettings reads from.
  std::filesystem::path MyPath;
  mutable BotLog log;

  /// Loads config/Settings.xml and the tables that it names, fills in the settings that it lacks,
  /// and sets up the log. Throws std::runtime_error if a file is missing or broken.
  void loadSettings();
  /// The folder below MyPath that a setting such as "logdirectory" names.
  std::filesystem::path Folder(std::string_view setting) const {
    return MyPath / GlobalSettings.grabSetting(setting);
  }
  /// Applies the settings "islogging" and "maxlogbuffersize". The files go to `folder`.
  void SetUpLog(const std::filesystem::path& folder);
  /// Reads the punctuation marks that end a sentence from XML: <root><item value="."/>...</root>.
  void loadSplittersXml(const std::string& xml);
  Result Chat(std::string_view input, User& user) const;

  /// Returns the path by which the rules are searched: the normalised "pattern <THAT> that <TOPIC>
  /// topic", or an empty text if the pattern has no words. Wildcards stay unless `isUserInput`.
  std::string generatePath(std::string_view pattern, std::string_view that, std::string_view topic,
                           bool isUserInput) const;

 private:
  friend class TemplateReader;
  Result Chat(std::string_view input, User& user, Request& request) const;
  std::string Normalized(std::string_view text, bool isUserInput) const;
  std::string Joined(const std::vector<std::string>& sentences) const;
};

}  // namespace Verbolt
