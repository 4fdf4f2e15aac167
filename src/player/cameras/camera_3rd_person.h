#pragma once

#include "engine/core/object.h"

/// Beside the player's camera, which is a child of the node that looks up and down: sees the world
/// through the player's eyes, or from behind, as far away as the landscape lets it.
class Camera3rdPerson : public engine::Component {
 public:
  engine::vec3 cameraPosition{0, 0.26f, -3.43f};  // from behind, seen from the eyes
  float camSpeed = 5;                             // units a second
  DESCRIBE(Camera3rdPerson, engine::Component, cameraPosition, camSpeed)

  void SetFirst(bool first);
  bool setFirst() const { return first_; }

  void OnStart() override { SetFirst(first_); }
  void OnLateFrame() override;

 private:
  bool first_ = false;
};
