#include "engine/bodies/between_steps.h"

#include "engine/bodies/world.h"
#include "engine/core/lifecycle.h"
#include "engine/core/loop.h"

namespace engine {

namespace {
const LoopStep begin(Phase::BeforeStep, [] { BetweenSteps::The().BeginStep(); });
const LoopStep show(Phase::AfterSteps, [] { BetweenSteps::The().Show(); });
const LoopStep reset(Phase::Reset, [] { BetweenSteps::The().Reset(); });
}  // namespace

BetweenSteps& BetweenSteps::The() {
  static BetweenSteps& all = *new BetweenSteps;  // outlives every component
  return all;
}

/// Takes over what others did to the object since it was last put somewhere.
void BetweenSteps::Note(Way& way) const {
  const Place now(*way.object), left = inStep_ ? way.to : way.shown;
  const bool jumped = now.position != left.position;
  if (jumped) way.from.position = way.to.position = now.position;
  if (now.rotation == left.rotation) return;
  way.to.rotation = now.rotation;
  // Who turns with each step is seen to turn smoothly; who turns with each frame does so already.
  if (jumped || !inStep_) way.from.rotation = now.rotation;
}

void BetweenSteps::Put(const Way& way, const Place& place) {
  if (Place(*way.object) != place) Lifecycle::Show(*way.object, place.position, place.rotation);
}

void BetweenSteps::Show(Way& way) {
  const float part = Loop::SinceStep();
  way.shown = way.to;
  if (way.from.position != way.to.position)
    way.shown.position = glm::mix(way.from.position, way.to.position, part);
  if (way.from.rotation != way.to.rotation)
    way.shown.rotation = glm::slerp(way.from.rotation, way.to.rotation, part);
  Put(way, way.shown);
}

void BetweenSteps::Move(Object& object, vec3 position, quat rotation) {
  auto place = [&] {
    if (position != object.Position()) object.SetPosition(position);
    if (rotation != object.Rotation()) object.SetRotation(rotation);
    object.Matrix();  // read, so that the next change is noticed
  };
  auto found = ways_.find(&object);
  if (found != ways_.end() && !found->second.object) {  // of another one, which is gone
    ways_.erase(found);
    found = ways_.end();
  }
  if (!inStep_) {
    if (found == ways_.end()) return place();
    // It moves with the frames, too: what that adds is seen at once.
    Way& way = found->second;
    Note(way);
    const vec3 before = object.LocalPosition();
    place();
    way.shown = Place(object);
    way.from.position += way.shown.position - before;
    way.to.position += way.shown.position - before;
    return;
  }
  if (found == ways_.end()) found = ways_.emplace(&object, Way(object)).first;
  Way& way = found->second;
  Note(way);
  place();
  way.to = Place(object);
  way.moved = true;
}

void BetweenSteps::BeginStep() {
  for (auto next = ways_.begin(); next != ways_.end();) {
    Way& way = next->second;
    if (way.object) {
      Note(way);
      Put(way, way.to);
      way.from = way.to;
    }
    next = way.object && std::exchange(way.moved, false) ? std::next(next) : ways_.erase(next);
  }
  inStep_ = true;
}

void BetweenSteps::Show() {
  if (inStep_ && !ways_.empty()) World::The().Update();  // while everything is where it truly is
  for (auto& [object, way] : ways_) {
    if (!way.object) continue;
    Note(way);
    Show(way);
  }
  inStep_ = false;
}

void BetweenSteps::TakeBack(const Object& object) {
  if (inStep_ || ways_.empty()) return;
  for (const Object* one = &object; one; one = one->Parent()) {
    auto found = ways_.find(one);
    if (found == ways_.end() || !found->second.object) continue;
    Way& way = found->second;
    if (std::exchange(way.takenBack, true)) continue;
    Note(way);
    Put(way, way.to);
    takenBack_.push_back(&way);
  }
}

void BetweenSteps::ShowAgain() {
  for (Way* way : takenBack_) {
    way->takenBack = false;
    Show(*way);
  }
  takenBack_.clear();
}

}  // namespace engine
