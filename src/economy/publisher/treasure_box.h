#pragma once

#include "engine/animation/animator.h"
#include "engine/canvas/button.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"

/// The treasure box in the coin shop. It opens when the player presses its button faster than its
/// bar drains. It can be opened once a day, and pays as much as the free chest.
class TreasureBoxManager : public engine::Component {
 public:
  engine::Ref<engine::Slider> BoxSlider;
  engine::Ref<engine::Area> mark;  // shows how far the bar must be filled to open the treasure box
  engine::Ref<engine::Button> button;
  engine::Ref<engine::Animator> box;
  engine::Ref<engine::Text> prize;
  /// The "tomorrow" notice that replaces the bar and the button once the treasure box is open.
  engine::Ref<engine::Object> tomorrow;
  float MaxValue = 12;
  float LostSpeed = 2;  // how much the bar drains in a real second; a full bar is MaxValue
  DESCRIBE(TreasureBoxManager, engine::Component, BoxSlider, mark, button, box, prize, tomorrow,
           MaxValue, LostSpeed)
  REQUIRED(BoxSlider, mark, button, box, prize, tomorrow)

  void OnStart() override;
  void OnFrame() override;

 private:
  void Close();
  void Open(int coins);
  void OnClickOpenBox();

  float randomIncrement_ = 0, triggerValue_ = 0;
  bool isFinish_ = false;
};
