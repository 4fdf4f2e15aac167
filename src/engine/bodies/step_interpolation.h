// Interpolation for rendering. Physics runs 50 steps a second and frames are drawn more often, so
// an object that moves in steps is drawn between its last two positions, together with its
// children. Only the engine includes this header.
//
// During a physics step every object is at its simulated position, and physics queries always use
// simulated positions.
#pragma once

#include <unordered_map>

#include "engine/core/object.h"

namespace engine {

class StepInterpolation {
 public:
  static StepInterpolation& The();

  /// Moves an object to a pose in world space. In a physics step the move is interpolated for
  /// drawing, whereas SetPosition teleports.
  void Move(Object& object, vec3 position, quat rotation);

  /// Puts an object and its ancestors back at their simulated positions, until ShowInterpolated is
  /// called.
  void ShowSimulated(const Object& object);
  void ShowInterpolated();

  void BeginStep();
  /// Moves all objects to their interpolated positions for drawing.
  void Show();
  void Reset() { motions_.clear(); }

 private:
  struct Pose {  // a pose relative to the parent
    explicit Pose(const Object& object)
        : position(object.LocalPosition()), rotation(object.LocalRotation()) {}
    bool operator==(const Pose&) const = default;
    vec3 position;
    quat rotation;
  };
  /// An object that moves in physics steps.
  struct Motion {
    explicit Motion(Object& object) : object(object), from(object), to(from), shown(from) {}
    Ref<Object> object;
    Pose from, to, shown;         // after the last step but one, after the last step, and as drawn
    bool moved = true;            // whether the object moved in the last physics step
    bool showsSimulated = false;  // true between ShowSimulated and ShowInterpolated
  };
  /// Takes over a pose that other code gave the object since this class last moved it.
  void NoticeChanges(Motion& motion) const;
  static void SetPose(const Motion& motion, const Pose& pose);
  static void Show(Motion& motion);

  std::unordered_map<const Object*, Motion> motions_;
  std::vector<Motion*> simulated_;
  bool inStep_ = false;  // outside of a step, objects are at their interpolated positions
};

}  // namespace engine
