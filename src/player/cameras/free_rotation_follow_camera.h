#pragma once

#include "engine/core/object.h"

/// An orbit camera for ships and tanks. The mouse or a dragging finger turns it around the pivot,
/// and it keeps its side of the pivot when that turns. Its owner updates it:
///
///   camera.emplace(config, Owner(), cameraObject);
///   void OnFrame() override { camera->Update(); }
class FreeRotationFollowCamera {
 public:
  struct CameraConfig {
    float xAngle = 24.16f;    // the starting pitch above the pivot, in degrees
    float startYAngle = 160;  // the starting yaw: 0 is behind the pivot, 180 in front
    float distance = 5;
    float cameraManualAngleSpeed = 40;  // degrees that the camera turns per 300 pixels of dragging
    float cameraManualSmoothSpeed = 5;  // the easing rate of the camera's position, per second
    engine::vec3 lookAtOffset{0, 0.52f, 0};            // from the pivot to the point looked at
    float cameraXAngleMin = 12, cameraXAngleMax = 60;  // pitch limits; positive looks down
    DESCRIBE(CameraConfig, void, xAngle, startYAngle, distance, cameraManualAngleSpeed,
             cameraManualSmoothSpeed, lookAtOffset, cameraXAngleMin, cameraXAngleMax)
  };

  /// Sets up an orbit around `pivot`. `cameraController` is the object to move; it is placed at
  /// once.
  FreeRotationFollowCamera(const CameraConfig& config, engine::Object& pivot,
                           engine::Object& cameraController);

  /// Reads the look input and moves the camera. Call it every frame.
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
