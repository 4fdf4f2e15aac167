#include "minigames/fair/at_machine.h"

#include "player/movement/player_movement.h"
#include "player/player.h"

bool AtMachine::Take(engine::Object& eyes, std::function<void()> onLeave) {
  using enum GameplayActionButton;
  const Player* player = Player::get();
  const auto* view = States::GameplayStateConnector::Current();
  if (!player || !view || player->Movement().IsParked() || player->Movement().IsMounted())
    return false;
  player->Movement().StartInteractiveCutscene(eyes);
  eyes_ = eyes;
  hidden_ = view->HideUI(true);
  view->Get(RETURN_BUTTON).clicked = std::move(onLeave);
  wayOut_ = Common::Claim(view->Get(RETURN_BUTTON).offered);
  return true;
}

void AtMachine::LetGo() {
  if (*this) Player::get()->Movement().EndCustomCutscene();
  eyes_ = nullptr;
  wayOut_ = {};
  hidden_.clear();
}

AtMachine::operator bool() const {
  const Player* player = Player::get();
  return player && eyes_ && player->Carrier() == eyes_.Get();
}
