/*
 * Searches the object tree by name. Both downward searches share one recursive collector and
 * differ in the test they pass to it; the upward search follows the parents.
 */
#include "common/scene/transforms.h"

using engine::Object;

namespace {
template <class Fits>
void Collect(Object& object, const Fits& fits, std::vector<Object*>& found) {
  // Adding the object before its children gives the tree order, with `object` itself included.
  if (fits(object.Name())) found.push_back(&object);
  for (Object* child : object.Children()) Collect(*child, fits, found);
}
}  // namespace

std::vector<Object*> FindChildrenRecursively(Object& t, std::string_view name) {
  std::vector<Object*> found;
  Collect(
      t, [&](const std::string& candidate) { return candidate == name; }, found);
  return found;
}

std::vector<Object*> FindChildrenContainingRecursively(Object& t, std::string_view partOfName) {
  std::vector<Object*> found;
  // An empty `partOfName` is found in any name, so it matches the whole tree.
  Collect(
      t, [&](const std::string& candidate) { return candidate.find(partOfName) != candidate.npos; },
      found);
  return found;
}

Object* FindParentRecursively(Object& t, std::string_view name) {
  Object* object = &t;
  while (object && object->Name() != name) object = object->Parent();
  return object;
}
