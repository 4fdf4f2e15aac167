#pragma once

#include <pugixml.hpp>

#include "chatbot/interpreter/bot.h"

namespace Verbolt {

/// Says what a template says. Each element is a function in template_reader.cpp.
class TemplateReader {
 public:
  TemplateReader(const Bot& bot, User& user, const SubQuery& query, Request& request)
      : bot(bot), user(user), query(query), request_(request) {}

  /// Throws std::runtime_error if it is no XML.
  std::string Read(std::string_view source);
  std::string ReadChildren(pugi::xml_node node);
  /// The answer to that, as if the player had said it.
  std::string Ask(std::string_view text);

  const Bot& bot;
  User& user;
  const SubQuery& query;

 private:
  std::string ReadNode(pugi::xml_node node);
  Request& request_;
};

}  // namespace Verbolt
