#include "mobs/pets/pets_list.h"

#include <algorithm>
#include <cmath>

#include "engine/core/utf.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "mobs/pets/pet_unlocked_notification.h"
#include "mobs/pets_settings_module.h"

namespace {
constexpr auto Watched = "numberOfWatchedRewardedAdsPets";

using Names = std::vector<std::string>;
Common::Utils::StoredRecord<Names>& Unlocked() {
  static Common::Utils::StoredRecord<Names> names{"petsList"};
  return names;
}

/// A pack brings all of them.
bool HasAll() { return engine::Store::GetInt("overridepetsadsnumber") == 1; }

int VideosNeeded(int index) {
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::PetsSettingsModule>();
  const int perVideo = rules.GetPetsPerAds();
  if (perVideo <= 0 || HasAll()) return 0;
  const auto beyond = static_cast<float>(index - rules.GetFreePets());
  return static_cast<int>(std::floor(beyond / static_cast<float>(perVideo))) + 1 -
         engine::Store::GetInt(Watched);
}

bool MustBeTamed(const MobsContainer::Kind& kind) {
  if (kind->Get<Pettable>()->hatched) return true;
  const auto* wild = kind->Get<MobSpawnConfig>();
  return wild && wild->weight > 0 && wild->spawnCountFrom > 0 && !HasAll();
}
}  // namespace

std::vector<PetsList::Pets> PetsList::All() {
  auto isKnown = [](const Pets& one) {
    return std::ranges::count(*Unlocked(), one.KindName()) > 0;
  };
  std::vector<Pets> all;
  for (const auto& kind : MobsContainer::All())
    if (const auto* pet = kind->Get<Pettable>();
        pet && pet->canFollow() && !kind->Get<Mob>()->IsHuman())
      all.push_back({kind, pet, {}, 0});
  std::ranges::stable_sort(all, {}, [](const Pets& one) { return one.pet->listOrder; });
  for (int i = 0; auto& one : all) {
    using enum Pets::Status;
    one.videosNeeded = VideosNeeded(i);
    one.status = i == 0 || isKnown(one)  ? UNLOCKED
                 : MustBeTamed(one.kind) ? HIDDEN
                 : one.videosNeeded <= 0 ? UNLOCKED
                                         : LOCKED;
    ++i;
  }
  return all;
}

std::string PetsList::TitleOf(const std::string& kind) {
  const auto creature = MobsContainer::GetMobByName(kind);
  const auto* pet = creature ? creature->Get<Pettable>() : nullptr;
  return Common::Managers::TranslationsManager::GetText(
      "pet.name." + engine::Utf::ToLower(kind), pet && !pet->petName.empty() ? pet->petName : kind);
}

std::shared_ptr<engine::Sprite> PetsList::FaceOf(const HumanMob& person) {
  SkinList* skins = SkinList::instance();
  return skins ? skins->getSprite(BodyPart::Head, person.skinIndex()) : nullptr;
}

bool PetsList::Unlock(const std::string& kind) {
  if (std::ranges::count(*Unlocked(), kind)) return false;
  Unlocked()->push_back(kind);
  Unlocked().Save();
  PetUnlockedNotification::Show(kind);
  return true;
}

std::string PetsList::UnlockNext() {
  for (const Pets& one : All())
    if (one.status != Pets::Status::UNLOCKED && one.videosNeeded > 0 && !one.pet->hatched) {
      Unlock(one.KindName());
      return one.KindName();
    }
  return {};
}

void PetsList::UnlockAll() {
  for (const Pets& one : All())
    if (one.status != Pets::Status::UNLOCKED) Unlocked()->push_back(one.KindName());
  Unlocked().Save();
}

void PetsList::OnVideoWatched() { engine::Store::Set(Watched, engine::Store::GetInt(Watched) + 1); }
