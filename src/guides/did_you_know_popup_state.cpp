/*
 * Shows one hint of DidYouKnowManager at a time and handles the popup's buttons. The popup keeps
 * no hint index of its own: ShowHint and PlayVideo ask the manager for the current one. Each
 * handler therefore depends on whether it advances the index before or after its other calls.
 */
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

void SetText(TranslateText& text, int hint, const std::string& key, const std::string& english) {
  text.translationKey = engine::Join("didyouknow.", hint, ".", key);
  text.defaultText = english;
  text.ForceRefresh();
}
}  // namespace

// The moment is tested first because a true answer from HasToShowDidYouKnow counts as a hint
// shown. Asked at another moment, the manager would count a hint that nobody sees.
bool DidYouKnowPopupState::WantsToOpen(Moment moment) {
  return moment == Moment::Rest && Hints().HasToShowDidYouKnow();
}

void DidYouKnowPopupState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& view = *connector();
  view.cancelButton->clicked.Add(*this, [this] { OnCancel(); });
  view.playButton->clicked.Add(*this, [this] { PlayVideo(); });
  view.okButton->clicked.Add(*this, [this] { OnCancel(); });
  view.nextHintButton->clicked.Add(*this, [this] { OnNextHint(); });
  view.goToButton->clicked.Add(*this, [this] { OnGoTo(); });
  ShowHint();
}

void DidYouKnowPopupState::ShowHint() {
  const int index = Hints().GetDidYouKnowIndexToDisplay();
  const auto& hint = Hints().hints.at(index);
  auto& view = *connector();
  // A hint with a still picture plays its video when the picture is clicked, others play it at
  // once.
  const std::string picture = Hints().GetPlayImageFilePath(index);
  // PlayVideo reads this sprite too, so it must be set, or cleared from the previous hint, before
  // the call below.
  view.playButtonImage->sprite = picture.empty() ? nullptr : engine::Load<engine::Sprite>(picture);
  view.playButton->Owner().SetActive(true);
  view.film->Owner().SetActive(false);
  if (!view.playButtonImage->sprite) PlayVideo();
  SetText(*view.featureDescriptionText, hint.number, "featuredescription", hint.description);
  SetText(*view.goToFeatureText, hint.number, "gotofeature", hint.goTo);
  const bool next = Hints().NextHintEnabled(), goTo = Hints().GoToFeatureEnabled();
  view.nextHintButton->Owner().SetActive(next);
  view.goToButton->Owner().SetActive(goTo);
  // Exactly one of OK and Cancel is visible, and WayOut relies on that. A lone hint without a
  // feature to go to gets OK.
  view.okButton->Owner().SetActive(!next && !goTo);
  view.cancelButton->Owner().SetActive(next || goTo);
}

void DidYouKnowPopupState::PlayVideo() {
  auto& view = *connector();
  const std::string path = Hints().GetVideoFilePath(Hints().GetDidYouKnowIndexToDisplay());
  const auto sheet = path.empty() ? nullptr : engine::Load<engine::Texture>(path);
  // Without a sheet the still picture stays, if there is one, and the film is hidden.
  view.playButton->Owner().SetActive(!sheet && view.playButtonImage->sprite);
  view.film->Owner().SetActive(sheet != nullptr);
  view.film->Show(sheet);
}

void DidYouKnowPopupState::OnNextHint() {
  Hints().SetNextDidYouKnowIndex();
  ShowHint();
}

void DidYouKnowPopupState::OnGoTo() {
  // The index advances last, because OnGoToState opens the feature of the current hint.
  Manager::Get<StateMachineManager>().PopState();
  Hints().OnGoToState();
  Hints().SetNextDidYouKnowIndex();
}

void DidYouKnowPopupState::OnCancel() {
  Hints().SetNextDidYouKnowIndex();
  Manager::Get<StateMachineManager>().PopState();
}

}  // namespace States
