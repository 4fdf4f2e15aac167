/*
 * Builds a yes/no popup whose question contains the person's name, and pushes it onto the stack of
 * screens.
 */
#include "mobs/pets/friendship.h"

#include "common/core/fill_in.h"
#include "mobs/human_mob.h"
#include "screens/popups/generic_popup_state.h"

void ProposeFriendship(const HumanMob& person, std::function<void()> accepted) {
  using Popup = States::GenericPopupStateStartParameter;
  using Common::Managers::Manager, Common::Managers::StateMachineManager;
  auto question = std::make_shared<Popup>();
  // The callback holds the name rather than the person, so it doesn't depend on the person still
  // being there.
  question->configureMessage = [name = person.Name()](TranslateText& text) {
    text.AddVisitor([name](const std::string& text) { return Common::Utils::FillIn(text, name); });
    Popup::Text("date.proposal", "Do you want to be friends with {0}?")(text);
  };
  question->configureLeftButton = Popup::Button("date.no", "NO");
  // The popup is popped before `accepted` runs; otherwise PopState would close a screen that
  // `accepted` had opened.
  question->configureRightButton = Popup::Button("date.yes", "YES", [accepted] {
    Manager::Get<StateMachineManager>().PopState();
    accepted();
  });
  Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(question);
}
