#include "quests/adventure/adventure_people.h"

#include "engine/core/clock.h"
#include "framework/config/translations_manager.h"
#include "mobs/mob.h"
#include "player/player.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "quests/adventure/quest_world_object.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"

using Common::Managers::Manager;
using engine::vec3;

REGISTER_COMPONENT(AdventurePeople)

void AdventurePeople::OnStart() {
  spots_ = decltype(spots_)(record);
  if (Manager::Contains<AdventureQuestManager>()) StartRoutine(SpawnGuests());
}

engine::Routine AdventurePeople::SpawnGuests() {
  while (!States::IsPlaying()) co_await engine::NextFrame();
  for (const Guest& guest : guests)
    if (auto spot = spots_->find(guest.object); spot != spots_->end()) Spawn(guest, spot->second);
  while (true) {
    co_await engine::Seconds(1);
    if (!States::IsPlaying() || !Player::get()) continue;
    for (const Guest& guest : guests) {
      const bool isHere = spawned_[guest.object] != nullptr;
      if (isHere ? NeedsToMove(guest) : IsDue(guest)) {
        if (!isHere || !LetDown(guest)) PlaceGuest(guest);
        break;  // places only one person a second, because finding a position is slow
      }
    }
  }
}

bool AdventurePeople::IsDue(const Guest& guest) const {
  const auto* required = Manager::Get<AdventureQuestManager>().GetQuest(guest.after);
  return !required || required->questState == QuestSystems::Adventure::EQuestState::afterDone;
}

bool AdventurePeople::NeedsToMove(const Guest& guest) const {
  const vec3 spot = spots_->at(guest.object).position;
  // A guest who still flies in or has stepped aside can be moved once it stands there again.
  return glm::distance(spawned_.at(guest.object)->Position(), spot) < 0.1f &&
         guest.place.IsSpoilt(spot);
}

bool AdventurePeople::LetDown(const Guest& guest) {
  constexpr int Deepest = 3;  // the player can still talk to a person from the edge of the hole
  auto* person = spawned_[guest.object]->Get<QuestGiverMob>();
  Spot& spot = spots_->at(guest.object);
  for (int cells = 1; person && spot.depth + cells <= Deepest; ++cells) {
    const vec3 below = spot.position - float(cells) * engine::Up;
    if (guest.place.IsSpoilt(below)) continue;
    // A person who landed on the player would wedge him in the hole.
    if (glm::distance(Player::get()->Feet(), below) < 1) return true;
    spot.position = below;
    spot.depth += cells;
    spots_.Save();
    person->StartRoutine(person->Hop(below));
    return true;
  }
  return false;
}

void AdventurePeople::PlaceGuest(const Guest& guest) {
  const engine::Object& player = Player::get()->Owner();
  vec3 from = player.Position();
  std::vector<vec3> others;
  if (auto near = spots_->find(guest.near); near != spots_->end()) {
    others.push_back(from);  // the guest shall not appear beside the player
    from = near->second.position;
  }
  for (auto* group : engine::FindAll<AdventurePeople>())
    for (const auto& [name, spot] : *group->spots_) others.push_back(spot.position);
  const auto position = guest.place.Find(from, player.Forward(), others);
  if (!position) return;
  const vec3 toPlayer = player.Position() - *position;
  const Spot spot{*position, glm::degrees(std::atan2(toPlayer.x, toPlayer.z))};
  const bool isNew = spots_->insert_or_assign(guest.object, spot).second;
  spots_.Save();
  Spawn(guest, spot);
  // The first quest giver lands in a new player's view, so no toast has to announce that landing.
  StartRoutine(Arrive(guest, !isNew || guest.after >= 0));
}

void AdventurePeople::Spawn(const Guest& guest, const Spot& spot) {
  auto& object = spawned_[guest.object];
  if (!object)
    if (auto* made = engine::Instantiate(guest.object, &Owner())) object = *made;
  if (!object) return;
  object->SetPosition(spot.position);
  object->SetAngles({0, spot.yaw, 0});
  if (auto* animal = object->Get<Mob>()) animal->home = spot.position;
}

engine::Routine AdventurePeople::Arrive(const Guest& guest, bool isAnnounced) {
  constexpr float Duration = 5;  // seconds that a quest giver takes to float down
  const engine::Ref<engine::Object> object = spawned_[guest.object];
  if (!object || guest.arrival == vec3(0)) co_return;
  const vec3 target = object->Position(), start = target + guest.arrival;
  object->SetPosition(start);
  co_await engine::NextFrame();
  // A quest giver whose quest was finished in another world has no balloon, and doesn't float down.
  const auto* giver = object ? object->Get<QuestWorldObjectBase>() : nullptr;
  const bool hasBalloon = giver && giver->marker, isHappy = hasBalloon && !giver->marker->Active();
  if (hasBalloon && !isHappy && isAnnounced)
    Manager::Get<ToastManager>().ShowToast(
        Common::Managers::TranslationsManager::GetText(
            "adventure.balloon", "A balloon lands! Somebody needs your help."),
        4);
  for (float left = isHappy ? 0 : 1; object && left > 0;
       left -= engine::Clock::Delta() / Duration) {
    object->SetPosition(glm::mix(target, start, left * left));
    co_await engine::NextFrame();
  }
  if (object) object->SetPosition(target);
}
