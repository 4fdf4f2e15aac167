#include "engine/core/type.h"

#include <cxxabi.h>

#include <cstdlib>
#include <deque>
#include <map>

#include "engine/core/object.h"

namespace engine {

namespace {
struct Registry {
  std::deque<Type> types;
  std::vector<const Type*> list;
  std::map<std::string, const Type*, std::less<>> byName;  // none: several share the short name
};
Registry& TheRegistry() {
  static Registry registry;
  return registry;
}
}  // namespace

std::string DottedName(const std::type_info& type) {
  int status = 0;
  char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string name = readable ? readable : type.name();
  std::free(readable);
  for (auto at = name.find("::"); at != name.npos; at = name.find("::", at))
    name.replace(at, 2, ".");
  return name;
}

const Type& Type::Add(Type type) {
  auto& registry = TheRegistry();
  const Type& added = registry.types.emplace_back(std::move(type));
  registry.list.push_back(&added);
  registry.byName[added.fullName] = &added;
  if (added.fullName != added.shortName) {
    auto [place, isNew] = registry.byName.emplace(added.shortName, &added);
    if (!isNew && place->second && place->second->fullName != added.shortName)
      place->second = nullptr;
  }
  return added;
}

const Type* Type::Find(std::string_view name) {
  auto& names = TheRegistry().byName;
  auto found = names.find(name);
  return found == names.end() ? nullptr : found->second;
}

const std::vector<const Type*>& Type::All() { return TheRegistry().list; }

bool Type::Is(const Type& other) const {
  for (const Type* type = this; type; type = type->base)
    if (type == &other) return true;
  return false;
}

const Field* Type::FindField(std::string_view name) const {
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
