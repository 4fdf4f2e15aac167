// Turns template text into objects; templates and scenes share it.
#pragma once

#include <deque>
#include <pugixml.hpp>

#include "engine/core/object.h"

namespace engine {

/// Reads one <object> element and all in it. The tree is not active yet, and its references
/// are linked by the context's LinkAll.
Object& ReadObject(const pugi::xml_node& node, Object* parent, bool prototype, ReadContext& from);
/// Reads a component's fields from the attributes and child elements of its XML element.
void ReadComponent(const pugi::xml_node& node, Component& component, ReadContext& from);

/// Reads the objects of all files in a folder, and puts each below the parent it names. They are
/// not active yet.
class FolderReader {
 public:
  FolderReader(std::string_view folder, bool prototypes);
  /// The folder's objects that have no parent, sorted by their XML attribute "order". Empty if the
  /// folder doesn't exist.
  const std::vector<Object*>& Roots() const { return roots_; }
  /// Resolves the references in the objects that were read. Returns the number of errors in the
  /// folder's files.
  int Link();

 private:
  std::deque<std::string> sources_;  // the XML files' texts, which `contexts_` point into
  std::deque<ReadContext> contexts_;
  std::vector<Object*> roots_;
};

/// Binds each empty reference field in the tree to the descendant that has the field's name, and
/// reports required fields that stay empty.
void BindFields(Object& tree, ReadContext& from);

}  // namespace engine
