// Turns template text into objects; templates and scenes share it.
#pragma once

#include <pugixml.hpp>

#include "engine/core/object.h"

namespace engine {

/// Reads one <object> element and all in it. The tree is not active yet, and its references
/// are linked by the context's LinkAll.
Object& ReadObject(const pugi::xml_node& node, Object* parent, bool prototype, ReadContext& from);
/// Reads the attributes and elements of a component's own element.
void ReadComponent(const pugi::xml_node& node, Component& component, ReadContext& from);
/// Binds empty references to the children of their names, and reports required ones that stay
/// empty.
void BindFields(Object& tree, ReadContext& from);

}  // namespace engine
