#pragma once

#include "vehicles/road/hover_car.h"

/// A HoverCar on two tracks: it also turns where it stands. A track's children are its links, which
/// run round it; its origin is its middle.
class Tank : public HoverCar {
 public:
  engine::Ref<engine::Object> leftTrack, rightTrack;
  float trackLength = 2;     // from the middle of its first wheel to that of its last
  float trackRadius = 0.4f;  // around these
  FreeRotationFollowCamera::CameraConfig cameraConfig = DriverView::BehindVehicle;
  DESCRIBE(Tank, HoverCar, leftTrack, rightTrack, trackLength, trackRadius, cameraConfig)
  REQUIRED(leftTrack, rightTrack)

  void OnCreated() override;
  void OnFrame() override;

 protected:
  void Drive() override;
  void OnDriver(bool sits) override;

 private:
  void UpdateTracks();
  void UpdateTrack(engine::Object& track, float& way, float speed);

  float leftWay_ = 0, rightWay_ = 0;  // that they have run
};
