/*
 * Builds the table that random spawning draws from, pairing each kind with its weight and group
 * size, either from the world's own animal list or from the templates that suit its landscape.
 */
#include "mobs/spawning/inhabitants.h"

#include "ports/world_folders.h"

Inhabitant::Inhabitant(MobsContainer::Kind wild) : kind(std::move(wild)) {
  habits.name = kind->Prototype().Name();
  if (const auto* config = kind->Get<MobSpawnConfig>())
    habits = {habits.name, config->weight, config->spawnCountFrom, config->spawnCountTo,
              config->desiredYRotation};
}

std::vector<Inhabitant> Inhabitant::All() {
  std::vector<Inhabitant> all;
  for (const auto& animal : WildAnimals::get().OfThisWorld()) {
    const auto kind = MobsContainer::GetMobByName(animal.name);
    if (kind && kind->Get<MobSpawnConfig>())
      all.emplace_back(kind, animal);
    else
      engine::Log::Warning("No ", animal.name, " can live in the wild");
  }
  // The world's list replaces the landscape's kinds instead of adding to them, and its entries
  // skip the weight and landscape tests below. If none of its names is usable, the landscape
  // decides.
  if (!all.empty()) return all;
  std::string landscape = Dunmarl::WorldFolders::get().GetCurrentLandscape();
  if (landscape.empty()) landscape = "standard";  // worlds without a named landscape use this one
  for (const auto& kind : MobsContainer::All())
    if (const auto* wild = kind->Get<MobSpawnConfig>();
        wild && wild->weight > 0 && wild->LivesIn(landscape))
      all.emplace_back(kind);
  return all;
}
