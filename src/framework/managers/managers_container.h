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

  /// Raised for each service once it is initialised, and once more at the end.
  static engine::Event<Manager&>& OnInit();
  static engine::Event<>& OnInitCompleted();

  Manager& GetManager(const engine::Type& type);
  bool ContainsManager(const engine::Type& type) const { return Lookup(type) != nullptr; }

  void Init() override;
  void OnStart() override;
  /// The container stays while the game quits, because components need the services to save.
  void OnQuit() override {}

 private:
  void PrepareAndInitializeManagersDictionary();
  Manager* Lookup(const engine::Type& type) const;

  std::vector<engine::Ref<Manager>> managers_;  // in the order of the tree
};

}  // namespace Common::Managers
