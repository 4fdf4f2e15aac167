#include "minigames/fishing/fish.h"

#include <algorithm>

#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "minigames/fishing/fishing_module.h"

using Common::Managers::FishingModule;
using Rod = FishingRodQuality;

namespace {
const FishingModule& Settings() { return Gameplay::ModelManager::Of<FishingModule>(); }

float Chance(int rarity) {
  switch (rarity) {
    case Fish::Trash:
      return Settings().TrashChance();
    case Fish::Common:
      return Settings().CommonChance();
    case Fish::Rare:
      return Settings().RareChance();
    case Fish::Epic:
      return Settings().EpicChance();
    default:
      return Settings().LegendaryChance();
  }
}
}  // namespace

std::string Fish::Title() const {
  return Common::Managers::TranslationsManager::GetText("fish." + look, name);
}
std::shared_ptr<engine::Mesh> Fish::Model() const {
  return engine::Load<engine::Mesh>("fishing/fish/" + look);
}
std::shared_ptr<engine::Sprite> Fish::Icon() const {
  return engine::Load<engine::Sprite>("fishing/icons/" + look);
}

std::shared_ptr<FishTable> FishTable::Load() { return engine::Load<FishTable>("fishing/waters"); }

const Fish* FishTable::Find(std::string_view codeName) const {
  const auto found = std::ranges::find(fish, codeName, &Fish::codeName);
  return found == fish.end() ? nullptr : &*found;
}

const Fish& FishTable::GetRandomFish(int water, const FishingUpgrades& upgrades) const {
  std::vector<const Fish*> here;
  float all = 0;
  for (const Fish& one : fish)
    if (std::ranges::count(one.waters, water)) {
      here.push_back(&one);
      all += Chance(one.rarity);
    }
  std::ranges::stable_sort(here, {}, &Fish::rarity);
  // Good baits move the draw towards the rare ones, which come last.
  float draw = engine::Random::Range(0.0f, all) * (upgrades.baits ? Settings().BaitsUpgrade() : 1);
  for (const Fish* one : here)
    if ((draw -= Chance(one->rarity)) < 0) return *one;
  return *here.back();
}

BarFight::Rules FishingRules::Fight(const Fish& fish, Rod rod, const FishingUpgrades& upgrades) {
  constexpr float Track = 400, Mark = 60, NarrowerByRarity = 20;  // as the widths of rods
  constexpr float Speed = 0.1f, Gain = 0.2f, Loss = 0.3f;
  const float rarity = float(fish.rarity);
  float bar = rod == Rod::Normal   ? Settings().RodWoodenBaseWidth()
              : rod == Rod::Silver ? Settings().RodSilverBaseWidth()
                                   : Settings().RodGoldenBaseWidth();
  if (upgrades.hook) bar *= Settings().HookUpgrade();
  const bool tooWeak = rod < fish.minimalRodRequirements();
  return {.bar = (bar - (rarity - 1) * NarrowerByRarity) / Track,
          .mark = Mark / Track,
          .markSpeed = rarity * Speed / float(rod),
          .leap = fish.leap,
          .gain = Gain / rarity / (upgrades.reel ? Settings().ReelUpgrade() : 1),
          .loss = tooWeak ? Loss : Loss / rarity};  // it is soon over
}

float FishingRules::WaitingTime(const FishingUpgrades& upgrades) {
  return engine::Random::Range(3.0f, 4.0f) * (upgrades.floats ? Settings().FloatUpgrade() : 1);
}

int FishingRules::Weight(const Fish& fish, const FishingUpgrades& upgrades) {
  const int weight = engine::Random::Range(fish.weightMin, fish.weightMax);
  return upgrades.line ? int(float(weight) * Settings().LineUpgrade()) : weight;
}
