/*
 * Shows an offer and carries the answer back to whoever made it. Ask requests a video, or skips
 * that for an offer paid in coins, and OnAnswer receives the result. A grant closes the popup
 * first: the callback moves from OnAnswer through FinishState to OnFrame, so it can safely open
 * another screen. waitsUntil_ is both the deadline and the sign that an answer is still wanted.
 */
#include "economy/watch_x_ads_pop_up_state.h"

#include "common/core/fill_in.h"
#include "economy/publisher/rm.h"
#include "engine/canvas/image.h"
#include "engine/core/clock.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Common::Managers::StatsManager;

REGISTER_COMPONENT(WatchXAdsPopUpStateConnector)
REGISTER_COMPONENT(WatchXAdsPopUpState)

void WatchXAdsPopUpState::StartState(const StartParameterPtr& parameter) {
  auto offer = std::dynamic_pointer_cast<WatchXAdsPopUpStateStartParameter>(parameter);
  if (!offer) throw std::runtime_error("Wrong start parameter used!");
  // Set before the base class starts the screen; an offer that goes straight to the video makes no
  // sound.
  playSoundOnStart = !offer->immediatelyAd;
  PellmorScreen::StartState(parameter);
  offer_ = std::move(offer);
  WatchXAdsPopUpStateConnector& view = *connector();
  view.returnButton->clicked.Add(*this, [] { Manager::Get<StateMachineManager>().PopState(); });
  view.unlockButton->clicked.Add(*this, [this] { Ask(); });
  view.popupDescription->translationKey = offer_->translationKey;
  view.popupDescription->defaultText = offer_->description;
  view.popupDescription->AddVisitor([number = offer_->numberOfAdsNeeded](const std::string& text) {
    return Common::Utils::FillIn(text, number);
  });
  view.popupDescription->ForceRefresh();
  if (offer_->configWatchButton) offer_->configWatchButton(*view.unlockButtonText);
  view.unlockButtonText->ForceRefresh();
  for (const auto& sprite : offer_->voxelSpritesToUnlock) {
    auto& tile = engine::Instantiate(*view.blockToUnlockTemplate, view.blocksToUnlockContainer);
    tile.Find("picture")->Get<engine::Image>()->sprite = sprite;
    tile.SetActive(true);
  }
  view.blocksToUnlockContainer->SetActive(!offer_->voxelSpritesToUnlock.empty());
  view.purse->SetActive(offer_->costsCoins);
  Wait(false);
  if (offer_->immediatelyAd) Ask();
}

void WatchXAdsPopUpState::Wait(bool waiting) {
  waitsUntil_ = waiting ? engine::Clock::SinceStart() + CALLBACK_TIME_OUT : 0;
  connector()->waitingOverlayObject->SetActive(waiting);
  connector()->mainWindow->SetActive(!waiting);
}

void WatchXAdsPopUpState::Ask() {
  if (offer_->costsCoins) return OnAnswer(true);
  Wait(true);
  // All popups share this one screen, so an answer to an earlier popup's request must be ignored.
  RM::PostReward(offer_->rewardedTag, [screen = engine::Ref(*this), asked = offer_](bool granted) {
    // Drops the answer if the screen is gone, if the wait has ended by time-out or closing, or if
    // another offer is now shown.
    if (!screen || !screen->waitsUntil_ || screen->offer_ != asked) return;
    if (granted && screen->RecordsEveryVideo()) screen->RecordVideo();
    screen->OnAnswer(granted);
  });
}

void WatchXAdsPopUpState::OnAnswer(bool granted) {
  Wait(false);
  // Holds its own reference to the offer, because FinishState resets offer_ before the call is
  // made.
  auto tell = [offer = offer_, granted] {
    if (offer->onSuccess) offer->onSuccess(granted);
  };
  // A refusal in an ordinary popup is told at once, since the popup stays open for another try.
  if (!granted && !offer_->immediatelyAd) return tell();
  callOnClose_ = tell;
  Manager::Get<StateMachineManager>().PopState();
}

void WatchXAdsPopUpState::FinishState() {
  waitsUntil_ = 0;
  offer_.reset();
  // If the player just closed the popup, callOnClose_ is empty and so nothing is called.
  callNextFrame_ = std::exchange(callOnClose_, nullptr);
  PellmorScreen::FinishState();
}

void WatchXAdsPopUpState::OnFrame() {
  // The member is emptied before the call, so a callback that reopens this screen can't be run
  // twice.
  if (const auto tell = std::exchange(callNextFrame_, nullptr)) tell();
}

void WatchXAdsPopUpState::UpdateState() {
  PellmorScreen::UpdateState();
  if (!waitsUntil_ || engine::Clock::SinceStart() <= waitsUntil_) return;
  RecordVideo();
  OnAnswer(true);
}

void WatchXAdsPopUpState::RecordVideo() const {
  auto& stats = Manager::Get<StatsManager>();
  stats.AdShownWithReason(offer_->reason);
  stats.RewardedAdShown();
}

}  // namespace States
