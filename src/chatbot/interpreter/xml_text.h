#pragma once

#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Verbolt {

/// Parses the text into `document`, keeping the blanks between elements. Throws std::runtime_error
/// if it is no XML.
inline void ParseXml(pugi::xml_document& document, std::string_view text) {
  constexpr unsigned Blanks = pugi::parse_default | pugi::parse_ws_pcdata;
  if (const auto result = document.load_buffer(text.data(), text.size(), Blanks); !result)
    throw std::runtime_error(std::string(result.description()) + " at " +
                             std::to_string(result.offset));
}

inline std::string SourceOf(pugi::xml_node node) {
  std::ostringstream out;
  node.print(out, "", pugi::format_raw);
  return std::move(out).str();
}

}  // namespace Verbolt
