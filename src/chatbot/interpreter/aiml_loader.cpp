/*
 * Expands AIML categories into plain patterns, collects them in a tree of words, and writes that
 * tree as lines of text. For each category, ReadCategory combines every expanded pattern with
 * every expanded <that>, lets the bot build a path from them and the topic, and adds the path to
 * the tree. Nodes settle which of two rules with the same path stays.
 */
#include "chatbot/interpreter/aiml_loader.h"

#include <algorithm>
#include <stdexcept>

#include "chatbot/interpreter/xml_text.h"
#include "engine/core/utf.h"

namespace Verbolt {

namespace {
// One expansion of a pattern, with the number of "^" that the pattern had.
struct Pattern {
  std::string words;
  int looseness = 0;
};

/// Expands the alternatives "A|B" and the optional words "^" of a pattern. Returns a pattern for
/// each combination.
std::vector<Pattern> Expand(std::string_view pattern) {
  // Starts with one empty pattern, so that the first word has something to extend.
  std::vector<Pattern> expanded{{}};
  for (std::string_view word : WordsOf(pattern)) {
    std::vector<Pattern> longer;
    auto add = [&](std::string_view next, int looseness) {
      for (const Pattern& begin : expanded)
        longer.push_back({next.empty()          ? begin.words
                          : begin.words.empty() ? std::string(next)
                                                : begin.words + " " + std::string(next),
                          begin.looseness + looseness});
    };
    // Each "^" doubles the patterns: "^ SHEEP|LAMB ^" grows from 2 to 4 to 8, all with looseness
    // 2. The variant without a word counts as loose, too.
    if (word == "^") {
      add("", 1);
      add("*", 1);
    } else {
      // After the last alternative, find returns npos; substr then takes the rest of the word, and
      // the loop ends.
      for (std::size_t from = 0, to = 0; to != word.npos; from = to + 1) {
        to = word.find('|', from);
        add(word.substr(from, to - from), 0);
      }
    }
    expanded = std::move(longer);
  }
  return expanded;
}

/// Replaces line breaks and repeated blanks by single blanks.
std::string OnOneLine(const std::string& text) {
  std::string line;
  for (std::string_view word : WordsOf(text)) line.append(line.empty() ? "" : " ").append(word);
  return line;
}
}  // namespace

void Node::addCategory(const std::vector<std::string_view>& words, const std::string& answer,
                       int looseness) {
  Node* node = this;
  for (std::string_view word : words) {
    // Keys are upper case, so patterns that differ only in case share a node.
    const std::string key = engine::Utf::ToUpper(word);
    auto child = std::ranges::find(node->children_, key, &decltype(children_)::value_type::first);
    if (child == node->children_.end())
      child = node->children_.insert(child, {key, std::make_unique<Node>()});
    node = child->second.get();
  }
  // The path already has a rule. If that one has looseness 0 and the new one 1, it stays; in the
  // opposite case the lines below replace it. With equal looseness, nothing could decide between
  // different answers.
  if (!node->template_.empty()) {
    if (node->looseness_ < looseness || node->template_ == answer) return;
    if (node->looseness_ == looseness) throw std::runtime_error("another one has the same pattern");
  }
  node->template_ = answer;
  node->looseness_ = looseness;
}

// Writes three lines for each node: its whole path, its template or an empty line, and "1" if it
// has children. A node comes before its children. This format is why a template must not contain
// line breaks.
void Node::SaveIntoStream(std::ostream& out, const std::string& key) const {
  out << key << '\n' << template_ << '\n' << (children_.empty() ? "" : "1") << '\n';
  for (const auto& [word, child] : children_)
    child->SaveIntoStream(out, key.empty() ? word : key + ' ' + word);
}

void AIMLLoader::loadAIML(const std::string& xml) {
  pugi::xml_document document;
  ParseXml(document, xml);
  for (pugi::xml_node node : document.document_element().children()) {
    if (std::string_view(node.name()) == "category") ReadCategory(node, "*");
    if (std::string_view(node.name()) != "topic") continue;
    // A topic without a name counts as "*", like a category outside of any topic.
    const std::string topic = node.attribute("name").as_string("*");
    for (pugi::xml_node category : node.children("category")) ReadCategory(category, topic);
  }
}

void AIMLLoader::ReadCategory(pugi::xml_node category, const std::string& topic) {
  ++count_;
  const std::string answer = OnOneLine(SourceOf(category.child("template")));
  // Puts the text of the category's first pattern before the message, so that the author of the
  // rules can find it.
  auto fail = [&](const std::string& what) {
    throw std::runtime_error(std::string(category.child("pattern").text().get()) + ": " + what);
  };
  if (answer.empty() || !category.child("pattern"))
    fail("a category needs a pattern and a template");
  std::vector<Pattern> thats;
  for (pugi::xml_node that : category.children("that"))
    std::ranges::move(Expand(that.text().get()), std::back_inserter(thats));
  // A category without <that> doesn't depend on the bot's last answer.
  if (thats.empty()) thats = {{"*"}};
  for (pugi::xml_node pattern : category.children("pattern"))
    for (const Pattern& way : Expand(pattern.text().get()))
      for (const Pattern& that : thats) {
        const std::string path = bot_.generatePath(way.words, that.words, topic, false);
        if (path.empty()) fail("the pattern is empty");
        try {
          // The "^" of both parts count: one in the pattern and one in <that> make a looseness of
          // 2.
          root_.addCategory(WordsOf(path), answer, way.looseness + that.looseness);
        } catch (const std::runtime_error& error) {
          fail(way.words + ": " + error.what());
        }
      }
}

}  // namespace Verbolt
