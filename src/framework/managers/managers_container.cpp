/*
 * Finds all managers below the container's object, checks them, and initialises them one by one;
 * Manager::Get and Contains then look them up here. A mistake in the set-up, such as a duplicate
 * type or an unmet dependency, throws and ends the initialisation, while an exception from a
 * manager's own Init is only logged. OnInit is raised after each success, and OnInitCompleted once
 * at the end.
 */
#include "framework/managers/managers_container.h"

#include <algorithm>

#include "common/scene/player_session.h"
#include "engine/core/log.h"
#include "framework/devtools/developer_mode.h"

namespace Common::Managers {

using engine::Join;
using engine::Type;

REGISTER_COMPONENT(ManagersContainer)

namespace {
int managersContainersInitialized = 0;
// The counter and both events are static and outlive any container, so they are reset here;
// otherwise old subscribers would be called again.
const engine::LoopStep reset(engine::Phase::Reset, [] {
  managersContainersInitialized = 0;
  ManagersContainer::OnInit().Clear();
  ManagersContainer::OnInitCompleted().Clear();
});

/// Returns the container of all managers, or null while "MainScene" isn't loaded. It must not be
/// created on demand, because an empty container would take the place of the real one.
ManagersContainer* Container() {
  return engine::FindFirst<ManagersContainer>() ? ManagersContainer::get() : nullptr;
}
}  // namespace

Manager& Manager::Get(const Type& type) {
  if (ManagersContainer* container = Container()) return container->GetManager(type);
  throw UndefinedManagerException("There are no managers yet, or no more: " + type.fullName);
}
// Without a container this returns false, where Get throws, so it can be called at any time.
bool Manager::Contains(const Type& type) {
  ManagersContainer* container = Container();
  return container && container->ContainsManager(type);
}

// A static inside the function is created at the first call, so globals in other source files can
// subscribe whatever the order of their initialisation.
engine::Event<Manager&>& ManagersContainer::OnInit() {
  static engine::Event<Manager&> event;
  return event;
}
engine::Event<>& ManagersContainer::OnInitCompleted() {
  static engine::Event<> event;
  return event;
}

void ManagersContainer::Init() {
  PrepareAndInitializeManagersDictionary();
  // This runs after OnInitCompleted, so its subscribers can't rely on the new session number or on
  // the developer components created below. If the step above throws, none of this happens.
  Common::Utils::PlayerSession::IncrementSessionNo();
  DeveloperModeBehaviour::CreateIfNonExisting();
  DeveloperWarning::CreateIfNonExisting();
}

void ManagersContainer::PrepareAndInitializeManagersDictionary() {
  std::vector<Manager*> order = Owner().GetAllInChildren<Manager>();
  for (Manager* manager : order) {
    // Only exactly equal types clash; a manager and one derived from it may both exist. All
    // duplicates are found before the first Init runs.
    for (const auto& other : managers_)
      if (&other->GetType() == &manager->GetType())
        throw std::runtime_error("Duplicated manager type in managers tree! --> " +
                                 manager->GetType().fullName);
    // Every manager is listed before any is initialised, so a lookup during Init may return one
    // whose own Init hasn't run. GetDependencies is the means to rule that out.
    managers_.push_back(manager);
  }
  // Sorts by the position among siblings: indices 2, 0, 1 are initialised as 0, 1, 2. Managers
  // with different parents can share an index, and the stable sort keeps those in tree order.
  std::stable_sort(order.begin(), order.end(), [](Manager* a, Manager* b) {
    return a->Owner().SiblingIndex() < b->Owner().SiblingIndex();
  });

  std::vector<const Type*> initialised;
  for (Manager* manager : order) {
    const Type& type = manager->GetType();
    // A derived manager also meets a dependency on its base class.
    for (const Type* needed : manager->GetDependencies())
      if (std::none_of(initialised.begin(), initialised.end(),
                       [&](const Type* done) { return done->Is(*needed); }))
        throw std::runtime_error(Join("Manager type ", type.fullName, " needs manager ",
                                      needed->fullName,
                                      " to be initialized first!\nChange gameObjects tree order to "
                                      "fulfill the dependencies."));
    engine::Log::Info("Initializing ", type.shortName);
    // The event is raised inside the `try`, so an exception from a subscriber is logged as this
    // manager's error too. If Init itself throws, the event is skipped.
    try {
      manager->Init();
      OnInit()(*manager);
    } catch (const std::exception& error) {
      engine::Log::Error("Error while initializing ", type.shortName, ":\n", error.what());
    }
    // A manager whose Init failed is added as well: the check above concerns the order, not
    // success, so its dependants are still initialised.
    initialised.push_back(&type);
  }
  OnInitCompleted()();
}

void ManagersContainer::OnStart() {
  // The first container to start brings the count to 1; a second makes it 2 and causes the
  // warning.
  if (++managersContainersInitialized > 1) DeveloperWarning::get()->DuplicatedManagersContainer();
}

// An exact match wins even if a derived manager comes earlier in the tree; otherwise the first
// derived one is returned, or null.
Manager* ManagersContainer::Lookup(const Type& type) const {
  Manager* derived = nullptr;
  for (const auto& manager : managers_) {
    if (!manager) continue;
    if (&manager->GetType() == &type) return manager;
    if (!derived && manager->GetType().Is(type)) derived = manager;
  }
  return derived;
}

Manager& ManagersContainer::GetManager(const Type& type) {
  if (Manager* manager = Lookup(type)) return *manager;
  throw UndefinedManagerException("There's no defined ManagerBehaviour such as " + type.fullName +
                                  "!");
}

}  // namespace Common::Managers
