// Reflection: what the running game knows of its component classes.
//
// A component class describes its fields in its header and registers itself in its own .cpp:
//
//   REGISTER_COMPONENT(Chest)
//
// From then on templates, scenes and messages can name it; no list is edited anywhere. What is
// known of a class is built in that .cpp alone: this is what keeps headers cheap to include.
// Classes that a .cpp has for itself, and abstract ones, needn't be registered.
#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/core/describe.h"
#include "engine/core/values.h"

namespace engine {

/// One described field, reached through a component whose class is only known at run time.
struct Field {
  std::string_view name;
  bool required;
  bool isReference;
  /// Reads the field from a nested XML element. It is null unless the field holds records.
  void (*readElement)(Component&, const pugi::xml_node&, ReadContext& from);
  /// Reads the field from the text of a template's attribute.
  void (*read)(Component&, std::string_view text, ReadContext& from);
  std::string (*print)(const Component&);
  const std::type_info* type;  // the type of the field's value
  const void* (*at)(const Component&);
  /// Assigns `*value`, which must have the field's type, to this field of `to`.
  void (*copy)(Component& to, const void* value);
  /// After a copy, redirects references to the copied objects. It is null if the field can't hold
  /// references.
  void (*relink)(Component&, const CopyMap&);
  bool (*empty)(const Component&);
  /// If this field of the component is an empty reference, points it at the given object or at a
  /// component of that object. Returns true if the field then refers to something.
  bool (*bind)(Component&, Object&);
  /// How many numbers the value is made of: 1 for a number or a bool, up to 4 for vectors and
  /// colours, 0 for all else. Whole numbers are rounded when they are set.
  int numbers;
  void (*getNumbers)(const Component&, float* out);
  void (*setNumbers)(Component&, const float* from);
};

class Type {
 public:
  enum Hook : unsigned { PhysicsStep = 1, Frame = 2, LateFrame = 4, Gui = 8 };
  /// The bit in `hooks` that is set if the class overrides OnMoved.
  static constexpr unsigned Moved = 16;

  std::string fullName;   // the class name with its namespaces: "States.PauseState"
  std::string shortName;  // the class name without its namespaces: "PauseState"
  const Type* base = nullptr;
  std::vector<Field> fields;  // the class's own described fields, then the inherited ones
  std::vector<Operation> operations;
  unsigned hooks = 0;  // a mask of the callbacks that the class overrides: Hook bits and Moved
  std::type_index id = typeid(void);
  std::unique_ptr<Component> (*create)() = nullptr;  // makes an instance; null if it is abstract

  /// The Type of a component class. Throws if the class is described in a header but is neither
  /// registered nor a base of one that is.
  template <class T>
  static const Type& Of() {
    static_assert(std::is_same_v<typename T::DescribedType, T>,
                  "the class has no DESCRIBE of its own");
    if constexpr (T::DescribedInHeader) {
      static const Type& type = Of(typeid(T));
      return type;
    } else {
      static const Type& type = Of(typeid(T), &Make<T>);
      return type;
    }
  }
  /// Finds a class by its short or full name. Returns null if there is none, or if the short name
  /// is ambiguous.
  static const Type* Find(std::string_view name);
  static const std::vector<const Type*>& All();

  /// True if this class is `other` or is derived from it.
  bool Is(const Type& other) const;
  const Field* FindField(std::string_view name) const;
  const Operation* FindOperation(std::string_view name) const;
  /// The cached byte offset, within this class, of the base class or interface with the index
  /// `role`. Searches for components by type use it.
  std::int32_t& RoleOffset(std::size_t role) const {
    if (role >= roles_.size()) roles_.resize(role + 1, UnknownRole);
    return roles_[role];
  }
  static constexpr std::int32_t UnknownRole = INT32_MIN, NoRole = INT32_MIN + 1;

 private:
  friend class Component;
  friend class Object;
  friend struct Lifecycle;
  friend struct TypeRegistration;
  template <class T>
  static Type Make();
  /// Returns the Type of the class `id`. If it is unknown, `make` builds it; without `make` that
  /// throws.
  static const Type& Of(const std::type_info& id, Type (*make)() = nullptr);

  mutable std::vector<Component*> live_;     // the live components of exactly this class
  mutable std::vector<std::int32_t> roles_;  // the byte offsets that RoleOffset caches, by role
};

/// The dotted name of a C++ type: "Common.Managers.Manager".
std::string DottedName(const std::type_info& type);

/// Registers a component class. Its Type is built on first use.
struct TypeRegistration {
  template <class T>
  static TypeRegistration Of() {
    return {typeid(T), &Type::Make<T>};
  }

 private:
  TypeRegistration(const std::type_info& id, Type (*make)());
};

#define ENGINE_JOIN2(a, b) a##b
#define ENGINE_JOIN(a, b) ENGINE_JOIN2(a, b)
#define REGISTER_COMPONENT(T)                                                    \
  static const ::engine::TypeRegistration ENGINE_JOIN(registered, __COUNTER__) = \
      ::engine::TypeRegistration::Of<T>();

}  // namespace engine
