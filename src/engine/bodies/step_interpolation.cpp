#include "engine/bodies/step_interpolation.h"

#include "engine/bodies/world.h"
#include "engine/core/lifecycle.h"
#include "engine/core/loop.h"

namespace engine {

namespace {
const LoopStep begin(Phase::BeforeStep, [] { StepInterpolation::The().BeginStep(); });
const LoopStep show(Phase::AfterSteps, [] { StepInterpolation::The().Show(); });
const LoopStep reset(Phase::Reset, [] { StepInterpolation::The().Reset(); });
}  // namespace

StepInterpolation& StepInterpolation::The() {
  // Never destroyed, because components use it until the program ends.
  static StepInterpolation& all = *new StepInterpolation;
  return all;
}

void StepInterpolation::NoticeChanges(Motion& motion) const {
  const Pose now(*motion.object), expected = inStep_ ? motion.to : motion.shown;
  const bool teleported = now.position != expected.position;
  if (teleported) motion.from.position = motion.to.position = now.position;
  if (now.rotation == expected.rotation) return;
  motion.to.rotation = now.rotation;
  // A rotation that is set in physics steps is interpolated; one that is set in frames is smooth
  // already.
  if (teleported || !inStep_) motion.from.rotation = now.rotation;
}

void StepInterpolation::SetPose(const Motion& motion, const Pose& pose) {
  if (Pose(*motion.object) != pose) Lifecycle::Show(*motion.object, pose.position, pose.rotation);
}

void StepInterpolation::Show(Motion& motion) {
  const float fraction = Loop::SinceStep();
  motion.shown = motion.to;
  if (motion.from.position != motion.to.position)
    motion.shown.position = glm::mix(motion.from.position, motion.to.position, fraction);
  if (motion.from.rotation != motion.to.rotation)
    motion.shown.rotation = glm::slerp(motion.from.rotation, motion.to.rotation, fraction);
  SetPose(motion, motion.shown);
}

void StepInterpolation::Move(Object& object, vec3 position, quat rotation) {
  auto setPose = [&] {
    if (position != object.Position()) object.SetPosition(position);
    if (rotation != object.Rotation()) object.SetRotation(rotation);
    object.Matrix();  // reading the matrix makes OnMoved report the next change, too
  };
  auto found = motions_.find(&object);
  // Removes the entry of a destroyed object that had the same address.
  if (found != motions_.end() && !found->second.object) {
    motions_.erase(found);
    found = motions_.end();
  }
  if (!inStep_) {
    if (found == motions_.end()) return setPose();
    // The object is moved both in physics steps and between them. The motion between them is shown
    // at once.
    Motion& motion = found->second;
    NoticeChanges(motion);
    const vec3 before = object.LocalPosition();
    setPose();
    motion.shown = Pose(object);
    motion.from.position += motion.shown.position - before;
    motion.to.position += motion.shown.position - before;
    return;
  }
  if (found == motions_.end()) found = motions_.emplace(&object, Motion(object)).first;
  Motion& motion = found->second;
  NoticeChanges(motion);
  setPose();
  motion.to = Pose(object);
  motion.moved = true;
}

void StepInterpolation::BeginStep() {
  for (auto next = motions_.begin(); next != motions_.end();) {
    Motion& motion = next->second;
    if (motion.object) {
      NoticeChanges(motion);
      SetPose(motion, motion.to);
      motion.from = motion.to;
    }
    next = motion.object && std::exchange(motion.moved, false) ? std::next(next)
                                                               : motions_.erase(next);
  }
  inStep_ = true;
}

void StepInterpolation::Show() {
  if (inStep_ && !motions_.empty())
    World::The().Update();  // must run before the objects move to their interpolated positions
  for (auto& [object, motion] : motions_) {
    if (!motion.object) continue;
    NoticeChanges(motion);
    Show(motion);
  }
  inStep_ = false;
}

void StepInterpolation::ShowSimulated(const Object& object) {
  if (inStep_ || motions_.empty()) return;
  for (const Object* current = &object; current; current = current->Parent()) {
    auto found = motions_.find(current);
    if (found == motions_.end() || !found->second.object) continue;
    Motion& motion = found->second;
    if (std::exchange(motion.showsSimulated, true)) continue;
    NoticeChanges(motion);
    SetPose(motion, motion.to);
    simulated_.push_back(&motion);
  }
}

void StepInterpolation::ShowInterpolated() {
  for (Motion* motion : simulated_) {
    motion->showsSimulated = false;
    Show(*motion);
  }
  simulated_.clear();
}

}  // namespace engine
