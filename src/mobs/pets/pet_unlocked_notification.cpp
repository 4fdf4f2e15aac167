/*
 * Turns events in a pet's life into a translated notice with a picture. The Show methods choose
 * the text, and the Announce overloads add who it is about: the title and sprite of an animal's
 * kind, or the name and face of a person. Clicking the notice leads to the Pets menu.
 */
#include "mobs/pets/pet_unlocked_notification.h"

#include "common/core/fill_in.h"
#include "framework/config/translations_manager.h"
#include "mobs/pets/pets_list.h"
#include "screens/play/play.h"

REGISTER_COMPONENT(PetUnlockedNotification)

using Common::Managers::TranslationsManager, Common::Utils::FillIn;

namespace {
/// Shows the text, with the name in place of "{0}".
void Announce(const std::string& text, const std::string& name,
              std::shared_ptr<engine::Sprite> picture) {
  // Without a notification object in the scene, the message is dropped, so callers don't have to
  // check for one.
  if (auto* notice = engine::FindFirst<PetUnlockedNotification>())
    notice->Tell(FillIn(text, name), std::move(picture));
}
void Announce(const std::string& text, const std::string& kind) {
  Announce(text, PetsList::TitleOf(kind), MobsContainer::GetMobSprite(kind));
}
void Announce(const std::string& text, const HumanMob& person) {
  Announce(text, person.Name(), PetsList::FaceOf(person));
}
}  // namespace

// A kind with the title "Sheep" is announced as "Unlocked new pet: Sheep!".
void PetUnlockedNotification::Show(const std::string& kind) {
  Announce(TranslationsManager::GetText("pets.unlocked", "Unlocked new pet: {0}!"), kind);
}

void PetUnlockedNotification::ShowFriend(const HumanMob& person) {
  Announce(TranslationsManager::GetText("friend.made", "You and {0} are friends!"), person);
}

void PetUnlockedNotification::ShowTame(const Pettable& pet) {
  Announce(TranslationsManager::GetText("pets.tame", "Your {0} is tame now!"), pet.KindName());
}

void PetUnlockedNotification::ShowLonely(const Pettable& pet) {
  // person() is null for an animal. A person is announced by name and with a different text.
  if (const HumanMob* person = pet.person())
    return Announce(TranslationsManager::GetText("friend.lonely", "{0} misses you."), *person);
  Announce(TranslationsManager::GetText("pets.lonely", "Your {0} wants to be stroked."),
           pet.KindName());
}

void PetUnlockedNotification::ShowGoneWild(const Pettable& pet) {
  // Chooses between person and animal as ShowLonely does.
  if (const HumanMob* person = pet.person())
    return Announce(TranslationsManager::GetText("friend.lost", "You and {0} have lost touch."),
                    *person);
  Announce(TranslationsManager::GetText("pets.gone.wild", "Your {0} has gone wild."),
           pet.KindName());
}

void PetUnlockedNotification::OnCreated() {
  // The check runs at each click, not when the handler is added, so a click outside play does
  // nothing.
  button->clicked.Add(*this, [] {
    if (States::IsPlaying()) States::OpenMenu("Pets");
  });
}
