// Stores the pickups that lie in a world, and drops them again when the world is loaded.
#include "framework/managers/game_callbacks.h"
#include "interactive/pickups.h"
#include "worlds/storage/world_ledger.h"

namespace {

struct LyingThing {
  PickupKind kind = PickupKind::Other;
  int id = 0;
  engine::vec3 place{0};
  DESCRIBE(LyingThing, void, kind, id, place)
};

/// Belongs on the same object as the scene's Pickups.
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
    Owner().Get<Pickups>()->ForEach([this](const Pickup& pickup, engine::vec3 place) {
      if (pickup.kind != PickupKind::Other) things_->push_back({pickup.kind, pickup.id, place});
    });
    things_.Save();
  }

 private:
  WorldLedger<std::vector<LyingThing>> things_{"things.lying", Common::Utils::RecordForm::OneLine};
};
REGISTER_COMPONENT(LyingThings)

}  // namespace
