/*
 * Shows queued messages one after another. Show merges or queues a message, ShowNext puts the
 * front one on screen, and the HideLater routine hides it and calls ShowNext again. Instances
 * without their own place share onScreen and waiting: one that finds the place taken joins the
 * list, and EndTurn calls ShowNext on those listed when the place becomes free.
 */
#include "screens/popups/top_notification.h"

#include "engine/animation/animator.h"
#include "engine/canvas/text.h"
#include "framework/managers/canvas_manager.h"

REGISTER_COMPONENT(TopNotification)

using Common::Managers::CanvasManager;
using Common::Managers::Manager;

namespace {
// Notifications without `hasOwnPlace` share one place on the screen.
engine::Ref<TopNotification> onScreen;              // the one that is shown there now
std::vector<engine::Ref<TopNotification>> waiting;  // those that wait for the place
}  // namespace

void TopNotification::Show(Information information) {
  // shown_ still holds the old message after its turn, so showing_ has to be tested first.
  if (showing_ && Joins(*shown_, *information)) return;
  for (const auto& waiting : queue_)
    if (Joins(*waiting, *information)) return;
  queue_.push_back(std::move(information));
  ShowNext();
}

float TopNotification::LongestWait() const {
  if (queue_.empty()) return 0;
  float seconds = showing_ ? shown_->timeToHide : 0;
  for (const auto& message : queue_) seconds += message->timeToHide;
  // The newest message's own time doesn't count. With 1.5 s on screen and 1.5 s and 2 s queued,
  // the sum is 5 and the result 3.
  return seconds - queue_.back()->timeToHide;
}

void TopNotification::ShowNext() {
  if (showing_ || queue_.empty()) return;
  const engine::Object* parent = Owner().Parent();
  if (!queue_.front()->setOnTop && parent && !parent->Active())
    return Owner().SetActive(true);  // OnEnabled shows the notification once the screen is visible
  if (!hasOwnPlace) {
    // The message is still in queue_ here, so it isn't lost while this notification waits.
    if (onScreen && onScreen != this) return waiting.push_back(*this);
    onScreen = *this;
  }
  shown_ = std::move(queue_.front());
  queue_.pop_front();
  // Set before PrepareToShow, which activates the object: if that leads to OnEnabled, its ShowNext
  // returns at once.
  showing_ = true;
  PrepareToShow(shown_->setOnTop);
  Trigger("Show");
  SetElement(*shown_);
  hiding_ = StartRoutine(HideLater(shown_->timeToHide));
}

void TopNotification::EndTurn() {
  showing_ = false;
  // A notification that doesn't hold the shared place must not free it for the others.
  if (onScreen != this) return;
  onScreen = nullptr;
  // The list is emptied first, because ShowNext adds those that still find the place taken to it
  // again.
  for (TopNotification* notice : std::exchange(waiting, {}))
    if (notice) notice->ShowNext();
}

// The message on screen is dropped, but the queue stays, and OnEnabled goes on with it.
void TopNotification::OnDisabled() {
  hiding_.Stop();
  EndTurn();
}

engine::Routine TopNotification::HideLater(float timeToHide) {
  co_await engine::RealSeconds(timeToHide);
  Trigger("Hide");
  co_await engine::RealSeconds(hideAnimationTime);
  // showing_ stays true until the hide animation is over. Waiting notifications get the place
  // before this one's next message.
  EndTurn();
  ShowNext();
}

void TopNotification::PrepareToShow(bool setAtTop) {
  Owner().SetActive(true);
  if (!setAtTop) return;
  engine::Object& outer = parentTransform ? *parentTransform : Owner();
  outer.SetParent(&Manager::Get<CanvasManager>().canvas().Owner(), engine::Placement::KeepLocal);
  outer.SetAsLastSibling();
}

void TopNotification::SetElement(const ShowInformation& information) {
  if (auto* text = Owner().GetInChildren<engine::Text>()) text->text = information.information;
}

void TopNotification::Withdraw(const std::string& text) {
  std::erase_if(queue_, [&](const Information& message) { return message->information == text; });
  if (!showing_ || shown_->information != text) return;
  Owner().SetActive(false);
  ShowNext();
}

void TopNotification::HideImmediately() {
  Forget();
  Owner().SetActive(false);
}

std::deque<TopNotification::Information> TopNotification::Postpone() {
  if (showing_) queue_.push_front(shown_);
  // The queue is taken out before HideImmediately, which would clear it.
  auto all = std::exchange(queue_, {});
  HideImmediately();
  return all;
}

void TopNotification::Forget() {
  hiding_.Stop();  // otherwise the routine would hide the next message
  queue_.clear();
  EndTurn();
}

void TopNotification::Trigger(const char* name) {
  if (auto* animator = Owner().GetInChildren<engine::Animator>()) animator->SetTrigger(name);
}
