#pragma once

#include "engine/graphics/camera.h"
#include "screens/widgets/simple_repeat_button.h"

/// Looks down on a thing that the player places, follows it softly, and circles around it when he
/// drags a finger or the mouse over the screen. Runs in real time.
class IsometricCamera : public engine::Component {
 public:
  static constexpr float MIN_HEIGHT = 5, TIME_STEP = 0.02f;  // units; seconds
  float cameraAngleSpeed = 10;                               // degrees for each inch
  float wheelSpeed = 15;                                     // degrees for each notch
  float cameraSpeed = 0.5f;                                  // the larger, the faster it follows
  float height = 15;                                         // over the largest things
  float angle = 60;                                          // of its view, downwards
  DESCRIBE(IsometricCamera, engine::Component, cameraAngleSpeed, wheelSpeed, cameraSpeed, height,
           angle)

  /// `objectSize` is the thing's largest side, in cells.
  void Init(GameUI::SimpleRepeatButton& dragButton, engine::Object& pivot, float objectSize);
  /// Looks from there: 0 is from the side of the low z, 90 from that of the high x.
  void LookFrom(float degrees) { currentYAngle_ = degrees; }
  float modifiedHeight() const { return modifiedHeight_; }
  float groundDistance() const { return groundDistance_; }
  float currentYAngle() const { return currentYAngle_; }

  void OnFrame() override;

 private:
  void Turn();
  void RiseOverHills();
  void Step();

  engine::Ref<GameUI::SimpleRepeatButton> dragButton_;
  engine::Ref<engine::Object> pivot_;
  engine::vec3 destPosition_{0};
  float currentYAngle_ = 0, groundDistance_ = 0, modifiedHeight_ = 0;
  float timer_ = 0;  // real time that no step was taken for yet
};
