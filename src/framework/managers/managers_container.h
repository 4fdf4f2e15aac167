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

  /// The event that is raised with each manager right after its Init has succeeded.
  static engine::Event<Manager&>& OnInit();
  static engine::Event<>& OnInitCompleted();

  Manager& GetManager(const engine::Type& type);
  bool ContainsManager(const engine::Type& type) const { return Lookup(type) != nullptr; }

  void Init() override;
  void OnStart() override;
  /// Does nothing, so that the container outlives the quit: components need the managers to save.
  void OnQuit() override {}

 private:
  void PrepareAndInitializeManagersDictionary();
  Manager* Lookup(const engine::Type& type) const;

  std::vector<engine::Ref<Manager>> managers_;  // all managers, in the order of the object tree
};

}  // namespace Common::Managers
