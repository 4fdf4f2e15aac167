#pragma once

#include "engine/core/object.h"

/// Leads a camera around a ship or a tank, which owns it and calls it. The hand that turns the
/// player's view turns this one; it keeps its side of the vehicle while that turns.
///
///   camera.emplace(config, Owner(), cameraObject);
///   void OnFrame() override { camera->Update(); }
class FreeRotationFollowCamera {
 public:
  struct CameraConfig {
    float xAngle = 24.16f;    // above the vehicle, at first; degrees
    float startYAngle = 160;  // 0 is behind the vehicle, 180 before it
    float distance = 5;
    float cameraManualAngleSpeed = 40;  // degrees for 300 pixels of the mouse or finger
    float cameraManualSmoothSpeed = 5;  // the larger, the closer it follows
    engine::vec3 lookAtOffset{0, 0.52f, 0};
    float cameraXAngleMin = 12, cameraXAngleMax = 60;
    DESCRIBE(CameraConfig, void, xAngle, startYAngle, distance, cameraManualAngleSpeed,
             cameraManualSmoothSpeed, lookAtOffset, cameraXAngleMin, cameraXAngleMax)
  };

  FreeRotationFollowCamera(const CameraConfig& config, engine::Object& pivot,
                           engine::Object& cameraController);

  /// Every frame: between physics steps the vehicle moves on, and the camera with it.
  void Update();

  /// Turns the view by degrees to the right and up, within the pitch limits.
  void Turn(engine::vec2 degrees);

  void ChangePivot(engine::Object& pivot) { pivot_ = pivot; }
  void ChangeConfig(const CameraConfig& config, bool resetAngle);

 private:
  void Move(float part);

  CameraConfig config_;
  engine::Ref<engine::Object> pivot_, cameraController_;
  float currentXAngle_, currentYAngle_;
};
