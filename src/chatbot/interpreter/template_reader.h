#pragma once

#include <pugixml.hpp>

#include "chatbot/interpreter/bot.h"

namespace Verbolt {

/// Turns the template of a matched rule into its answer. Names of elements may be in any case.
class TemplateReader {
 public:
  TemplateReader(const Bot& bot, User& user, const SubQuery& query, Request& request)
      : bot(bot), user(user), query(query), request_(request) {}

  /// Evaluates the XML source of a rule's <template> and returns the text of the answer. Throws
  /// std::runtime_error if the source is no XML.
  std::string Read(std::string_view source);
  std::string ReadChildren(pugi::xml_node node);
  /// Returns the text for an element whose children gave `text`, by a custom handler if the bot has
  /// one for the lower-case `tag`.
  std::string Handle(std::string_view tag, pugi::xml_node node, std::string text);
  /// Returns the text for an element whose children gave `text`, by the built-in handler for the
  /// lower-case `tag`, even if there is a custom one. An unknown tag gives `text`.
  std::string BuiltIn(std::string_view tag, pugi::xml_node node, std::string text);
  /// Returns the rules' answer to `text`, for a redirection such as <srai>. If redirections nest
  /// too deeply or the text is too long, it ends the request and returns an empty text.
  std::string Ask(std::string_view text);

  const Bot& bot;
  User& user;
  const SubQuery& query;

 private:
  std::string ReadNode(pugi::xml_node node);
  Request& request_;
};

}  // namespace Verbolt
