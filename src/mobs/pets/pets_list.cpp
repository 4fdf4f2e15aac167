#include "mobs/pets/pets_list.h"

#include <algorithm>
#include <cmath>

#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "mobs/pets_settings_module.h"

namespace {
constexpr auto Watched = "numberOfWatchedRewardedAdsPets";

using Names = std::vector<std::string>;
Common::Utils::StoredRecord<Names>& Unlocked() {
  static Common::Utils::StoredRecord<Names> names{"petsList"};
  return names;
}

int VideosNeeded(int index) {
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::PetsSettingsModule>();
  const int perVideo = rules.GetPetsPerAds();
  if (perVideo <= 0 || engine::Store::GetInt("overridepetsadsnumber") == 1) return 0;
  const auto beyond = static_cast<float>(index - rules.GetFreePets());
  return static_cast<int>(std::floor(beyond / static_cast<float>(perVideo))) + 1 -
         engine::Store::GetInt(Watched);
}

bool MustBeTamed(const MobsContainer::Kind& kind) {
  const auto* wild = kind->Get<MobSpawnConfig>();
  return kind->Get<Pettable>()->hatched || (wild && wild->weight > 0 && wild->spawnCountFrom > 0);
}
}  // namespace

std::vector<PetsList::Pets> PetsList::All() {
  std::vector<Pets> all;
  for (const auto& kind : MobsContainer::All())
    if (const auto* pet = kind->Get<Pettable>(); pet && !kind->Get<Mob>()->IsHuman())
      all.push_back({kind, pet, {}, 0});
  std::ranges::stable_sort(all, {}, [](const Pets& one) { return one.pet->listOrder; });
  for (int i = 0; auto& one : all) {
    using enum Pets::Status;
    one.videosNeeded = VideosNeeded(i);
    const bool known = i == 0 || std::ranges::count(*Unlocked(), one.kind->Prototype().Name());
    one.status = known                   ? UNLOCKED
                 : MustBeTamed(one.kind) ? HIDDEN
                 : one.videosNeeded <= 0 ? UNLOCKED
                                         : LOCKED;
    ++i;
  }
  return all;
}

bool PetsList::Unlock(const std::string& kind) {
  if (std::ranges::count(*Unlocked(), kind)) return false;
  Unlocked()->push_back(kind);
  Unlocked().Save();
  return true;
}

void PetsList::OnVideoWatched() { engine::Store::Set(Watched, engine::Store::GetInt(Watched) + 1); }
