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
  std::vector<const Fish*> candidates;
  float totalChance = 0;
  for (const Fish& kind : fish)
    if (std::ranges::count(kind.waters, water)) {
      candidates.push_back(&kind);
      totalChance += Chance(kind.rarity);
    }
  std::ranges::stable_sort(candidates, {}, &Fish::rarity);
  // The candidates are sorted by rarity, so a larger random number selects a rarer fish. Baits make
  // the number larger.
  float draw =
      engine::Random::Range(0.0f, totalChance) * (upgrades.baits ? Settings().BaitsUpgrade() : 1);
  for (const Fish* kind : candidates)
    if ((draw -= Chance(kind->rarity)) < 0) return *kind;
  return *candidates.back();
}

BarFight::Rules FishingRules::Fight(const Fish& fish, Rod rod, const FishingUpgrades& upgrades) {
  // The widths of the fight's track and of the mark on it, and how much narrower the player's bar
  // is for each further level of rarity. The bars' widths in the configuration have the same unit.
  constexpr float Track = 400, Mark = 60, NarrowerByRarity = 20;
  // For a fish of rarity 1: the speed of the mark, and the progress that the player gains while his
  // bar covers the mark and loses while it doesn't.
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
          // A rare fish takes progress away more slowly, but not if the rod is too weak for it.
          .loss = tooWeak ? Loss : Loss / rarity};
}

float FishingRules::WaitingTime(const FishingUpgrades& upgrades) {
  return engine::Random::Range(3.0f, 4.0f) * (upgrades.floats ? Settings().FloatUpgrade() : 1);
}

int FishingRules::Weight(const Fish& fish, const FishingUpgrades& upgrades) {
  const int weight = engine::Random::Range(fish.weightMin, fish.weightMax);
  return upgrades.line ? int(float(weight) * Settings().LineUpgrade()) : weight;
}
