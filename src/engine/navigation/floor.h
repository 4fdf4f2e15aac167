// A level floor, and those who walk on it around the furniture and each other.
//
//   Object& room = CreateObject("room");
//   room.Add<Floor>().size = {12, 8};      // everything below `room` that has a collider is in the
//   way
//
//   auto& walker = guest.Add<Walker>();
//   walker.GoTo(chair);
//   ...
//   if (walker.Arrived()) SitDown();
//
// Nobody waits for ever: who is held up by others for long slips through between them, and who
// can't reach a place at all has arrived when he can get no nearer.
#pragma once

#include <memory>

#include "engine/core/object.h"

namespace engine {

struct BakedFloor;

class Floor : public Component {
 public:
  /// Along x and z, around the object, at its height.
  vec2 size{10};
  /// Half as wide as the walkers are; narrower gaps are closed to them.
  float margin = 0.3f;
  DESCRIBE(Floor, Component, size, margin)

  Floor();
  ~Floor() override;

  /// Call after furniture came, went or was moved. Costs a few milliseconds, before the next step.
  void Changed();

  void OnFrame() override;

 private:
  friend class Walker;
  BakedFloor& Baked();
  std::shared_ptr<BakedFloor> baked_;
};

/// Walks on the floor of the loaded scenes. Switched off it stands in nobody's way, so that its
/// object may sit on a chair.
class Walker : public Component {
 public:
  /// Units a second.
  float speed = 3.5f;
  float acceleration = 20;
  /// Degrees a second.
  float turning = 720;
  float radius = 0.3f;
  DESCRIBE(Walker, Component, speed, acceleration, turning, radius)

  /// To this place, or as near as one can stand.
  void GoTo(vec3 place);
  void Stop();
  /// He has nowhere to go any more.
  bool Arrived() const { return !going_; }

  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Enter(Floor& floor);
  void Leave();
  void AskTheWay();
  void Measure(vec3 place);

  Ref<Floor> floor_;
  std::weak_ptr<BakedFloor> on_;
  int agent_ = -1;
  bool going_ = false, asked_ = false;
  vec3 aim_{0}, goal_{0};  // where he was sent, and the nearest place to it where one can stand
  vec3 shown_{0};          // where he was put last; anywhere else somebody else put him
  float nearest_ = 0, heldUp_ = 0;
};

}  // namespace engine
