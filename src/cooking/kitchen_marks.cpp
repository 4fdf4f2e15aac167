/*
 * Draws the widgets over a kitchen and passes the player's taps to the cook. KitchenMarks creates
 * a mark for each customer who has ordered and each filled stove slot; from then on the mark
 * updates itself in OnGui and destroys itself when its subject is gone, and KitchenMarks drops its
 * entry on a later pass. Taps on marks and taps on the scene both go to the kitchen's worker,
 * whose queue is shown by a reused set of marks.
 */
#include "cooking/kitchen_marks.h"

#include "common/core/easing.h"
#include "common/scene/renderers_bounds.h"
#include "cooking/work_controller.h"
#include "engine/canvas/area.h"
#include "engine/canvas/button.h"
#include "framework/audio/mixers_manager.h"
#include "player/input/player_input_info.h"

namespace Cooking {

REGISTER_COMPONENT(Timer)
REGISTER_COMPONENT(CookingOrderPanel)
REGISTER_COMPONENT(StoveMark)
REGISTER_COMPONENT(QueueMark)
REGISTER_COMPONENT(Money)
REGISTER_COMPONENT(KitchenMarks)

void Timer::Show(const Clock& clock, Colors color) {
  constexpr engine::Color TimerColors[] = {
      {0.96f, 0.3f, 0.25f, 1}, {1, 0.62f, 0.2f, 1}, {0.36f, 0.8f, 0.29f, 1}};
  clockImage->color = TimerColors[static_cast<int>(color)];
  // A progress of 0.25 leaves 0.75 of the dial filled and turns the hand to -90 degrees.
  clockImage->fillAmount = 1 - clock.progress();
  if (clockHand) clockHand->SetLocalAngles({0, 0, -360 * clock.progress()});
}

bool KitchenMark::PlaceAt(engine::vec3 position) {
  const auto* parentArea = Owner().Parent()->Get<engine::Area>();
  // The order, stove and money marks destroy themselves on false, so they don't outlive the
  // kitchen.
  if (!parentArea || !WorkController::Exists()) return false;
  const auto pixel = WorkController::Current().mainCam->ToScreen(position);
  Owner().GetOrAdd<engine::Area>().position = parentArea->FromScreen(engine::vec2(pixel));
  return true;
}

// Orders

void CookingOrderPanel::Init(Customer& customer) {
  customer_ = customer;
  productImage->sprite = customer.product().sprite;
  Owner().GetOrAdd<engine::Button>().clicked.Add(*this, [this] {
    if (customer_) WorkController::Current().worker->Tap(*customer_);
  });
  OnGui();
}

void CookingOrderPanel::OnGui() {
  if (!customer_ || !customer_->HasOrdered() || !PlaceAt(customer_->orderPivot->Position())) {
    // A customer who leaves without paying gets no popup. The popup is made under the panel's
    // parent, because the panel itself is destroyed next.
    if (customer_ && customer_->paid() > 0)
      engine::Instantiate(*money, Owner().Parent())
          .Get<Money>()
          ->Init(customer_->orderPivot->Position(), customer_->paid());
    return engine::Destroy(&Owner());
  }
  // The guest's mood gets worse at 50 % and at 80 % of his waiting time.
  const float waited = customer_->timer().progress();
  const int mood = waited < 0.5f ? 0 : waited < 0.8f ? 1 : 2;
  constexpr Timer::Colors Moods[] = {Timer::Colors::GREEN, Timer::Colors::ORANGE,
                                     Timer::Colors::RED};
  timer->Show(customer_->timer(), Moods[mood]);
  // If there are fewer than three sprites, the face keeps its last picture while the dial's color
  // still changes.
  if (mood < std::ssize(faces)) face->sprite = faces[mood];
  const float shake = mood == 2 ? 4 * std::sin(30 * static_cast<float>(engine::Clock::Time())) : 0;
  Owner().SetLocalAngles({0, 0, shake});
}

// Stoves

void StoveMark::Init(TimeDeviceSlot& slot) {
  slot_ = slot;
  Owner().GetOrAdd<engine::Button>().clicked.Add(*this, [this] {
    if (slot_) WorkController::Current().worker->Tap(*slot_);
  });
  OnGui();
}

void StoveMark::OnGui() {
  const GameProduct* product = slot_ ? slot_->placedItem() : nullptr;
  // The mark ends when its slot is emptied. KitchenMarks then makes another one for the next
  // product.
  if (!product || !PlaceAt(slot_->TimerPosition())) return engine::Destroy(&Owner());
  const auto status = slot_->status();
  const bool cooks = status == TimeDeviceSlot::Status::COOKING;
  productImage->sprite = product->sprite;
  productImage->color.a = cooks ? 0.4f : 1;
  timer->Owner().SetActive(status != TimeDeviceSlot::Status::IDLE);
  timer->Show(slot_->timer(), cooks ? Timer::Colors::GREEN : Timer::Colors::RED);
  // The mark of a burning dish pulses faster and faster.
  const bool burns = status == TimeDeviceSlot::Status::BURNING;
  // The pulse's phase after t seconds is 4t + t * t, so its speed is 4 + 2t: 4 at the start and 10
  // after 3 seconds. The scale stays between 0.93 and 1.07.
  const float waited = slot_->timer().duration - slot_->timer().timeLeft;
  Owner().SetLocalScale(engine::vec3(burns ? 1 + 0.07f * std::sin(waited * (4 + waited)) : 1));
}

// The cook's queue

void QueueMark::Show(ITapObject& object, int index) {
  const engine::Object& thing = object.GetSceneObject();
  PlaceAt(thing.Position() + Common::Utils::RenderersBounds::MiddlePoint(thing));
  // The first object gets no number; the second shows 2.
  if (number) number->text = index > 0 ? std::to_string(index + 1) : "";
}

// Coins

void Money::Init(engine::vec3 position, int value) {
  position_ = position;
  text->text = "+" + std::to_string(value);
  OnGui();
}

void Money::OnGui() {
  const float elapsed = timer_ / duration;
  if (elapsed > 1 || !PlaceAt(position_)) return engine::Destroy(&Owner());
  using Common::Utils::Easing::Ease;
  using enum Common::Utils::EaseType;
  constexpr float GrowthEnd = 0.25f, LastScale = 0.8f;
  const float travel = screenPercentTravel * Owner().Parent()->Get<engine::Area>()->Size().y;
  // PlaceAt has just reset the position, so the rise is an offset from the world position and
  // doesn't add up over the frames.
  Owner().Get<engine::Area>()->position.y += Ease(OutQuart, 0, travel, elapsed);
  // With a duration of 2, the popup grows to maxScale in the first 0.5 seconds and shrinks to 0.8
  // in the other 1.5.
  Owner().SetLocalScale(engine::vec3(
      elapsed <= GrowthEnd
          ? Ease(OutQuint, 1, maxScale, elapsed / GrowthEnd)
          : Ease(OutCirc, maxScale, LastScale, (elapsed - GrowthEnd) / (1 - GrowthEnd))));
  text->color.a = Ease(InQuart, 1, 0, elapsed);
  timer_ += engine::Clock::UnscaledDelta();
}

// The creation of marks

CookingOrderPanel* KitchenMarks::PanelOf(const Customer& customer) const {
  for (const auto& [shown, mark] : marks_)
    if (shown == &customer) return dynamic_cast<CookingOrderPanel*>(mark.Get());
  return nullptr;
}

void KitchenMarks::ShowLostTap(ITapObject& object) {
  engine::Instantiate(*lostTap, &Owner()).Get<QueueMark>()->Show(object, 0);
  Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::DANCE_WRONG);
}

void KitchenMarks::OnGui() {
  // This must come first: an entry whose mark has destroyed itself would otherwise stop `mark`
  // from making a new one for the same slot.
  std::erase_if(marks_, [](const auto& entry) { return !entry.first || !entry.second; });
  if (!WorkController::Exists()) return;
  // The null pointer argument is never read; it only tells the lambda which class of mark to make.
  auto mark = [this]<class Mark>(auto& shown, const engine::Template& look, Mark*) {
    for (const auto& entry : marks_)
      if (entry.first == &shown) return;
    auto& made = *engine::Instantiate(look, &Owner()).template Get<Mark>();
    marks_.emplace_back(shown, made);
    made.Init(shown);
  };
  auto& kitchen = WorkController::Current();
  for (auto* customer : kitchen.Owner().GetAllInChildren<Customer>())
    if (customer->HasOrdered()) mark(*customer, *order, static_cast<CookingOrderPanel*>(nullptr));
  for (auto* device : kitchen.workPlace->GetDevicesOfType<TimeDevice>())
    for (auto* slot : device->Owner().GetAllInChildren<TimeDeviceSlot>())
      if (slot->placedItem()) mark(*slot, *stove, static_cast<StoveMark*>(nullptr));
  ShowQueue();
}

void KitchenMarks::ShowQueue() {
  const auto objects = WorkController::Current().worker->Queue();
  while (queue_.size() < objects.size())
    queue_.push_back(engine::Instantiate(*queueMark, &Owner()).Get<QueueMark>());
  for (std::size_t i = 0; i < queue_.size(); ++i) {
    queue_[i]->Owner().SetActive(i < objects.size());
    if (i < objects.size()) queue_[i]->Show(*objects[i], static_cast<int>(i));
  }
}

void KitchenMarks::OnFrame() {
  Gameplay::PlayerInputInfo::inputArea = Owner().Get<GameUI::SimpleRepeatButton>();
  const auto finger = Gameplay::PlayerInputInfo::inputInfo();
  // Only the frame in which a touch begins counts, so a held finger gives one tap.
  if (finger.phase != engine::Touch::Phase::Began || !WorkController::Exists()) return;
  if (WorkController::Current().worker->TapAt(finger.position))
    Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::BUTTON_CLICK);
  ShowQueue();
}

}  // namespace Cooking
