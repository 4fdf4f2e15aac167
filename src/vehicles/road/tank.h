#pragma once

#include "vehicles/road/hover_car.h"

/// A HoverCar on two tracks, which can turn on the spot, drives through trees and has an orbit
/// camera. The children of a track object are its links, which circle around that object's origin.
class Tank : public HoverCar {
 public:
  engine::Ref<engine::Object> leftTrack, rightTrack;
  float trackLength = 2;     // the distance between the centres of a track's first and last wheel
  float trackRadius = 0.4f;  // the radius of a track's curve around its first and last wheel
  FreeRotationFollowCamera::CameraConfig cameraConfig = DriverView::BehindVehicle;
  DESCRIBE(Tank, HoverCar, leftTrack, rightTrack, trackLength, trackRadius, cameraConfig)
  REQUIRED(leftTrack, rightTrack)

  void OnCreated() override;
  void OnFrame() override;

 protected:
  void Drive() override;
  void OnDriver(bool sits) override;

 private:
  void BreakTrees() const;
  void UpdateTracks();
  void UpdateTrack(engine::Object& track, float& travelled, float speed);

  float leftTravelled_ = 0, rightTravelled_ = 0;  // how far each track has run, in units
};
