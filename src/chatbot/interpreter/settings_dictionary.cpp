/*
 * Keeps named texts under upper-case keys and converts them from and to XML. Each access by name
 * goes through ToUpper, so the stored keys must be in upper case as well; Substitute in
 * normalize.cpp also relies on that.
 */
#include "chatbot/interpreter/settings_dictionary.h"

#include <pugixml.hpp>
#include <sstream>

#include "chatbot/interpreter/xml_text.h"
#include "engine/core/utf.h"

namespace Verbolt {

using engine::Utf::ToUpper;

void SettingsDictionary::addSetting(std::string_view name, std::string value) {
  if (name.empty()) return;
  const std::string key = ToUpper(name);
  // Erasing first moves a repeated name to the end of the order, whereas updateSetting leaves it
  // in its place.
  items_.erase(key);
  items_[key] = std::move(value);
}

void SettingsDictionary::updateSetting(std::string_view name, std::string value) {
  if (const auto item = items_.find(ToUpper(name)); item != items_.end())
    item->second = std::move(value);
}

void SettingsDictionary::removeSetting(std::string_view name) { items_.erase(ToUpper(name)); }

std::string SettingsDictionary::grabSetting(std::string_view name) const {
  const auto item = items_.find(ToUpper(name));
  // A missing setting and an empty one look the same here; containsSettingCalled tells them apart.
  return item == items_.end() ? std::string() : item->second;
}

bool SettingsDictionary::containsSettingCalled(std::string_view name) const {
  return items_.contains(ToUpper(name));
}

void SettingsDictionary::loadSettings(const std::string& xml) {
  pugi::xml_document document;
  // Parsing comes before clearing, so that the old settings survive if it throws.
  ParseXml(document, xml);
  clearSettings();
  for (pugi::xml_node item : document.document_element().children("item")) {
    // Only items with exactly the attributes name and value, in this order, are taken. Missing
    // attributes are null handles with empty names, so such items are skipped.
    const pugi::xml_attribute name = item.first_attribute(), value = name.next_attribute();
    if (std::string_view(name.name()) == "name" && std::string_view(value.name()) == "value" &&
        !value.next_attribute())
      addSetting(name.value(), value.value());
  }
}

std::string SettingsDictionary::DictionaryAsXML() const {
  pugi::xml_document document;
  pugi::xml_node declaration = document.append_child(pugi::node_declaration);
  declaration.append_attribute("version") = "1.0";
  declaration.append_attribute("encoding") = "UTF-8";
  pugi::xml_node root = document.append_child("root");
  // Names come out in upper case, whatever their spelling was when they were added.
  for (const auto& [name, value] : items_) {
    pugi::xml_node item = root.append_child("item");
    item.append_attribute("name") = name.c_str();
    item.append_attribute("value") = value.c_str();
  }
  std::ostringstream out;
  document.save(out, "  ");
  return std::move(out).str();
}

}  // namespace Verbolt
