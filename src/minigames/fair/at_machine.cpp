#include "minigames/fair/at_machine.h"

#include "player/movement/player_movement.h"
#include "player/player.h"

bool AtMachine::CanTake() {
  const Player* player = Player::get();
  return player && States::GameplayStateConnector::Current() && !player->Movement().IsParked() &&
         !player->Movement().IsMounted();
}

bool AtMachine::Take(engine::Object& eyes, std::function<void()> onLeave) {
  using enum GameplayActionButton;
  if (!CanTake()) return false;
  const auto* view = States::GameplayStateConnector::Current();
  Player::get()->Movement().StartInteractiveCutscene(eyes);
  eyes_ = eyes;
  hidden_ = view->HideUI(true);
  view->Get(RETURN_BUTTON).clicked = std::move(onLeave);
  wayOut_ = Common::Claim(view->Get(RETURN_BUTTON).offered);
  return true;
}

void AtMachine::LetGo() {
  // Also if something else has him now: he would come back to here when that lets him go.
  if (eyes_ && Player::get()) Player::get()->Movement().EndCustomCutscene();
  eyes_ = nullptr;
  wayOut_ = {};
  hidden_.clear();
}

AtMachine::operator bool() const {
  const Player* player = Player::get();
  return player && eyes_ && player->Carrier() == eyes_.Get();
}
