#pragma once

#include "common/core/claims.h"
#include "engine/core/object.h"

class CameraNearbyGroundCheck;

/// The player's camera rig, on a child of the eyes. It places the camera in first person, or in
/// third person as far back as the terrain allows; the key V switches. The player's body is hidden
/// while the camera is very close to it.
class Camera3rdPerson : public engine::Component {
 public:
  /// The camera's offset from the player's eyes in third person.
  engine::vec3 cameraPosition{0.45f, 0.4f, -3.4f};
  float camSpeed = 5;  // the camera's easing rate per second when it zooms out
  DESCRIBE(Camera3rdPerson, engine::Component, cameraPosition, camSpeed)

  /// If set, the third-person camera eases to this object's offset from the eyes instead of to
  /// `cameraPosition`.
  engine::Ref<engine::Object> cameraFollower;

  /// Claim this to force first person, as riding does; the key V can still switch away. The
  /// player's own choice returns when the last claim ends.
  Common::Claims needsFirst{[this](bool needed) { SetFirst(needed); }};
  /// True while the camera is in first person.
  bool setFirst() const { return first_; }

  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  void SetFirst(bool first);
  engine::vec3 WantedOffset() const;
  void ShowBody(float distance);
  /// Returns the offset to the camera's height (none, lower or higher) that leaves the most room
  /// behind the player. It prefers 0.
  float ClearHeight(engine::vec3 sideways, engine::vec3 back) const;

  engine::Ref<engine::Object> eyes_;
  /// A probe on a child that stops zooming out near terrain; may be null.
  engine::Ref<CameraNearbyGroundCheck> nearbyCheck_;
  bool first_ = false;
  /// The camera's eased offset from the eyes: `cameraPosition`, or a vehicle's own.
  engine::vec3 offset_{0};
  float clearHeight_ = 0, height_ = 0;  // the camera's wanted and eased height offset
  // The fractions of the sideways and the backward offset that are in use, 0 to 1
  float sidewaysFraction_ = 0, backFraction_ = 0;
  float hidden_ = 0;       // nears 1 while something hides the player's head from the camera
  Common::Claim tooNear_;  // hides the player's body while the camera is too close
};
