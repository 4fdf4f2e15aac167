#include "guides/did_you_know_popup_state.h"

#include "engine/core/log.h"
#include "guides/did_you_know_manager.h"

namespace States {

REGISTER_COMPONENT(DidYouKnowPopupStateConnector)
REGISTER_COMPONENT(DidYouKnowPopupState)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace {
DidYouKnowManager& Hints() { return Manager::Get<DidYouKnowManager>(); }

void Say(TranslateText& text, int hint, const std::string& what, const std::string& english) {
  text.translationKey = engine::Join("didyouknow.", hint, ".", what);
  text.defaultText = english;
  text.ForceRefresh();
}
}  // namespace

bool DidYouKnowPopupState::WantsToOpen(Moment moment) {
  return moment == Moment::Rest && Hints().HasToShowDidYouKnow();
}

void DidYouKnowPopupState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& view = *connector();
  view.cancelButton->clicked.Add(*this, [this] { OnCancel(); });
  view.okButton->clicked.Add(*this, [this] { OnCancel(); });
  view.nextHintButton->clicked.Add(*this, [this] { OnNextHint(); });
  view.goToButton->clicked.Add(*this, [this] { OnGoTo(); });
  ShowHint();
}

void DidYouKnowPopupState::ShowHint() {
  const auto& hint = Hints().hints.at(Hints().GetDidYouKnowIndexToDisplay());
  auto& view = *connector();
  view.film->Show(engine::Load<engine::Texture>(hint.film));
  Say(*view.featureDescriptionText, hint.number, "featuredescription", hint.description);
  Say(*view.goToFeatureText, hint.number, "gotofeature", hint.goTo);
  const bool next = Hints().NextHintEnabled(), goTo = Hints().GoToFeatureEnabled();
  view.nextHintButton->Owner().SetActive(next);
  view.goToButton->Owner().SetActive(goTo);
  view.okButton->Owner().SetActive(!next && !goTo);
  view.cancelButton->Owner().SetActive(next || goTo);
}

void DidYouKnowPopupState::OnNextHint() {
  Hints().SetNextDidYouKnowIndex();
  ShowHint();
}

void DidYouKnowPopupState::OnGoTo() {
  Manager::Get<StateMachineManager>().PopState();
  Hints().OnGoToState();
  Hints().SetNextDidYouKnowIndex();
}

void DidYouKnowPopupState::OnCancel() {
  Hints().SetNextDidYouKnowIndex();
  Manager::Get<StateMachineManager>().PopState();
}

}  // namespace States
