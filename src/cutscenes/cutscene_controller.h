#pragma once

#include "common/scene/lens.h"

namespace Gameplay {

/// Makes the camera `lens` follow `cameraParent`, which a clip animates, and look at `target`. The
/// clip needn't know the terrain: the camera rises over hills, trees and houses.
class CutsceneController : public engine::Component {
 public:
  engine::Ref<engine::Camera> lens;
  engine::Ref<engine::Object> cameraParent, target;
  /// The height that the camera tries to keep above the terrain, in cells. At 0, for close-ups, it
  /// doesn't rise but moves closer when the target is hidden.
  float clearance = 4;
  /// Blends the camera from the animated view (0) to the player's own (1), along a path free of
  /// obstacles. If there is no such path, as under a roof, the camera doesn't blend.
  float arrival = 0;
  DESCRIBE(CutsceneController, engine::Component, lens, cameraParent, target, clearance, arrival)
  REQUIRED(lens, cameraParent, target)

  void OnLateFrame() override;

 private:
  void RiseOverLand(engine::vec3& position);
  void StayInSight(engine::vec3& position) const;
  static std::optional<engine::vec3> FindDescentStart(const engine::Object& eyes);
  void Arrive();

  /// Height added to the camera's animated path to clear the terrain; negative before the first
  /// frame.
  float lift_ = -1;
  bool arrives_ = false;
  /// The point above the terrain from which the camera descends to the player.
  std::optional<engine::vec3> descentStart_;
  Lens::Change fieldOfViewBlend_;
};

}  // namespace Gameplay
