// Owns the services and starts them.
#pragma once

#include <map>

#include "common/scene/singletons.h"
#include "engine/core/event.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

class ManagersContainer : public SceneSingleton<ManagersContainer> {
 public:
  bool debugInEditor = false;
  DESCRIBE(ManagersContainer, engine::Component, debugInEditor)

  /// Told of each service once it is initialised, and once at the end.
  static engine::Event<Manager&>& OnInit();
  static engine::Event<>& OnInitCompleted();

  Manager& GetManager(const engine::Type& type);
  bool ContainsManager(const engine::Type& type) const { return Lookup(type) != nullptr; }

  void Init() override;
  void OnStart() override;
  /// Stays there while the game quits: others save themselves meanwhile, with the help of services.
  void OnQuit() override {}

 private:
  void PrepareAndInitializeManagersDictionary();
  Manager* Lookup(const engine::Type& type) const;

  std::vector<engine::Ref<Manager>> managers_;  // in the order of the tree
};

}  // namespace Common::Managers
