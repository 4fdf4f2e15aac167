// The treasure chests that are generated with the landscape.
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
/// Drops three to five coin pickups that are worth `amount` coins together.
void DropCoins(int amount, engine::vec3 position) {
  const int coins = std::min(engine::Random::Range(3, 6), amount);
  for (int i = 0; i < coins; ++i)
    Pickups::Drop(CoinPickup(amount / coins + (i < amount % coins)), position);
}

void SpawnLoot(engine::vec3 position, int count) {
  for (int i = 0; i < count; ++i)
    if (auto resource = CraftingCatalogue::get().RandomResource())
      Pickups::Drop(ResourcePickup(*resource), position);
}

/// Drops the chest's treasure, unless it was already taken.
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

/// A treasure chest, which can be opened once.
class ChestInteractiveObject : public InteractiveObject {
 public:
  engine::Ref<engine::Object> glint;  // makes a full chest visible from afar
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

/// The behaviour of the block that spawns a chest. Destroying the block drops the treasure, too. A
/// chest that the player places holds none.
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
