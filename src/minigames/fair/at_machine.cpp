#include "minigames/fair/at_machine.h"

#include "player/movement/player_movement.h"
#include "player/player.h"

bool AtMachine::CanTake() {
  const Player* player = Player::get();
  return player && States::GameplayStateConnector::Current() && !player->Movement().IsParked();
}

bool AtMachine::Take(engine::Object& eyes, std::function<void()> onLeave) {
  using enum GameplayActionButton;
  if (!CanTake()) return false;
  const auto* view = States::GameplayStateConnector::Current();
  if (auto& movement = Player::get()->Movement(); movement.IsMounted()) movement.Unmount();
  playerPosition_ = Player::get()->Owner().Position();
  Player::get()->Movement().StartInteractiveCutscene(eyes);
  eyes_ = eyes;
  hidden_ = view->HideUI(true);
  view->Get(RETURN_BUTTON).clicked = std::move(onLeave);
  returnButtonOffered_ = Common::Claim(view->Get(RETURN_BUTTON).offered);
  return true;
}

void AtMachine::LetGo() {
  // This is also needed if the player sits in a vehicle by now. Otherwise he would return to this
  // machine when he leaves the vehicle.
  if (eyes_ && Player::get()) Player::get()->Movement().EndCustomCutscene();
  eyes_ = nullptr;
  returnButtonOffered_ = {};
  hidden_.clear();
}

bool AtMachine::HasStayedNearby() const {
  // The player counts as still being at the machine if he is less than this many units from where
  // he stood.
  constexpr float MaxDistance = 0.5f;
  return playerPosition_ && Player::get() &&
         distance(Player::get()->Owner().Position(), *playerPosition_) < MaxDistance;
}

AtMachine::operator bool() const {
  const Player* player = Player::get();
  return player && eyes_ && player->Carrier() == eyes_.Get();
}
