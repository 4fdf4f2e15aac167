#pragma once

#include "engine/core/object.h"

namespace Cooking {

/// The legs of cook and guests.
class Legs : public engine::Component {
 public:
  float speed = 3.5f;  // units a second
  DESCRIBE(Legs, engine::Component, speed)

  void GoTo(engine::vec3 place);
  void Stop() { going_ = false; }
  /// It stands where it was sent.
  bool Arrived() const { return !going_; }
  void OnFrame() override;

 private:
  engine::vec3 target_{0};
  bool going_ = false;
};

}  // namespace Cooking
