// The menu of the stories: what people wish for, and what the player carries.
#include "quests/adventure/adventure_quest_manager.h"
#include "screens/pause/pause_state.h"
#include "screens/play/hud_element.h"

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
