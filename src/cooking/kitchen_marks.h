// The widgets drawn over a kitchen: orders, stove timers, the cook's queue and payments. A canvas
// with a copy of "cooking/marks/marks" is all the UI that a kitchen needs.
#pragma once

#include "cooking/customer.h"
#include "cooking/storage_device.h"
#include "engine/canvas/image.h"
#include "engine/canvas/pointer.h"
#include "engine/canvas/text.h"

namespace Cooking {

/// A round dial that shows the remaining time of a Clock.
class Timer : public engine::Component {
 public:
  enum class Colors { RED, ORANGE, GREEN };

  engine::Ref<engine::Image> clockImage;  // the dial; its fill shrinks from 1 to 0 as time runs out
  engine::Ref<engine::Object> clockHand;  // the dial's optional hand; turns once as time runs out
  DESCRIBE(Timer, engine::Component, clockImage, clockHand)
  REQUIRED(clockImage)

  void Show(const Clock& clock, Colors color);
};

/// Base of the widgets that follow a world position in the kitchen.
class KitchenMark : public engine::Component {
 public:
  DESCRIBE(KitchenMark, engine::Component)

 protected:
  /// Moves the widget over a world position. Returns false if no kitchen is loaded.
  bool PlaceAt(engine::vec3 position);
};

/// Shows a customer's order and mood. A tap sends the cook to serve it, or opens its recipe.
class CookingOrderPanel : public KitchenMark {
 public:
  engine::Ref<engine::Image> productImage, face;
  std::vector<std::shared_ptr<engine::Sprite>> faces;  // from happy to angry
  engine::Ref<Timer> timer;
  std::shared_ptr<engine::Template> money;  // the popup that is spawned when the customer pays
  DESCRIBE(CookingOrderPanel, KitchenMark, productImage, face, faces, timer, money)
  REQUIRED(productImage, face, timer, money)

  void Init(Customer& customer);
  void OnGui() override;

 private:
  engine::Ref<Customer> customer_;
};

/// Shows the product and the timer of a stove's slot. A tap sends the cook there.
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

/// Marks an object in the cook's queue with its place in that queue.
class QueueMark : public KitchenMark {
 public:
  engine::Ref<engine::Text> number;
  DESCRIBE(QueueMark, KitchenMark, number)

  void Show(ITapObject& object, int index);
};

/// The popup of a payment: a text such as "+50" that rises and fades.
class Money : public KitchenMark {
 public:
  float duration = 2;                // real seconds that the popup lasts
  float screenPercentTravel = 0.3f;  // how far the popup rises, as a fraction of the screen height
  float maxScale = 1.5f;  // the popup's largest scale, reached after a quarter of `duration`
  engine::Ref<engine::Text> text;
  DESCRIBE(Money, KitchenMark, duration, screenPercentTravel, maxScale, text)
  REQUIRED(text)

  void Init(engine::vec3 position, int value);
  void OnGui() override;

 private:
  engine::vec3 position_{0};
  float timer_ = 0;
};

class KitchenMarks : public engine::Component {
 public:
  std::shared_ptr<engine::Template> order, stove, queueMark;
  std::shared_ptr<engine::Template> lostTap;  // a QueueMark that destroys itself
  DESCRIBE(KitchenMarks, engine::Component, order, stove, queueMark, lostTap)
  REQUIRED(order, stove, queueMark, lostTap)

  /// Returns the panel of a customer's order, or null if none is shown.
  CookingOrderPanel* PanelOf(const Customer& customer) const;
  /// Shows that the cook doesn't come to an object that the player has tapped.
  void ShowLostTap(ITapObject& object);

  void OnGui() override;
  /// Passes a new tap on the kitchen's scene to the cook, and updates the queue marks.
  void OnFrame() override;

 private:
  void ShowQueue();

  std::vector<std::pair<engine::Ref<engine::Component>, engine::Ref<KitchenMark>>> marks_;
  std::vector<engine::Ref<QueueMark>> queue_;
};

}  // namespace Cooking
