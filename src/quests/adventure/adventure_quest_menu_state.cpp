// The menu of the stories: what people wish for, and what the player carries.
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

/// Works as the pause menu does, with panels of its own.
class AdventureQuestMenuState : public PauseState {
 public:
  DESCRIBE(AdventureQuestMenuState, PauseState)
};
REGISTER_COMPONENT(AdventureQuestMenuState)

/// Opens it, once somebody told the player of a wish.
class AdventureQuestMenuButton : public ActionButton {
 public:
  DESCRIBE(AdventureQuestMenuButton, ActionButton)

  /// Answers the button's key, which "Your keys" lists, while the button isn't there yet.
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
           Manager::Get<AdventureQuestManager>().KnowsSomebody();
  }
  void OnClick() override {
    Manager::Get<StateMachineManager>().PushState<AdventureQuestMenuState>();
  }
};
REGISTER_COMPONENT(AdventureQuestMenuButton)

}  // namespace States
