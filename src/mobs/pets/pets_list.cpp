/*
 * Builds the catalogue anew at each call of All, from the creatures' templates, the settings and
 * the store. The store holds a flag for each unlocked index and one count of watched videos that
 * all pets share. Entries are snapshots, so callers need a new list after an unlock.
 */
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

/// Whether the player has the pack that unlocks all pets.
bool HasPackOfAllPets() { return engine::Store::GetInt("overridepetsadsnumber") == 1; }

int AdsNeededForPet(int index) {
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::PetsSettingsModule>();
  const int perVideo = rules.GetPetsPerAds();
  if (perVideo <= 0 || HasPackOfAllPets()) return 0;
  // With 3 free pets and 2 per video, indices 3 and 4 need one video and index 5 needs two. Index
  // 2 gives floor(-0.5) + 1 = 0, so it is free; integer division would round to 0 and ask for one
  // video.
  const auto indexAfterFree = static_cast<float>(index - rules.GetFreePets());
  return static_cast<int>(std::floor(indexAfterFree / static_cast<float>(perVideo))) + 1 -
         engine::Store::GetInt(Watched);
}

bool MustBeTamed(const MobsContainer::Kind& kind) {
  // Comes before the check of the pack, so hatched kinds stay hidden even for its owner.
  if (kind->Get<Pettable>()->hatched) return true;
  const auto* wild = kind->Get<MobSpawnConfig>();
  return wild && wild->weight > 0 && wild->spawnCountFrom > 0 && !HasPackOfAllPets();
}
}  // namespace

std::vector<PetsList::Pets> PetsList::All() {
  std::vector<Pets> all;
  for (const auto& kind : MobsContainer::All())
    if (const auto* pet = kind->Get<Pettable>();
        pet && pet->canFollow() && !kind->Get<Mob>()->IsHuman())
      all.push_back({.kind = kind, .pet = pet});
  // A stable sort keeps kinds with equal `listOrder` in the container's order, which matters
  // because unlocks are saved by position.
  std::ranges::stable_sort(all, {}, [](const Pets& entry) { return entry.pet->listOrder; });
  for (int i = 0; auto& entry : all) {
    using enum Pets::Status;
    entry.index = i;
    entry.videosNeeded = AdsNeededForPet(i);
    // The order of the cases matters: a saved unlock beats the need to tame, and that beats the
    // count of videos.
    entry.status = i == 0 || engine::Store::GetInt(UnlockKey(i)) == 1 ? UNLOCKED
                   : MustBeTamed(entry.kind)                          ? HIDDEN
                   : entry.videosNeeded <= 0                          ? UNLOCKED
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
  // Saved even if the pet is available already, so it stays so if the settings change. `entry`
  // still holds the former status for the check below.
  engine::Store::Set(UnlockKey(entry->index), 1);
  if (entry->status != Pets::Status::UNLOCKED) PetUnlockedNotification::Show(kind);
}

std::string PetsList::UnlockNext() {
  for (const Pets& entry : All())
    if (entry.status != Pets::Status::UNLOCKED && entry.videosNeeded > 0 && !entry.pet->hatched) {
      Unlock(entry.KindName());
      return entry.KindName();
    }
  return {};
}

void PetsList::UnlockAll() {
  for (const Pets& entry : All()) engine::Store::Set(UnlockKey(entry.index), 1);
}

// Lowers `videosNeeded` of all pets at once, so one video can unlock several.
void PetsList::OnVideoWatched() { engine::Store::Set(Watched, engine::Store::GetInt(Watched) + 1); }
