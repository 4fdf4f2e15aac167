#pragma once

#include "common/scene/lens.h"

namespace Gameplay {

/// Leads a camera below its object along with `cameraParent`, which a clip moves, and lets it look
/// at `target`. The clip needn't know the land: the camera rises over hills, trees and houses.
class CutsceneController : public engine::Component {
 public:
  engine::Ref<engine::Camera> lens;
  engine::Ref<engine::Object> cameraParent, target;
  /// Units above what is below. 0, for views from near by: it stays where it sees the target.
  float clearance = 4;
  /// How far it is on its way into the player's own view: 0..1. It comes down where nothing is in
  /// its way, and stays out if he has a roof over him.
  float arrival = 0;
  DESCRIBE(CutsceneController, engine::Component, lens, cameraParent, target, clearance, arrival)
  REQUIRED(lens, cameraParent, target)

  void OnLateFrame() override;

 private:
  void RiseOverLand(engine::vec3& place);
  void StayInSight(engine::vec3& place) const;
  static std::optional<engine::vec3> FindGate(const engine::Object& eyes);
  void Arrive();

  float lift_ = -1;  // above its way; negative before the first frame
  bool arrives_ = false;
  std::optional<engine::vec3> gate_;  // on its way down
  Lens::Change asThePlayers_;
};

}  // namespace Gameplay
