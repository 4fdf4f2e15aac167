#pragma once

#include "engine/graphics/camera.h"

namespace Gameplay {

/// Leads a camera below its object along with `cameraParent`, which a clip moves, and lets it look
/// at `target`. The clip needn't know the land: the camera rises over hills, trees and houses.
class CutsceneController : public engine::Component {
 public:
  engine::Ref<engine::Camera> lens;
  engine::Ref<engine::Object> cameraParent, target;
  float clearance = 4;  // units above what is below
  /// How far it is on its way into the player's own view: 0..1. It stays out if something is
  /// between the two.
  float arrival = 0;
  DESCRIBE(CutsceneController, engine::Component, lens, cameraParent, target, clearance, arrival)
  REQUIRED(lens, cameraParent, target)

  void OnLateFrame() override;

 private:
  void RiseOverLand(engine::vec3& place);
  void Arrive();

  float lift_ = -1;  // above its way; negative before the first frame
  float fieldOfView_ = 0;
  enum class Way { Unknown, Free, Blocked } home_ = Way::Unknown;
};

}  // namespace Gameplay
