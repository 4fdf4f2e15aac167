/*
 * Evaluates a rule's template as a tree, from the inside out. Read parses the source, ReadChildren
 * joins the output of the nodes in document order, and ReadNode passes an element with its
 * children's text through Handle to a custom handler or to the table Tags. Handlers draw on the
 * wildcard matches in the query, the user's predicates and results, and the bot's settings; some
 * change the user's state on the way. Ask sends text back to the bot under the same request, so
 * one deadline and one limit of depth cover the whole answer.
 */
#include "chatbot/interpreter/template_reader.h"

#include <algorithm>
#include <cctype>
#include <map>

#include "chatbot/interpreter/local_time.h"
#include "chatbot/interpreter/xml_text.h"
#include "engine/core/math.h"
#include "engine/core/utf.h"

namespace Verbolt {

namespace {
using pugi::xml_node;

/// Reads the attribute "index" of a rule's element, such as "2" or "2,1". Both numbers count
/// from 1.
struct Index {
  std::size_t first = 1, second = 1;
  // Without the attribute both numbers stay 1. "2,3" gives 2 and 3, and "2" leaves second at 1.
  // Text that is no number, zero and negative numbers are raised to 1, so that callers can
  // subtract 1.
  explicit Index(xml_node node) {
    const std::string index = node.attribute("index").value();
    if (index.empty()) return;
    const std::size_t comma = index.find(',');
    first = std::size_t(std::max(std::atoi(index.c_str()), 1));
    if (comma != index.npos)
      second = std::size_t(std::max(std::atoi(index.c_str() + comma + 1), 1));
  }
};

// An index beyond the wildcards that were matched gives an empty text.
std::string Star(const std::vector<std::string>& stars, xml_node node) {
  const std::size_t which = Index(node).first;
  return which <= stars.size() ? stars[which - 1] : std::string();
}

// The first number counts the user's lines back from the newest, the second counts sentences
// within that line: "2,1" reads the first sentence of Results[1]. The member pointer selects what
// the user typed or what the bot answered. Anything out of range gives an empty text.
std::string Said(const TemplateReader& reader, xml_node node,
                 std::vector<std::string> Result::*sentences) {
  const Index index(node);
  if (index.first > reader.user.Results.size()) return {};
  const auto& said = reader.user.Results[index.first - 1].*sentences;
  return index.second <= said.size() ? said[index.second - 1] : std::string();
}

// Next moves `rest` past the first character, which may take several bytes; all after it is put in
// lower case, so "hELLO" becomes "Hello".
std::string Capitalised(std::string_view text) {
  std::size_t rest = 0;
  std::string result;
  if (!text.empty())
    engine::Utf::Append(result, engine::Utf::ToUpper(engine::Utf::Next(text, rest)));
  return result + engine::Utf::ToLower(text.substr(rest));
}

std::string EachWordBegins(std::string_view text) {
  std::string result;
  for (std::string_view word : WordsOf(text))
    result.append(result.empty() ? "" : " ").append(Capitalised(word));
  return result;
}

// Copies what lies between the sentences unchanged, since SplitIntoSentences drops the
// punctuation. For "hi there. HOW are you?" the second sentence is found at 10, so ". " is copied
// from 8, then "How are you", and the "?" from 21 follows after the loop.
std::string EachSentenceBegins(const std::vector<std::string>& splitters, std::string_view text) {
  std::string result;
  std::size_t from = 0;
  for (const std::string& sentence : SplitIntoSentences(splitters, text)) {
    const std::size_t at = text.find(sentence, from);
    result.append(text.substr(from, at - from)).append(Capitalised(sentence));
    from = at + sentence.size();
  }
  return std::string(Trimmed(result.append(text.substr(from))));
}

/// Returns whether the value contains the pattern, in which "*" stands for any letters, digits and
/// blanks.
bool Contains(const std::string& value, std::string_view pattern) {
  // The match ignores case and may lie anywhere in the value. "*" needs at least one character, so
  // it doesn't fit a predicate that is unset, while an empty pattern fits every value.
  std::string expression;
  for (char c : pattern)
    if (c == '*')
      expression += "[\\sA-Z0-9]+";
    else if (c == ' ')
      expression += "\\s";
    else {
      // Escaped, so that a mark such as "." or "?" stands for itself and has no special meaning in
      // the expression.
      if (std::ispunct(static_cast<unsigned char>(c))) expression += '\\';
      expression += c;
    }
  return std::regex_search(value, std::regex(expression, std::regex::icase));
}

std::vector<xml_node> Choices(xml_node node) {
  std::vector<xml_node> choices;
  for (xml_node child : node)
    if (engine::Utf::ToLower(child.name()) == "li") choices.push_back(child);
  return choices;
}

// Handles three forms. With a value on the element itself, its whole content depends on one test.
// Otherwise the first fitting <li> is read, and the name to test comes from the element if it has
// one, or else from each <li>.
std::string Condition(TemplateReader& reader, xml_node node) {
  auto fits = [&](xml_node asked, xml_node named) {
    return Contains(reader.user.Predicates.grabSetting(named.attribute("name").value()),
                    asked.attribute("value").value());
  };
  if (node.attribute("value")) return fits(node, node) ? reader.ReadChildren(node) : std::string();
  for (xml_node choice : Choices(node)) {
    const xml_node named = node.attribute("name") ? node : choice;
    // An <li> without attributes fits without a test. It serves as the default, and choices after
    // it aren't reached.
    if (!choice.first_attribute() || fits(choice, named)) return reader.ReadChildren(choice);
  }
  return {};
}

/// Picks a choice at random. A choice comes again only when all others have been used.
std::string Random(TemplateReader& reader, xml_node node) {
  std::deque<std::size_t>& said = reader.user.said;
  struct Choice {
    xml_node node;
    std::size_t number;
    // When the choice was last said: a higher number is later, and 0 means never.
    std::ptrdiff_t saidAt;
  };
  std::vector<Choice> choices;
  for (xml_node choice : Choices(node)) {
    // Choices are recognised by a hash of their source, so equal ones in different rules share
    // their history.
    const std::size_t number = std::hash<std::string>()(SourceOf(choice));
    const auto last = std::find(said.rbegin(), said.rend(), number);
    // The distance from the old end gives the rank. If A and then B were said, A gets 1, B gets 2
    // and an unsaid C gets 0; sorting gives C, A, B, and only C can be drawn.
    choices.push_back({choice, number, said.rend() - last});
  }
  if (choices.empty()) return {};
  std::ranges::stable_sort(choices, {}, &Choice::saidAt);
  const auto fresh = std::ranges::count(choices, 0, &Choice::saidAt);
  // Draws among the unsaid choices, which sorting has put first. If there are none, the limit of 1
  // leaves the choice that was said longest ago.
  const Choice& choice = choices[std::size_t(engine::Random::Range(0, std::max(int(fresh), 1)))];
  // Remembered before the choice is read, because an <srai> in it may lead to another <random>
  // that uses the same history.
  said.push_back(choice.number);
  if (said.size() > User::LONGEST_MEMORY) said.pop_front();
  return reader.ReadChildren(choice.node);
}

using Tag = std::string (*)(TemplateReader&, xml_node, std::string text);

/// Returns the text inside a rule's element. An empty element stands for one that contains <star/>,
/// the words that a wildcard has matched.
std::string TextOrStar(std::string text, TemplateReader& reader, xml_node node) {
  // Goes through Handle, so that a custom "star" handler applies here too, and passes the node on
  // for its index. An element that has children with no output stays empty.
  return node.first_child() ? text : reader.Handle("star", node, {});
}

// The children have been read before this is called, so a <set> inside <think> still takes effect;
// only the output is dropped.
std::string Nothing(TemplateReader&, xml_node, std::string) { return {}; }

std::string Logged(TemplateReader& reader, std::string message) {
  reader.bot.log.writeToLog(std::move(message));
  return {};
}

// The keys must be in lower case, as ReadNode looks them up that way. `text` is the finished
// output of the children, except for "condition" and "random", which get an empty one and read
// their choice themselves.
const std::map<std::string, Tag, std::less<>> Tags{
    {"bot",
     [](auto& reader, auto node, auto) {
       return reader.bot.GlobalSettings.grabSetting(node.attribute("name").value());
     }},
    {"condition", [](auto& reader, auto node, auto) { return Condition(reader, node); }},
    {"date", [](auto&, auto, auto) { return LocalTime("%A, %B %d"); }},
    {"formal", [](auto&, auto, auto text) { return EachWordBegins(text); }},
    {"gender",
     [](auto& reader, auto node, auto text) {
       return Substitute(reader.bot.GenderSubstitutions, TextOrStar(text, reader, node));
     }},
    {"get",
     [](auto& reader, auto node, auto) {
       return reader.user.Predicates.grabSetting(node.attribute("name").value());
     }},
    {"id", [](auto& reader, auto, auto) { return reader.user.id; }},
    {"input",
     [](auto& reader, auto node, auto) { return Said(reader, node, &Result::InputSentences); }},
    {"lowercase", [](auto&, auto, auto text) { return engine::Utf::ToLower(text); }},
    {"person",
     [](auto& reader, auto node, auto text) {
       return Substitute(reader.bot.PersonSubstitutions, TextOrStar(text, reader, node));
     }},
    {"person2",
     [](auto& reader, auto node, auto text) {
       return Substitute(reader.bot.Person2Substitutions, TextOrStar(text, reader, node));
     }},
    {"random", [](auto& reader, auto node, auto) { return Random(reader, node); }},
    {"sentence",
     [](auto& reader, auto node, auto text) {
       return EachSentenceBegins(reader.bot.Splitters, TextOrStar(text, reader, node));
     }},
    {"set",
     [](auto& reader, auto node, auto text) {
       const std::string name = node.attribute("name").value();
       // Setting a blank text removes the predicate, so a later <get> gives an empty text.
       if (Trimmed(text).empty())
         reader.user.Predicates.removeSetting(name);
       else
         reader.user.Predicates.addSetting(name, text);
       // The value is also part of the answer, unless the rule wraps the element in <think>.
       return text;
     }},
    {"size", [](auto& reader, auto,
                auto) { return std::to_string(reader.bot.RuleGraph.CountTemplates()); }},
    {"sr",
     [](auto& reader, auto node, auto) { return reader.Ask(Star(reader.query.InputStar, node)); }},
    {"srai", [](auto& reader, auto, auto text) { return reader.Ask(text); }},
    {"star", [](auto& reader, auto node, auto) { return Star(reader.query.InputStar, node); }},
    {"that",
     [](auto& reader, auto node, auto) { return Said(reader, node, &Result::OutputSentences); }},
    {"thatstar", [](auto& reader, auto node, auto) { return Star(reader.query.ThatStar, node); }},
    {"think", Nothing},
    {"topicstar", [](auto& reader, auto node, auto) { return Star(reader.query.TopicStar, node); }},
    {"uppercase", [](auto&, auto, auto text) { return engine::Utf::ToUpper(text); }},
    {"version",
     [](auto& reader, auto, auto) { return reader.bot.GlobalSettings.grabSetting("version"); }},
    {"gossip",
     [](auto& reader, auto, auto text) {
       return Logged(reader, "GOSSIP from user: " + reader.user.id + ", '" + text + "'");
     }},
    // These elements would run programs or change the rules, so they have no effect.
    {"javascript", [](auto& reader, auto,
                      auto) { return Logged(reader, "The javascript tag is not supported"); }},
    {"learn", Nothing},
    {"system",
     [](auto& reader, auto, auto) { return Logged(reader, "The system tag is not supported"); }},
};
}  // namespace

// The root element is only a wrapper and isn't handled as a tag. Nodes are handles into
// `document`, so it has to live until the reading is done.
std::string TemplateReader::Read(std::string_view source) {
  pugi::xml_document document;
  ParseXml(document, source);
  return ReadChildren(document.document_element());
}

// Document order matters: a <get> sees what a <set> before it in the same template has stored.
std::string TemplateReader::ReadChildren(xml_node node) {
  std::string text;
  for (xml_node child : node) text += ReadNode(child);
  return text;
}

std::string TemplateReader::ReadNode(xml_node node) {
  // Once the request is over, each remaining node gives nothing, so the recursion ends quickly and
  // text collected earlier is kept.
  if (request_.IsOver()) return {};
  if (node.type() != pugi::node_element) return node.value();
  const std::string tag = engine::Utf::ToLower(node.name());
  // <condition> and <random> choose one of their children, and read only that one.
  const bool chooses = tag == "condition" || tag == "random";
  // Reading all children here would also carry out the <set> and <srai> elements in choices that
  // aren't taken.
  return Handle(tag, node, chooses ? std::string() : ReadChildren(node));
}

// The tag must be in lower case. A custom handler for "condition" or "random" gets an empty text
// too, and has to read the children itself.
std::string TemplateReader::Handle(std::string_view tag, xml_node node, std::string text) {
  const auto custom = bot.CustomTags.find(tag);
  return custom == bot.CustomTags.end() ? BuiltIn(tag, node, std::move(text))
                                        : custom->second(*this, node, std::move(text));
}

std::string TemplateReader::BuiltIn(std::string_view tag, xml_node node, std::string text) {
  const auto handler = Tags.find(tag);
  // An unknown element is transparent: its tags vanish and the output of its children stays.
  return handler == Tags.end() ? text : handler->second(*this, node, std::move(text));
}

std::string TemplateReader::Ask(std::string_view text) {
  // Exactly 50 open rules or 1000 bytes still pass. Beyond that, End stops the whole answer and
  // not just this branch, since rules that circle or let their text grow would go on from the next
  // element.
  if (request_.Depth() > Request::MOST_REDIRECTIONS || text.size() > Bot::LONGEST_REQUEST) {
    request_.End();
    return {};
  }
  // Passing on the same request keeps the deadline and the stack of open rules; a new one would
  // start both afresh at each redirection.
  return bot.Chat(text, user, request_).Output;
}

}  // namespace Verbolt
