#include "mobs/pets/pet_unlocked_notification.h"

#include "common/core/fill_in.h"
#include "framework/config/translations_manager.h"
#include "mobs/pets/pets_list.h"
#include "screens/play/play.h"

REGISTER_COMPONENT(PetUnlockedNotification)

using Common::Managers::TranslationsManager, Common::Utils::FillIn;

void PetUnlockedNotification::Show(const std::string& kind) {
  Tell(FillIn(TranslationsManager::GetText("pets.unlocked", "Unlocked new pet: {0}!"),
              PetsList::TitleOf(kind)),
       MobsContainer::GetMobSprite(kind));
}

void PetUnlockedNotification::ShowFriend(const HumanMob& person) {
  Tell(FillIn(TranslationsManager::GetText("friend.made", "You and {0} are friends!"),
              person.Name()),
       PetsList::FaceOf(person));
}

void PetUnlockedNotification::Tell(std::string words, std::shared_ptr<engine::Sprite> icon) {
  auto* notice = engine::FindFirst<PetUnlockedNotification>();
  if (!notice) return;
  auto news = std::make_shared<PetUnlockedInformation>();
  news->information = std::move(words);
  news->timeToHide = 2.5f;
  news->icon = std::move(icon);
  notice->TopNotification::Show(std::move(news));
}

void PetUnlockedNotification::OnCreated() {
  button->clicked.Add(*this, [] {
    if (States::IsPlaying()) States::OpenMenu("Pets");
  });
}

void PetUnlockedNotification::SetElement(const ShowInformation& information) {
  TopNotification::SetElement(information);
  if (const auto* news = dynamic_cast<const PetUnlockedInformation*>(&information))
    image->sprite = news->icon;
}
