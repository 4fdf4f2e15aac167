/*
 * Holds the process-wide table of component classes. A registration only queues a class id with
 * the function that builds its Type. The next lookup or listing empties that queue through
 * Complete, and Add stores each Type and indexes it by id and by name. Building a class asks
 * Type::Of for its base, so a base is in the table before the classes derived from it.
 */
#include "engine/core/type.h"

#include <cxxabi.h>

#include <cstdlib>
#include <deque>
#include <map>
#include <unordered_map>

#include "engine/core/object.h"

namespace engine {

namespace {
struct Registry {
  /// The registered classes for which no Type has been created yet, each with the function that
  /// does so.
  std::vector<std::pair<std::type_index, Type (*)()>> waiting;
  std::unordered_map<std::type_index, const Type*> byId;
  // A deque, because growing at the end leaves its elements in place: the maps, the list and each
  // `base` pointer point into it.
  std::deque<Type> types;
  std::vector<const Type*> list;
  std::map<std::string, const Type*, std::less<>>
      byName;  // null if several classes share the short name
};
Registry& TheRegistry() {
  // Created on first call, since registrations run during static initialization, whose order
  // across .cpp files is not fixed.
  static Registry registry;
  return registry;
}

const Type& Add(Type type) {
  auto& registry = TheRegistry();
  const Type& added = registry.types.emplace_back(std::move(type));
  registry.list.push_back(&added);
  registry.byId[added.id] = &added;
  registry.byName[added.fullName] = &added;
  if (added.fullName != added.shortName) {
    auto [entry, isNew] = registry.byName.emplace(added.shortName, &added);
    // With "States.Menu" and "Shop.Menu", "Menu" becomes null and stays so for a third. A class
    // without a namespace keeps the name, as it is its full name.
    if (!isNew && entry->second && entry->second->fullName != added.shortName)
      entry->second = nullptr;
  }
  return added;
}

/// Returns the registry after describing all classes that were registered since the last call.
Registry& Complete() {
  auto& registry = TheRegistry();
  // The queue is taken out first because make() can come back here through Type::Of for its base.
  // That inner call builds the base itself, and the id check then skips it in this loop.
  for (auto& [id, make] : std::exchange(registry.waiting, {}))
    if (!registry.byId.contains(id)) Add(make());
  return registry;
}
}  // namespace

TypeRegistration::TypeRegistration(const std::type_info& id, Type (*make)()) {
  TheRegistry().waiting.emplace_back(id, make);
}

const Type& Type::Of(const std::type_info& id, Type (*make)()) {
  const auto& known = Complete().byId;
  if (auto found = known.find(id); found != known.end()) return *found->second;
  if (make) return Add(make());
  throw std::logic_error(DottedName(id) + " needs a REGISTER_COMPONENT in its .cpp");
}

std::string DottedName(const std::type_info& type) {
  int status = 0;
  char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string name = readable ? readable : type.name();
  // The demangled text is allocated with malloc and belongs to the caller; freeing null after a
  // failure does nothing.
  std::free(readable);
  for (auto at = name.find("::"); at != name.npos; at = name.find("::", at))
    name.replace(at, 2, ".");
  return name;
}

const Type* Type::Find(std::string_view name) {
  const auto& names = Complete().byName;
  auto found = names.find(name);
  return found == names.end() ? nullptr : found->second;
}

const std::vector<const Type*>& Type::All() { return Complete().list; }

bool Type::Is(const Type& other) const {
  for (const Type* type = this; type; type = type->base)
    if (type == &other) return true;
  return false;
}

const Field* Type::FindField(std::string_view name) const {
  // The first match wins, so a class's own field hides an inherited one of the same name.
  for (const auto& field : fields)
    if (field.name == name) return &field;
  return nullptr;
}

const Operation* Type::FindOperation(std::string_view name) const {
  for (const auto& operation : operations)
    if (operation.name == name) return &operation;
  return nullptr;
}

}  // namespace engine
