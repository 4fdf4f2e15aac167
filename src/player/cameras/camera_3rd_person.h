#pragma once

#include <optional>
#include <vector>

#include "common/core/claims.h"
#include "engine/graphics/figure.h"

class CameraNearbyGroundCheck;

/// The player's camera rig, on a child of the eyes. It places the camera in first person, or in
/// third person as far back as the terrain allows; the key V switches. Where there is no room
/// behind the player, the third-person camera moves to the eyes until there is. The player's body
/// is hidden while the camera is very close to it.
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
  /// Whether the camera is outside of the terrain, and not below the surface of water that the eyes
  /// are above.
  bool HasRoom() const;

  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDisabled() override { ShowCreatures(); }

 private:
  void SetFirst(bool first);
  engine::vec3 WantedOffset() const;
  void ShowBody(float distance);
  void UpdateCloseUp(float distance);
  std::optional<float> SurfaceAbove(engine::vec3 position) const;
  void RiseFromWater(engine::vec3& position);
  void HideCreaturesBefore(engine::vec3 position);
  void ShowCreatures();
  /// A way from the eyes back to the camera: over the usual shoulder (1) or the other one (-1), and
  /// from a lower or higher point than the eyes. `rise` is 1 if it leads straight back from the
  /// view, and 0 if it stays level.
  struct Way {
    float shoulder = 1, height = 0, rise = 1;
    bool operator==(const Way&) const = default;
    void MoveTowards(const Way& other, float fraction);
    bool IsNear(const Way& other) const;
  };
  /// Returns the way that leaves the most room behind the player. It prefers the usual one.
  Way ClearWay(engine::vec3 back) const;

  engine::Ref<engine::Object> eyes_;
  /// A probe on a child that stops zooming out near terrain; may be null.
  engine::Ref<CameraNearbyGroundCheck> nearbyCheck_;
  bool first_ = false;
  /// The camera's eased offset from the eyes: `cameraPosition`, or a vehicle's own.
  engine::vec3 offset_{0};
  Way clearWay_, way_;  // the camera's wanted way, and the eased one
  // The fractions of the sideways and the backward offset that are in use, 0 to 1
  float sidewaysFraction_ = 0, backFraction_ = 0;
  float hidden_ = 0;      // nears 1 while something hides the player's head from the camera
  float cramped_ = 0;     // nears 1 while the terrain leaves no room for the camera
  bool closeUp_ = false;  // the third-person camera is at the eyes, because there is no room
  float toEyes_ = 0;      // how far the camera has moved to the eyes for that, 0 to 1
  float risen_ = 0;       // units by which the camera is lifted out of the water
  /// The creatures that aren't drawn, because they are right before the camera.
  std::vector<engine::Ref<engine::Figure>> hiddenCreatures_;
  Common::Claim tooNear_;  // hides the player's body while the camera is too close
};
