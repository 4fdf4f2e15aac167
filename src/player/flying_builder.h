#pragma once

#include "engine/core/object.h"

/// Flies through the world and builds: the mouse looks, W A S D move, Space and Control rise and
/// sink, Shift hurries, the left button digs and the right one places the held block.
class FlyingBuilder : public engine::Component {
 public:
  float speed = 8;  // units a second
  float reach = 8;
  DESCRIBE(FlyingBuilder, engine::Component, speed, reach)

  void OnStart() override;
  void OnFrame() override;

 private:
  void Look();
  void Move();
  void Build();

  float yaw_ = 0, pitch_ = 0;  // degrees
  double nextEdit_ = 0;        // game time; a held button goes on now and then
};
