#pragma once

#include "engine/graphics/camera.h"
#include "screens/widgets/simple_repeat_button.h"

/// The placement screen's camera. It looks down on the object, follows it smoothly, and orbits it
/// when the player drags or turns the wheel. It runs in real time.
class IsometricCamera : public engine::Component {
 public:
  /// The camera's base height above the smallest objects, and the seconds in one fixed step of its
  /// motion.
  static constexpr float MIN_HEIGHT = 5, TIME_STEP = 0.02f;
  float cameraAngleSpeed = 10;  // degrees per inch dragged
  float wheelSpeed = 15;        // degrees of orbit per mouse wheel notch
  float cameraSpeed = 0.5f;     // how fast the camera follows its target; 20 means no lag
  /// The camera's base height above objects of 16 cells or more; it is lower for smaller ones.
  float height = 15;
  float angle = 60;  // the camera's downward pitch, in degrees
  DESCRIBE(IsometricCamera, engine::Component, cameraAngleSpeed, wheelSpeed, cameraSpeed, height,
           angle)

  /// Starts following `pivot`; dragging on `dragButton` orbits it. `objectSize` is the object's
  /// longest side, in cells.
  void Init(GameUI::SimpleRepeatButton& dragButton, engine::Object& pivot, float objectSize);
  /// Sets the orbit angle: at 0 the camera is on the object's -z side, at 90 on its +x side.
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
  float timer_ = 0;  // real time not yet consumed by fixed steps
};
