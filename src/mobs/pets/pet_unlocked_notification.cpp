#include "mobs/pets/pet_unlocked_notification.h"

#include "common/core/fill_in.h"
#include "framework/config/translations_manager.h"
#include "mobs/pets/pets_list.h"
#include "screens/play/play.h"

REGISTER_COMPONENT(PetUnlockedNotification)

using Common::Managers::TranslationsManager, Common::Utils::FillIn;

void PetUnlockedNotification::Show(const std::string& kind) {
  if (auto* notice = engine::FindFirst<PetUnlockedNotification>())
    notice->Tell(FillIn(TranslationsManager::GetText("pets.unlocked", "Unlocked new pet: {0}!"),
                        PetsList::TitleOf(kind)),
                 MobsContainer::GetMobSprite(kind));
}

void PetUnlockedNotification::ShowFriend(const HumanMob& person) {
  if (auto* notice = engine::FindFirst<PetUnlockedNotification>())
    notice->Tell(FillIn(TranslationsManager::GetText("friend.made", "You and {0} are friends!"),
                        person.Name()),
                 PetsList::FaceOf(person));
}

void PetUnlockedNotification::OnCreated() {
  button->clicked.Add(*this, [] {
    if (States::IsPlaying()) States::OpenMenu("Pets");
  });
}
