// The game's long-lived services.
//
//   class TicketsManager : public Manager {
//    public:
//     DESCRIBE(TicketsManager, Manager)
//     void Init() override { ... }
//   };
//   REGISTER_COMPONENT(TicketsManager)          // and one object in content/scenes/MainScene/
//
//   Manager::Get<TicketsManager>().Add(3);      // one cached read
#pragma once

#include <stdexcept>
#include <vector>

#include "engine/core/object.h"

namespace Common::Managers {

/// Thrown when code asks for a service that the game doesn't have.
struct UndefinedManagerException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Base of every service. All of them are children of the ManagersContainer in "MainScene", which
/// initialises them once, in the order of their objects.
class Manager : public engine::Component {
 public:
  DESCRIBE(Manager, engine::Component)

  /// The services that must be initialised before this one.
  virtual std::vector<const engine::Type*> GetDependencies() { return {}; }
  virtual void Init() = 0;

  /// The service of exactly this class, else the first of a derived one. Throws
  /// UndefinedManagerException if there is none.
  template <class T>
  static T& Get() {
    static engine::Ref<T> known;
    if (T* manager = known) return *manager;
    known = dynamic_cast<T*>(&Get(engine::Type::Of<T>()));
    return *known;
  }
  static Manager& Get(const engine::Type& type);
  template <class T>
  static bool Contains() {
    return Contains(engine::Type::Of<T>());
  }
  static bool Contains(const engine::Type& type);
};

}  // namespace Common::Managers
