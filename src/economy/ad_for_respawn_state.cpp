/*
 * Offers a player who has lost another try in return for a rewarded video. StartState builds a
 * generic popup whose right button leads to Ask, which requests the video. The answer comes back
 * through a callback and ends in `onAccept` or in ShowFailure. `offer_` ties the two ends
 * together, since an answer counts just while the offer it was asked for is still the current one.
 */
#include "economy/ad_for_respawn_state.h"

#include "common/core/fill_in.h"
#include "economy/publisher/rm.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "ports/survival.h"

namespace States {

REGISTER_COMPONENT(AdForRespawnState)

void AdForRespawnState::StartState(const StartParameterPtr& parameter) {
  using Popup = GenericPopupStateStartParameter;
  const auto asked = std::dynamic_pointer_cast<AdForRespawnStartParameter>(parameter);
  if (!asked) throw std::runtime_error("Wrong start parameter used!");
  offer_ = asked;
  asksUntil_ = 0;
  auto popup = std::make_shared<Popup>();
  popup->configureTitle = Popup::Text(asked->titleTextKey, asked->titleText);
  popup->configureMessage = [asked](TranslateText& text) {
    const auto points = SurvivalScore::get().leaderboardPoints();
    text.Owner().SetActive(points.has_value());
    if (!points) return;
    text.translationKey = asked->aditionalTexts.translationKey;
    text.defaultText = asked->aditionalTexts.defaultText;
    text.AddVisitor([number = engine::Join(*points)](const std::string& message) {
      // With the number 250, "Score: {0}!" becomes "Score: 250!", while "Your score: " becomes
      // "Your score: 250".
      return message.find("{0}") == message.npos ? message + number
                                                 : Common::Utils::FillIn(message, number);
    });
  };
  popup->configureRightButton =
      Popup::Button(asked->buttonOkTextKey, asked->buttonOkText, [this] { Ask(); });
  popup->configureLeftButton =
      Popup::Button(asked->buttonCancelTextKey, "No, thanks", asked->onRefuse);
  GenericPopupTitleState::StartState(popup);
  // A player who has just lost a fight may still shoot.
  WaitForPause(*connector()->leftButton, INFINITY);
  WaitForPause(*connector()->rightButton);
}

void AdForRespawnState::FinishState() {
  offer_.reset();
  GenericPopupTitleState::FinishState();
}

void AdForRespawnState::Ask() {
  const double now = engine::Clock::SinceStart();
  // Presses are ignored while a request is pending, but after the time-out a new one may be made
  // even if no answer came.
  if (now < asksUntil_) return;
  asksUntil_ = now + WatchXAdsPopUpState::CALLBACK_TIME_OUT;
  // Captures the offer along with the screen, because the same screen may by then be showing
  // another offer.
  auto answer = [screen = engine::Ref(*this), asked = offer_](bool granted) {
    if (!screen || screen->offer_ != asked) return;  // the popup was closed meanwhile
    screen->asksUntil_ = 0;
    if (!granted) return screen->ShowFailure();
    if (asked->onAccept) asked->onAccept();
  };
  Common::Managers::Manager::Get<Common::Managers::StatsManager>().AdShownWithReason(
      autoAdsConfig().properAdReason);
  RM::PostReward(offer_->rewardedTag, answer, [answer] { answer(false); });
}

void AdForRespawnState::ShowFailure() {
  const auto error = GenericPopupStateStartParameter::OnAdShowError({}, {});
  const GenericPopupStateConnector& view = *connector();
  view.message->Owner().SetActive(true);
  // The score visitor from StartState would otherwise still add the number to the error text.
  view.message->ClearVisitors();
  error->configureMessage(*view.message);
  view.message->ForceRefresh();
  error->configureTitle(*view.title);
  view.title->ForceRefresh();
}

}  // namespace States
