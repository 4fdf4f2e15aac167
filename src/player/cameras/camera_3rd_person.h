#pragma once

#include "engine/core/object.h"

/// Beside the player's camera, which is a child of the eyes, the node that looks up and down: shows
/// the world through the eyes, or from behind, as far away as the landscape lets it. Key V changes
/// between the two. The middle of the picture is never covered by the player's own body, which is
/// hidden when the camera comes too near to it. Rests while the camera is somebody else's child.
class Camera3rdPerson : public engine::Component {
 public:
  engine::vec3 cameraPosition{0.45f, 0.4f, -3.4f};  // from behind, seen from the eyes
  float camSpeed = 5;                               // the larger, the faster it goes back out
  DESCRIBE(Camera3rdPerson, engine::Component, cameraPosition, camSpeed)

  /// For the game's own needs, such as riding. False returns to the view the player chose.
  void SetFirst(bool first);
  bool setFirst() const { return first_; }

  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  void ShowBody(float distance);

  engine::Ref<engine::Object> eyes_;
  bool first_ = false;
  // How far out the camera is, as parts of `cameraPosition`
  float aside_ = 0, back_ = 0;
};
