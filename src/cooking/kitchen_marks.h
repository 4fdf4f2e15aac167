// What is drawn over a kitchen: orders with their patience, clocks over the stoves, whom the cook
// goes to next, and what guests pay. It also takes the player's taps, so a canvas with a copy of
// "cooking/marks/marks" on it is all that a kitchen needs to be played.
#pragma once

#include "cooking/customer.h"
#include "cooking/storage_device.h"
#include "engine/canvas/image.h"
#include "engine/canvas/pointer.h"
#include "engine/canvas/text.h"

namespace Cooking {

/// Shows how far a clock is.
class Timer : public engine::Component {
 public:
  enum class Colors { RED, ORANGE, GREEN };

  engine::Ref<engine::Image> clockImage;  // goes round until nothing is left
  engine::Ref<engine::Object> clockHand;  // optional
  DESCRIBE(Timer, engine::Component, clockImage, clockHand)
  REQUIRED(clockImage)

  void Show(const Clock& clock, Colors color);
};

/// Stays over a place of the kitchen.
class KitchenMark : public engine::Component {
 public:
  DESCRIBE(KitchenMark, engine::Component)

 protected:
  /// False outside of a kitchen.
  bool PlaceAt(engine::vec3 place);
};

/// What a guest wants, and how he feels. A tap sends the cook to him, or tells how it is made.
class CookingOrderPanel : public KitchenMark {
 public:
  engine::Ref<engine::Image> productImage, face;
  std::vector<std::shared_ptr<engine::Sprite>> faces;  // from happy to angry
  engine::Ref<Timer> timer;
  std::shared_ptr<engine::Template> money;  // takes its place when he pays
  DESCRIBE(CookingOrderPanel, KitchenMark, productImage, face, faces, timer, money)
  REQUIRED(productImage, face, timer, money)

  void Init(Customer& customer);
  void OnGui() override;

 private:
  engine::Ref<Customer> customer_;
  engine::vec3 place_{0};
};

/// What cooks or lies ready on a stove. A tap sends the cook there.
class StoveMark : public KitchenMark {
 public:
  engine::Ref<engine::Image> productImage;
  engine::Ref<Timer> timer;
  DESCRIBE(StoveMark, KitchenMark, productImage, timer)
  REQUIRED(productImage, timer)

  void Init(TimeDeviceSlot& slot);
  void OnGui() override;

 private:
  engine::Ref<TimeDeviceSlot> slot_;
};

/// Over what the cook goes to.
class QueueMark : public KitchenMark {
 public:
  engine::Ref<engine::Text> number;
  DESCRIBE(QueueMark, KitchenMark, number)

  void Show(ITapObject& object, int place);
};

/// "+50" rises and fades.
class Money : public KitchenMark {
 public:
  float duration = 2;                // real seconds
  float screenPercentTravel = 0.3f;  // how far it rises, as a fraction of the screen's height
  float maxScale = 1.5f;             // reached after a quarter of the duration
  engine::Ref<engine::Text> text;
  DESCRIBE(Money, KitchenMark, duration, screenPercentTravel, maxScale, text)
  REQUIRED(text)

  void Init(engine::vec3 place, int value);
  void OnGui() override;

 private:
  engine::vec3 place_{0};
  float timer_ = 0;
};

class KitchenMarks : public engine::Component, public engine::PointerDown {
 public:
  std::shared_ptr<engine::Template> order, stove, queueMark;
  DESCRIBE(KitchenMarks, engine::Component, order, stove, queueMark)
  REQUIRED(order, stove, queueMark)

  /// The panel of a guest's order; none if he has none.
  CookingOrderPanel* PanelOf(const Customer& customer) const;

  void OnGui() override;
  void OnPointerDown(const engine::Pointer& finger) override;

 private:
  void ShowQueue();

  std::vector<std::pair<engine::Ref<engine::Component>, engine::Ref<KitchenMark>>> marks_;
  std::vector<engine::Ref<QueueMark>> queue_;
};

}  // namespace Cooking
