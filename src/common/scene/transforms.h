// Searches in the tree of objects, in addition to Object::Find.
#pragma once

#include "engine/core/object.h"

/// Returns the object and its descendants that have the name, in tree order.
std::vector<engine::Object*> FindChildrenRecursively(engine::Object& t, std::string_view name);
std::vector<engine::Object*> FindChildrenContainingRecursively(engine::Object& t,
                                                               std::string_view partOfName);
/// Returns the object or its nearest ancestor that has the name, or null.
engine::Object* FindParentRecursively(engine::Object& t, std::string_view name);
