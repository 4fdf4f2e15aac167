// Stores the pickups that lie in a world, and drops them again when the world is loaded.
#include "framework/managers/game_callbacks.h"
#include "interactive/pickups.h"
#include "worlds/storage/world_ledger.h"

namespace {

/// The stored record of a pickup.
struct LyingThing {
  PickupKind kind = PickupKind::Other;
  int id = 0;
  engine::vec3 place{0};
  DESCRIBE(LyingThing, void, kind, id, place)
};

/// Saves and restores the scene's pickups. It must be on the same object as Pickups.
class LyingThings : public engine::Component, public Common::Managers::IGameCallbacksListener {
 public:
  DESCRIBE(LyingThings, engine::Component)

  void OnCreated() override {
    using Common::Managers::Manager, Common::Managers::GameCallbacksManager;
    if (Manager::Contains<GameCallbacksManager>())
      Manager::Get<GameCallbacksManager>().RegisterListener(*this);
  }
  void OnGameplayStarted() override {
    for (const LyingThing& thing : *things_)
      Pickups::Drop(PickupOf(thing.kind, thing.id), thing.place, engine::vec3(0));
  }
  void OnGameSavedFrequent() override { OnMomentKept(); }
  void OnMomentKept() override {
    things_->clear();
    Owner().Get<Pickups>()->ForEach([this](const Pickup& pickup, engine::vec3 position) {
      if (pickup.kind != PickupKind::Other) things_->push_back({pickup.kind, pickup.id, position});
    });
    things_.Save();
  }

 private:
  WorldLedger<std::vector<LyingThing>> things_{"things.lying", Common::Utils::RecordForm::OneLine};
};
REGISTER_COMPONENT(LyingThings)

}  // namespace
