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

std::string UnlockKey(int index) { return engine::Join("petsList.", index); }

/// A pack brings all of them.
bool HasAll() { return engine::Store::GetInt("overridepetsadsnumber") == 1; }

int AdsNeededForPet(int index) {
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
  std::vector<Pets> all;
  for (const auto& kind : MobsContainer::All())
    if (const auto* pet = kind->Get<Pettable>();
        pet && pet->canFollow() && !kind->Get<Mob>()->IsHuman())
      all.push_back({.kind = kind, .pet = pet});
  std::ranges::stable_sort(all, {}, [](const Pets& one) { return one.pet->listOrder; });
  for (int i = 0; auto& one : all) {
    using enum Pets::Status;
    one.index = i;
    one.videosNeeded = AdsNeededForPet(i);
    one.status = i == 0 || engine::Store::GetInt(UnlockKey(i)) == 1 ? UNLOCKED
                 : MustBeTamed(one.kind)                            ? HIDDEN
                 : one.videosNeeded <= 0                            ? UNLOCKED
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

void PetsList::Unlock(const std::string& kind) {
  const auto all = All();
  const auto entry = std::ranges::find(all, kind, &Pets::KindName);
  if (entry == all.end()) return;
  engine::Store::Set(UnlockKey(entry->index), 1);
  if (entry->status != Pets::Status::UNLOCKED) PetUnlockedNotification::Show(kind);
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
  for (const Pets& one : All()) engine::Store::Set(UnlockKey(one.index), 1);
}

void PetsList::OnVideoWatched() { engine::Store::Set(Watched, engine::Store::GetInt(Watched) + 1); }
