// The adventure menu: the accepted quests and the resources that the player carries.
#include "engine/input/input.h"
#include "framework/config/translations_manager.h"
#include "quests/adventure/adventure_people.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "screens/pause/pause_state.h"
#include "screens/play/hud_element.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"
#include "screens/widgets/keyboard_key_fake_input.h"

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace States {

/// A pause menu with its own panels.
class AdventureQuestMenuState : public PauseState {
 public:
  DESCRIBE(AdventureQuestMenuState, PauseState)
};
REGISTER_COMPONENT(AdventureQuestMenuState)

/// The HUD button that opens the adventure menu. It appears once the player has accepted a quest.
class AdventureQuestMenuButton : public ActionButton {
 public:
  DESCRIBE(AdventureQuestMenuButton, ActionButton)

  /// Shows a hint if the player presses the button's key before the button has appeared, because
  /// the list of keys mentions that key from the beginning.
  void Watch() override {
    if (!engine::Input::Pressed(Owner().Get<KeyboardKeyFakeInput>()->key) || Wanted() ||
        !IsPlaying() || !engine::FindFirst<AdventurePeople>())
      return;
    Manager::Get<ToastManager>().ShowToast(
        Common::Managers::TranslationsManager::GetText(
            "adventure.nobody.asked", "Nobody has asked you for help yet. Look for a balloon!"),
        4);
  }
  bool Wanted() const override {
    return Manager::Contains<AdventureQuestManager>() &&
           Manager::Get<AdventureQuestManager>().HasKnownQuests();
  }
  void OnClick() override {
    Manager::Get<StateMachineManager>().PushState<AdventureQuestMenuState>();
  }
};
REGISTER_COMPONENT(AdventureQuestMenuButton)

}  // namespace States
