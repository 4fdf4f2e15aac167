#pragma once

#include "engine/bodies/capsule_mover.h"
#include "engine/core/object.h"

/// Flies through the world and builds: the mouse looks, W A S D move, Space and Control rise and
/// sink, Shift hurries, the left button digs and the right one places the held block.
class FlyingBuilder : public engine::Component {
 public:
  float speed = 8;  // units a second
  float reach = 8;
  engine::Ref<engine::Object> eye;  // a child with the camera
  DESCRIBE(FlyingBuilder, engine::Component, speed, reach, eye)
  REQUIRED(eye)

  void OnStart() override;
  void OnFrame() override;

 private:
  /// Dry ground near the middle of the world.
  static engine::vec3 FindStart();
  void Look();
  void Move();
  void Build();

  float yaw_ = 0, pitch_ = 0;  // degrees
  double nextEdit_ = 0;        // game time; a held button goes on now and then
};
