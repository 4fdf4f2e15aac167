// What fell out of blocks and chests, and was not gathered before the game ended, lies there again.
#include "framework/managers/game_callbacks.h"
#include "interactive/pickups.h"
#include "worlds/storage/world_record.h"

namespace {

struct LyingThing {
  PickupKind kind = PickupKind::Other;
  int id = 0;
  engine::vec3 place{0};
  DESCRIBE(LyingThing, void, kind, id, place)
};

/// Beside the Pickups of the world's scene.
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
  WorldRecord<std::vector<LyingThing>> things_{"things.lying", Common::Utils::RecordForm::OneLine};
};
REGISTER_COMPONENT(LyingThings)

}  // namespace
