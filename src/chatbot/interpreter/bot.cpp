/*
 * Loads a bot's settings and answers typed lines by its rules. Chat splits a line into sentences,
 * joins each with the bot's last answer and the topic into a path, searches RuleGraph for it, and
 * lets a TemplateReader turn the template found into text. The result is stored in the User, which
 * supplies the last answer for the next line. loadSettings must come first, because paths, time
 * limit and messages depend on the settings.
 */
#include "chatbot/interpreter/bot.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <stdexcept>

#include "chatbot/interpreter/template_reader.h"
#include "chatbot/interpreter/xml_text.h"
#include "engine/core/log.h"
#include "engine/core/utf.h"

namespace Verbolt {

User::User(std::string id, const Bot& bot) : id(std::move(id)), bot_(&bot) {
  // The parameter has been moved from, so the check must look at the member.
  if (this->id.empty()) throw std::invalid_argument("The UserID cannot be empty");
  LoadDefaultPredicates();
}

void User::LoadDefaultPredicates() {
  // The copy replaces all predicates, including the topic, which is therefore set again
  // afterwards.
  Predicates = bot_->DefaultPredicates;
  Predicates.addSetting("topic", "*");
}

// The newest result is at the front; beyond LONGEST_HISTORY the oldest one is dropped.
void User::addResult(Result result) {
  Results.push_front(std::move(result));
  if (Results.size() > LONGEST_HISTORY) Results.pop_back();
}

// Settings

std::string ReadFile(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw std::runtime_error("There is no " + file.string());
  return {std::istreambuf_iterator<char>(in), {}};
}

void Bot::loadSettings() {
  constexpr std::pair<const char*, const char*> Defaults[] = {
      {"name", "Unknown"},
      {"botmaster", "Unknown"},
      {"master", "Unknown"},
      {"location", "Unknown"},
      {"author", "Unknown"},
      {"birthday", "Unknown"},
      {"birthplace", "Unknown"},
      {"website", "Unknown"},
      {"version", "1"},
      {"gender", "-1"},
      {"timeout", "2000"},
      {"timeoutmessage", "ERROR: The request has timed out."},
      {"closedmessage", "The bot takes no questions now."},
      {"strippattern", "[^0-9a-zA-Z]"},
      {"islogging", "False"},
      {"maxlogbuffersize", "64"},
      {"aimldirectory", "aiml"},
      {"configdirectory", "config"},
      {"logdirectory", "logs"},
      {"splittersfile", "Splitters.xml"},
      {"gendersubstitutionsfile", "GenderSubstitutions.xml"},
      {"person2substitutionsfile", "Person2Substitutions.xml"},
      {"personsubstitutionsfile", "PersonSubstitutions.xml"},
      {"substitutionsfile", "Substitutions.xml"},
      {"defaultpredicates", "DefaultPredicates.xml"}};
  // This path is fixed, since the setting "configdirectory" isn't known before the file is read.
  GlobalSettings.loadSettings(ReadFile(MyPath / "config" / "Settings.xml"));
  // Fills only the gaps, so values from Settings.xml win. The files below are found through these
  // settings, so this must come before them.
  for (const auto& [name, value] : Defaults)
    if (!GlobalSettings.containsSettingCalled(name)) GlobalSettings.addSetting(name, value);
  auto read = [&](const char* setting) {
    return ReadFile(Folder("configdirectory") / GlobalSettings.grabSetting(setting));
  };
  GenderSubstitutions.loadSettings(read("gendersubstitutionsfile"));
  Person2Substitutions.loadSettings(read("person2substitutionsfile"));
  PersonSubstitutions.loadSettings(read("personsubstitutionsfile"));
  Substitutions.loadSettings(read("substitutionsfile"));
  DefaultPredicates.loadSettings(read("defaultpredicates"));
  loadSplittersXml(read("splittersfile"));
  SetUpLog(Folder("logdirectory"));
}

void Bot::SetUpLog(const std::filesystem::path& folder) {
  const bool isLogging = engine::Utf::ToLower(GlobalSettings.grabSetting("islogging")) == "true";
  // An empty folder stands for no logging.
  log.folder = isLogging ? folder : std::filesystem::path();
  // atoi returns 0 for a text that is no number; then the log keeps its own buffer size.
  if (const int size = std::atoi(GlobalSettings.grabSetting("maxlogbuffersize").c_str()); size > 0)
    log.maxBufferSize = std::size_t(size);
}

void Bot::loadSplittersXml(const std::string& xml) {
  pugi::xml_document document;
  ParseXml(document, xml);
  std::vector<std::string> splitters;
  for (pugi::xml_node item : document.document_element().children("item")) {
    // An item counts only if "value" is its sole attribute.
    const pugi::xml_attribute value = item.first_attribute();
    if (std::string_view(value.name()) == "value" && !value.next_attribute())
      splitters.emplace_back(value.value());
  }
  // Without any splitter, a line could not be divided into sentences.
  if (splitters.empty()) splitters = {".", "!", "?", ";"};
  Splitters = std::move(splitters);
}

// Paths

std::string Bot::Normalized(std::string_view text, bool isUserInput) const {
  // Compiling the regular expression takes longer than the rest of this function, so it is cached.
  static thread_local std::string pattern;
  static thread_local std::regex stripped;
  std::string wanted = GlobalSettings.grabSetting("strippattern");
  if (wanted.empty()) wanted = "[^0-9a-zA-Z]";
  if (wanted != pattern) {
    // If the expression is malformed, this throws before `pattern` changes, so the next call tries
    // to compile it again instead of using a stale one.
    stripped = std::regex(wanted);
    pattern = wanted;
  }
  return Normalize(Substitutions, stripped, text, !isUserInput);
}

std::string Bot::generatePath(std::string_view pattern, std::string_view that,
                              std::string_view topic, bool isUserInput) const {
  std::string path = Normalized(pattern, isUserInput);
  // An empty path tells the callers that nothing is left to search for: Chat skips the sentence,
  // and AIMLLoader rejects the category.
  if (path.empty()) return {};
  auto add = [&](std::string_view marker, std::string part) {
    // A part that is empty or longer than MaxThatSize becomes "*", so each path has all three
    // parts.
    if (part.empty() || part.size() > MaxThatSize) part = "*";
    path.append(" ").append(marker).append(" ").append(part);
  };
  add(ThatMarker, Normalized(that, isUserInput));
  add(TopicMarker, Normalized(topic, isUserInput));
  return path;
}

// Answers

Result Bot::Chat(std::string_view input, User& user) const {
  constexpr int UsualTimeout = 2000;
  // A timeout that is missing, zero, negative or no number becomes 2000.
  const int timeout = std::atoi(GlobalSettings.grabSetting("timeout").c_str());
  Request request(timeout > 0 ? timeout : UsualTimeout);
  return Chat(input.substr(0, LONGEST_REQUEST), user, request);
}

// All sentences of the line share one Request, and so one time limit.
Result Bot::Chat(std::string_view input, User& user, Request& request) const {
  Result result;
  // A closed bot gets no input sentences, so the loop below does nothing and the closed message is
  // the whole answer.
  if (!isAcceptingUserInput)
    result.OutputSentences.push_back(GlobalSettings.grabSetting("closedmessage"));
  if (isAcceptingUserInput) result.InputSentences = SplitIntoSentences(Splitters, input);
  if (result.InputSentences.size() > MOST_SENTENCES) result.InputSentences.resize(MOST_SENTENCES);
  // Read once, so every sentence is matched with the answer to the previous line. The topic is
  // asked for again each time, since a template may change it.
  const std::string that = user.getLastBotOutput();
  for (const std::string& sentence : result.InputSentences) {
    SubQuery query{.FullPath = generatePath(sentence, that, user.Topic(), true)};
    if (query.FullPath.empty()) continue;
    result.NormalizedPaths.push_back(query.FullPath);
    log.writeToLog("normalized path: " + query.FullPath);
    RuleGraph.evaluate(query, request);
    if (query.Template.empty()) continue;
    const Request::Answering answering(request, query.Template, query.Words());
    // A template that fails costs only its own sentence; the others are still answered.
    try {
      const std::string said = TemplateReader(*this, user, query, request).Read(query.Template);
      // A template may yield only blanks, for example if it just stores something. It then adds no
      // sentence.
      if (!Trimmed(said).empty()) result.OutputSentences.push_back(said);
    } catch (const std::exception& error) {
      log.writeToLog(engine::Join("A template failed for the input: ", input,
                                  " with the template: \"", query.Template, '"'));
      // The player's words are private, so they are never written to the game's log.
      engine::Log::Warning("A rule of the talk can't be read (", error.what(),
                           "): ", query.Template);
    }
  }
  result.hasTimedOut = request.IsOver();
  if (result.hasTimedOut)
    log.writeToLog(
        engine::Join("Request timed out. User: ", user.id, " raw input: \"", input, '"'));
  else if (result.OutputSentences.empty())
    log.writeToLog(
        engine::Join("No answer found for the input: ", input, " from the user ", user.id));
  // After a timeout, sentences that were already answered are dropped in favour of the message.
  result.Output = result.hasTimedOut ? GlobalSettings.grabSetting("timeoutmessage")
                                     : Joined(result.OutputSentences);
  // Stored even if there was no answer, so the front of Results belongs to the latest line.
  user.addResult(result);
  return result;
}

std::string Bot::Joined(const std::vector<std::string>& sentences) const {
  std::string joined;
  for (const std::string& sentence : sentences) {
    for (std::string_view word : WordsOf(sentence))
      joined.append(joined.empty() ? "" : " ").append(word);
    // With the splitters "." and "?", the sentences "Hi there" and "Who are you?" become "Hi
    // there. Who are you?": only the first one lacks an end.
    const bool ends = std::ranges::any_of(
        Splitters, [&](const std::string& splitter) { return joined.ends_with(splitter); });
    if (!ends) joined += '.';
  }
  return joined;
}

}  // namespace Verbolt
