/*
 * Runs the screen of a day in progress and decides when a lesson may interrupt it. Guests to teach
 * about wait in `toTeach_`. Each update refreshes the figures and, unless a lesson is running,
 * records the one that has just ended and lets Teach choose another. The pause screen is pushed on
 * top of this one, and giving up from there abandons the wave and returns to the screen before the
 * day.
 */
#include "cooking/screens/cooking_gameplay_state.h"

#include <algorithm>
#include <utility>

#include "common/core/fill_in.h"
#include "cooking/screens/after_stage.h"
#include "cooking/screens/before_stage.h"
#include "cooking/work_controller.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/popups/toast_manager.h"

namespace States {

REGISTER_COMPONENT(CookingGameplayStateConnector)
REGISTER_COMPONENT(CookingGameplayState)
REGISTER_COMPONENT(CookingPauseStateConnector)
REGISTER_COMPONENT(CookingPauseState)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Cooking::WorkController;

namespace {
// Teach starts one of these lessons while its key reads 0 in the store, and UpdateState sets the
// key to 1 when the lesson has ended.
constexpr const char *TrashLessonShown = "trash.tutorial",
                     *RecipeLessonShown = "recipe.tutorial.shown";

/// True if the cook is idle and all stoves are empty, so that a lesson interrupts no work.
bool CookIsFree() {
  auto& kitchen = WorkController::Current();
  if (!kitchen.worker->heldProducts().empty() || !kitchen.worker->Queue().empty()) return false;
  // A finished dish that still lies on a stove counts as work, too.
  for (auto* stove : kitchen.workPlace->GetDevicesOfType<Cooking::TimeDevice>())
    if (!stove->GetPlacedProducts().empty()) return false;
  return true;
}

// A guest counts as eating from the payment until the seat is given up.
bool IsAnyGuestEating() {
  const auto guests = WorkController::Current().Owner().GetAllInChildren<Cooking::Customer>();
  return std::ranges::any_of(guests,
                             [](auto* guest) { return guest->paid() > 0 && guest->HasSeat(); });
}
}  // namespace

void CookingGameplayState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  // Forgets guests of an earlier day, and a lesson that was cut short. If its key stayed, the next
  // update would record that lesson as finished.
  toTeach_.clear();
  keyOfLesson_ = nullptr;
  connector()->pauseButton->clicked.Add(
      *this, [] { Manager::Get<StateMachineManager>().PushState<CookingPauseState>(); });
  WorkController::Current().StartWave();
  UpdateConnector();
}

// False while another screen, such as the pause screen, lies on top. The handlers of kitchen
// events then show nothing.
bool CookingGameplayState::isPlaying() {
  return Manager::Get<StateMachineManager>().IsCurrentStateA<CookingGameplayState>();
}

// The second condition keeps a pause screen from being pushed on top of another screen.
void CookingGameplayState::OnPause(bool paused) {
  if (paused && isPlaying()) Manager::Get<StateMachineManager>().PushState<CookingPauseState>();
}

void CookingGameplayState::UpdateState() {
  PellmorScreen::UpdateState();
  UpdateConnector();
  if (isTutorial()) return;
  // No lesson is running now, so the one with this key has ended. The exchange clears the key, so
  // it is stored only once.
  if (keyOfLesson_) engine::Store::Set(std::exchange(keyOfLesson_, nullptr), 1);
  Teach();
}

void CookingGameplayState::UpdateConnector() {
  const Cooking::Wave& wave = *WorkController::Current().wave;
  auto& view = *connector();
  view.clientsLeft->text = std::to_string(wave.customers.size() - wave.servedCustomers.size());
  // The time left stops at 0 when the day runs over its limit. With 65.4 seconds left this gives
  // 65, shown as 1:05; the ":0" supplies the leading zero.
  const int seconds = std::max(engine::RoundToInt(wave.timeLimit - wave.timer), 0);
  view.timeLeft->text = engine::Join(seconds / 60, seconds % 60 < 10 ? ":0" : ":", seconds % 60);
  view.currentEarnings->text = std::to_string(wave.moneyCollected);
  view.goalEarnings->text = std::to_string(wave.bonusGoal.moneyRequired);
  // The lower bound of 1 prevents a division by zero when no money is required. 30 coins of 120
  // give 0.25, and earnings beyond the goal give more than 1.
  view.earned->Set(static_cast<float>(wave.moneyCollected) /
                   static_cast<float>(std::max(wave.bonusGoal.moneyRequired, 1)));
}

// Only queues the guest, because the cook may be busy; Teach starts the lesson later.
void CookingGameplayState::ShowCustomerOrder(Cooking::Customer& customer) {
  toTeach_.push_back(customer);
}

// Starts at most one lesson per call, and only for the guest at the front. A lesson on an unknown
// dish comes before the trash lesson, and that before the recipe lesson. A guest with a known dish
// stays queued until the order panel exists and nobody is eating, and is then dropped even if no
// lesson is left to show.
void CookingGameplayState::Teach() {
  auto& data = WorkController::Current().workData;
  auto& lessons = *connector()->lessons;
  // The predicate also records dishes already served, and does so before it decides whether the
  // guest leaves the queue.
  std::erase_if(toTeach_, [&](const auto& guest) {
    // A player who serves a dish unaided needs no lesson on it.
    if (guest && guest->paid() > 0) data.ProductTutorialShown(guest->product().Key());
    return !guest || !guest->HasOrdered();
  });
  if (toTeach_.empty() || !CookIsFree()) return;
  Cooking::Customer& guest = *toTeach_.front();
  if (!data.WasProductTutorialShown(guest.product().Key())) {
    // `guest` refers to the customer and not to the queue's entry, so it can still be used after
    // the erase.
    toTeach_.erase(toTeach_.begin());
    return lessons.ShowTutorial(guest);
  }
  // The other lessons start only while no guest is eating, so that the player sees the payments.
  auto* panel = connector()->marks->PanelOf(guest);
  if (!panel || IsAnyGuestEating()) return;
  toTeach_.erase(toTeach_.begin());
  if (!engine::Store::GetInt(TrashLessonShown)) {
    keyOfLesson_ = TrashLessonShown;
    lessons.ShowTrashTutorial();
  } else if (!engine::Store::GetInt(RecipeLessonShown)) {
    keyOfLesson_ = RecipeLessonShown;
    lessons.ShowRecipeTutorial(guest, panel->Owner());
  }
}

void CookingGameplayState::ShowRecipeTutorial(Cooking::GameProduct& product) {
  if (isPlaying()) connector()->lessons->ShowRecipe(product);
}

void CookingGameplayState::OnHandsFull() {
  Manager::Get<ToastManager>().ShowToast(Common::Managers::TranslationsManager::GetText(
      "cooking.hands.full", "Both hands are full. Put something on the table!"));
}

void CookingGameplayState::OnLostTap(Cooking::ITapObject& object) {
  if (isPlaying()) connector()->marks->ShowLostTap(object);
}

void CookingGameplayState::OnFillIngredients() {
  if (!isPlaying()) return;
  auto& kitchen = WorkController::Current();
  const int price = kitchen.CalculateRestockPrice();
  // A player who can't pay gets the offer of an ad at once, without being asked about the refill.
  if (price > kitchen.workData.money()) return GameUI::CookingTopBar::OnWatchAd();
  auto question = std::make_shared<GenericPopupStateStartParameter>();
  question->configureMessage = [price](TranslateText& text) {
    text.translationKey = price ? "cooking.refill.paid" : "cooking.refill.free";
    text.defaultText = price ? "This crate is empty. Fill them all for {0} coins?"
                             : "This crate is empty. Fill them all?";
    FillIn(text, std::to_string(price));
  };
  question->configureLeftButton = GenericPopupStateStartParameter::Button("menu.cancel", "Cancel");
  question->configureRightButton = GenericPopupStateStartParameter::Button("menu.ok", "OK", [] {
    // The kitchen may be gone by the time the player answers. The popup closes in either case.
    if (WorkController::Exists()) WorkController::Current().TryToRefill();
    Manager::Get<StateMachineManager>().PopState();
  });
  Manager::Get<StateMachineManager>().PushState<GenericPopupState>(question);
}

void CookingGameplayState::EndWave() {
  Manager::Get<StateMachineManager>().SetState<CookingAfterStageState>();
}

void CookingPauseState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  connector()->resumeButton->clicked.Add(*this,
                                         [] { Manager::Get<StateMachineManager>().PopState(); });
  connector()->leaveButton->clicked.Add(*this, [this] { AskToLeave(); });
}

void CookingPauseState::AskToLeave() {
  using Popup = GenericPopupStateStartParameter;
  auto question = std::make_shared<Popup>();
  question->configureMessage =
      Popup::Text("cooking.give.up.question", "Begin the day again?\nToday's coins are lost.");
  question->configureLeftButton = Popup::Button("menu.cancel", "Cancel");
  question->configureRightButton =
      Popup::DestructiveButton("cooking.give.up.yes", "Begin again", OnLeave);
  Manager::Get<StateMachineManager>().PushState<GenericPopupState>(question);
}

// The order matters. The wave is left first, because the screen before the day generates a new one
// as soon as it starts. The question and the pause screen are then popped, so that SetState acts
// on the gameplay screen beneath them.
void CookingPauseState::OnLeave() {
  WorkController::Current().LeaveWave();
  auto& screens = Manager::Get<StateMachineManager>();
  screens.PopStatesUntil<CookingGameplayState>();
  screens.SetState<CookingBeforeStageState>();
}

}  // namespace States
