// The definitions of the search templates that object.h declares.
#pragma once

#include "engine/core/object.h"

namespace engine {

namespace detail {

/// Returns a new id for a class or interface (role) that is searched for.
int NextRole();
template <class T>
inline const int RoleOf = NextRole();
const std::vector<Component*>& LiveOf(const Type& type);

}  // namespace detail

/// Casts a component to T, or returns null. It is cheaper than dynamic_cast, because the answer is
/// cached for the component's class.
template <class T>
T* As(const Component* component) {
  auto* c = const_cast<Component*>(component);
  if (!c) return nullptr;
  if constexpr (std::is_same_v<T, Component>) return c;
  std::int32_t& offset = c->GetType().RoleOffset(detail::RoleOf<T>);
  if (offset == Type::UnknownRole) {
    T* found = dynamic_cast<T*>(c);
    offset =
        found
            ? static_cast<std::int32_t>(reinterpret_cast<char*>(found) - reinterpret_cast<char*>(c))
            : Type::NoRole;
  }
  if (offset == Type::NoRole) return nullptr;
  return reinterpret_cast<T*>(reinterpret_cast<char*>(c) + offset);
}

template <class T>
T* Object::Get() const {
  for (const auto& component : components_)
    if (Findable(*component))
      if (T* found = As<T>(component.get())) return found;
  return nullptr;
}

template <class T>
T* Object::GetInParents(Search search) const {
  for (const Object* object = this; object; object = object->parent_)
    if (search == Search::All || object->active_ || object->prototype_)
      if (T* found = object->Get<T>()) return found;
  return nullptr;
}

template <class Visit>
bool Object::Walk(Search search, const Visit& visit) const {
  if (search == Search::Active && !(prototype_ ? activeSelf_ : active_)) return false;
  if (visit(*this)) return true;
  for (const Object* child : LivingChildren())
    if (child->Walk(search, visit)) return true;
  return false;
}

template <class T>
T* Object::GetInChildren(Search search) const {
  T* found = nullptr;
  Walk(search, [&](const Object& object) { return (found = object.Get<T>()) != nullptr; });
  return found;
}

template <class T>
std::vector<T*> Object::GetAll() const {
  std::vector<T*> all;
  for (const auto& component : components_)
    if (Findable(*component))
      if (T* found = As<T>(component.get())) all.push_back(found);
  return all;
}

template <class T>
std::vector<T*> Object::GetAllInChildren(Search search) const {
  std::vector<T*> all;
  Walk(search, [&](const Object& object) {
    for (T* component : object.GetAll<T>()) all.push_back(component);
    return false;
  });
  return all;
}

namespace detail {
/// The component classes that may be a T: for a described class, itself and its subclasses; for an
/// interface, all classes.
template <class T>
const std::vector<const Type*>& TypesOf() {
  if constexpr (requires { requires std::is_same_v<typename T::DescribedType, T>; }) {
    static const Type& base = Type::Of<T>();
    static std::vector<const Type*> types;
    static std::size_t checked = 0;  // entries of Type::All() checked so far
    for (; checked < Type::All().size(); ++checked)
      if (Type::All()[checked]->Is(base)) types.push_back(Type::All()[checked]);
    return types;
  } else {
    return Type::All();
  }
}

/// Calls `visit` for each living T whose object is active, until it returns true.
template <class T, class Visit>
void ForEachLive(const Visit& visit) {
  const auto& types = TypesOf<T>();
  for (std::size_t t = 0; t < types.size(); ++t) {
    const auto& live = LiveOf(*types[t]);
    if (live.empty() || !As<T>(live.front())) continue;
    for (std::size_t i = 0; i < live.size(); ++i)
      if (live[i]->Alive() && live[i]->Owner().Active() && visit(*As<T>(live[i]))) return;
  }
}
}  // namespace detail

template <class T>
T* FindFirst() {
  T* found = nullptr;
  detail::ForEachLive<T>([&](T& component) { return (found = &component) != nullptr; });
  return found;
}

template <class T>
std::vector<T*> FindAll() {
  std::vector<T*> all;
  detail::ForEachLive<T>([&](T& component) {
    all.push_back(&component);
    return false;
  });
  return all;
}

template <class T>
T* Value<Ref<T>>::OnObject(Object& object) {
  if constexpr (std::is_same_v<T, Object>)
    return &object;
  else
    return object.Get<T>();
}

}  // namespace engine
