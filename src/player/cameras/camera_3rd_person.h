#pragma once

#include "common/core/claims.h"
#include "engine/core/object.h"

class CameraNearbyGroundCheck;

/// On the place of the player's camera, below the eyes, which look up and down: shows the world
/// through them, or from behind, as far away as the landscape lets it. Key V changes between the
/// two. The middle of the picture is never covered by the player's own body, which is hidden when
/// the camera comes too near to it.
class Camera3rdPerson : public engine::Component {
 public:
  engine::vec3 cameraPosition{0.45f, 0.4f, -3.4f};  // from behind, seen from the eyes
  float camSpeed = 5;                               // the larger, the faster it goes back out
  DESCRIBE(Camera3rdPerson, engine::Component, cameraPosition, camSpeed)

  /// While this object exists, the camera keeps the same offset from the eyes as it does.
  engine::Ref<engine::Object> cameraFollower;

  /// For the game's own needs, such as riding: the view changes to the eyes, and back to what the
  /// player chose when nobody needs it any more.
  Common::Claims needsFirst{[this](bool needed) { SetFirst(needed); }};
  bool setFirst() const { return first_; }

  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  void SetFirst(bool first);
  engine::vec3 WantedOffset() const;
  void ShowBody(float distance);
  /// How much above the eyes the camera goes back the farthest; 0 wherever that is far enough.
  float ClearHeight(engine::vec3 aside, engine::vec3 back) const;

  engine::Ref<engine::Object> eyes_;
  engine::Ref<CameraNearbyGroundCheck> nearbyCheck_;  // optional, on a child
  bool first_ = false;
  engine::vec3 place_{0};               // `cameraPosition`, or what a vehicle has in its place
  float clearHeight_ = 0, height_ = 0;  // the second follows the first softly
  // How far out the camera is, as parts of it
  float aside_ = 0, back_ = 0;
  Common::Claim tooNear_;  // hides the body
};
