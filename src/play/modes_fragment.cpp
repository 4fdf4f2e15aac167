/*
 * Sets up the world panel of the pause menu and the tab that leads to it. When the panel is
 * created, it decides which buttons this edition gets, links two of them to other screens by type
 * name, and shows the loaded world's picture. The third button is handled here: it frees the
 * player from whatever carries him, closes the menu and sends him back to the start.
 */
#include "play/modes_fragment.h"

#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "framework/config/translations_manager.h"
#include "player/movement/player_controller.h"
#include "player/movement/player_position.h"
#include "player/player.h"
#include "screens/pause/pause_state.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

REGISTER_COMPONENT(ModesFragment)

class ModesTab : public FragmentTab {
 public:
  DESCRIBE(ModesTab, FragmentTab)
  bool Offered(const PauseState& menu) const override { return menu.showModes; }
};
REGISTER_COMPONENT(ModesTab)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace {
/// Makes the button open the named screen. Hides it if `wanted` is false or the edition has no such
/// screen.
void Offer(engine::Button& button, const char* screen, bool wanted) {
  const engine::Type* type = engine::Type::Find(screen);
  auto& screens = Manager::Get<StateMachineManager>();
  // An unknown name gives a null type, which hides the button, so the handler below isn't clicked
  // without a type.
  button.Owner().SetActive(wanted && type && screens.ContainsState(*type));
  button.clicked.Add(button, [type] { Manager::Get<StateMachineManager>().PushState(*type); });
}
}  // namespace

void ModesFragment::OnCreated() {
  const auto& worlds = Gameplay::ModelManager::Of<WorldsSettingsModule>();
  bool several = worlds.GetWorldsEnabled();
  // With several worlds the player can change the world but not reset it; with a single world it
  // is the other way round. With several worlds and IsThisGameZanthe() true, neither button shows.
  Offer(*changeWorldButton, "States.ChooseWorldState", several && !worlds.IsThisGameZanthe());
  Offer(*resetWorldButton, "States.ResetWorldPopUpState", !several);
  resetPosition->Owner().SetActive(several);
  resetPosition->clicked.Add(*this, [this] { OnResetPlayerPosition(); });
  ShowWorld();
}

void ModesFragment::ShowWorld() {
  if (!worldPicture) return;
  auto world = Manager::Get<SavedWorldManager>().GetLoadedWorld();
  // Without a screenshot the sprite stays as it was, and the picture is hidden only if there is
  // none.
  if (world && world->screenWasMade) worldPicture->sprite = world->GetThumbnailImage();
  worldPicture->Owner().SetActive(worldPicture->sprite != nullptr);
}

void ModesFragment::OnResetPlayerPosition() {
  Player* player = Player::get();
  if (!player) return;
  // Asked before LeaveVehicle, after which the player would no longer be in a vehicle and the
  // message would be lost.
  if (player->IsInVehicle()) {
    constexpr float Seconds = 5;
    Manager::Get<ToastManager>().ShowToast(
        Common::Managers::TranslationsManager::GetText(
            "vehicle.packed",
            "Your vehicle is packed up. You'll find it under Crafting, Workshop."),
        Seconds);
  }
  player->Owner().Get<PlayerController>()->LeaveVehicle();
  player->SetDown(player->Owner().Position());  // gets the player off any seat, mount or ride
  ReturnToPlay();
  // The stored position has to go first, so that OnGameplayStarted finds none to restore and uses
  // the spawn point.
  PlayerPosition::ClearPositionFromThisWorld();
  player->Owner().Get<PlayerPosition>()->OnGameplayStarted();
}

}  // namespace States
