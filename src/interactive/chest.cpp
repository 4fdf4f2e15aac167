// The treasure chests of the landscape.
#include "engine/animation/animator.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/chest_settings_module.h"
#include "interactive/interactive_object.h"
#include "interactive/opened_chests.h"
#include "interactive/pickups.h"
#include "ports/crafting.h"
#include "ports/quests.h"
#include "voxel/behaviours/template_spawner_voxel_events.h"

using Common::Managers::ChestSettingsModule;
using Dunmarl::VoxelInfo;

namespace {
/// Three to five coins, which make up the amount.
void DropCoins(int amount, engine::vec3 place) {
  const int coins = std::min(engine::Random::Range(3, 6), amount);
  for (int i = 0; i < coins; ++i)
    Pickups::Drop(CoinPickup(amount / coins + (i < amount % coins)), place);
}

void SpawnLoot(engine::vec3 place, int count) {
  for (int i = 0; i < count; ++i)
    if (auto resource = CraftingCatalogue::get().RandomResource())
      Pickups::Drop(ResourcePickup(*resource), place);
}

/// Drops the treasure, unless the chest has paid before.
void Empty(const VoxelInfo& chest) {
  const std::string cell = chest.GetGlobalIndex();
  if (OpenedChests::get().Has(cell)) return;
  const auto& settings = Gameplay::ModelManager::Of<ChestSettingsModule>();
  const bool holdsResources = settings.GetChestSpawnsResources() == 1;
  if (!holdsResources || settings.GetChestAlwaysHoldsCoins())
    DropCoins(settings.GetChestCoins(), chest.Position());
  if (holdsResources) SpawnLoot(chest.Position(), settings.GetChestCoins());
  Quests::get().IncreaseQuestOfType(QuestType::FindTreasureXTimes, 1);
  OpenedChests::get().AddOpening(cell);
}
}  // namespace

/// A chest that opens, once.
class ChestInteractiveObject : public InteractiveObject {
 public:
  engine::Ref<engine::Object> glint;  // shows from afar that there is something in it
  DESCRIBE(ChestInteractiveObject, InteractiveObject, glint)

  void OnUse() override {
    if (!isUsable) return;
    isUsable = false;
    Animate("Open");
    Gameplay::Audio::MixersManager::Play("chest_open");
    StartRoutine(Open());
  }

 protected:
  void Init() override {
    if (!OpenedChests::get().Has(voxelInfo.GetGlobalIndex())) return;
    isUsable = false;
    Animate("InstantOpen");
    if (glint) glint->SetActive(false);
  }

 private:
  void Animate(std::string_view trigger) const {
    if (auto* animator = Owner().Get<engine::Animator>()) animator->SetTrigger(trigger);
  }
  engine::Routine Open() {
    co_await engine::Seconds(0.3);
    Empty(voxelInfo);
    Animate("CollectGold");
    if (glint) glint->SetActive(false);
  }
};
REGISTER_COMPONENT(ChestInteractiveObject)

/// The block that a chest stands on. Its treasure falls out, too, when the chest is destroyed; one
/// that the player puts somewhere has none.
class ChestVoxelEvents : public Dunmarl::TemplateSpawnerVoxelEvents {
 public:
  DESCRIBE(ChestVoxelEvents, TemplateSpawnerVoxelEvents)

  bool OnBlockPlace(const VoxelInfo& cell) override {
    OpenedChests::get().AddOpening(cell.GetGlobalIndex());
    return TemplateSpawnerVoxelEvents::OnBlockPlace(cell);
  }
  void OnBlockDestroy(const VoxelInfo& cell) override {
    Empty(cell);
    TemplateSpawnerVoxelEvents::OnBlockDestroy(cell);
  }
};
REGISTER_COMPONENT(ChestVoxelEvents)
