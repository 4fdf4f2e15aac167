// Searches in the tree of objects, besides Object::Find for the first below with a name.
#pragma once

#include "engine/core/object.h"

/// The object itself and all below it with the name, in the order of the tree.
std::vector<engine::Object*> FindChildrenRecursively(engine::Object& t, std::string_view name);
std::vector<engine::Object*> FindChildrenContainingRecursively(engine::Object& t,
                                                               std::string_view partOfName);
/// The object itself or the nearest above it with the name; none if there is none.
engine::Object* FindParentRecursively(engine::Object& t, std::string_view name);
