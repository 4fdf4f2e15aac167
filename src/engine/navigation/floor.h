// A navigation mesh for a level floor, and agents that walk on it around furniture and each other.
//
//   Object& room = CreateObject("room");
//   room.Add<Floor>().size = {12, 8};      // colliders below `room` are obstacles
//
//   auto& walker = guest.Add<Walker>();
//   walker.GoTo(chair);
//   ...
//   if (walker.Arrived()) SitDown();
//
// A walker never gets stuck. If others block it for long, it slips through them. If it can't reach
// its destination, it counts as arrived once it can get no nearer.
#pragma once

#include <memory>

#include "engine/core/object.h"

namespace engine {

struct BakedFloor;

class Floor : public Component {
 public:
  /// The floor's extent along x and z. It is centred on the object and lies at the object's height.
  vec2 size{10};
  /// The distance that walkers keep from obstacles: their radius. They can't enter gaps narrower
  /// than twice this.
  float margin = 0.3f;
  DESCRIBE(Floor, Component, size, margin)

  Floor();
  ~Floor() override;

  /// Discards the navigation mesh. It is rebuilt before its next use, which takes a few
  /// milliseconds. Call this after furniture was added, removed or moved.
  void Changed();

  void OnFrame() override;

 private:
  friend class Walker;
  BakedFloor& Baked();
  std::shared_ptr<BakedFloor> baked_;
};

/// An agent that finds its path on the Floor of the loaded scenes. While it is disabled it blocks
/// nobody, so its object can sit on a chair.
class Walker : public Component {
 public:
  /// The top speed, in units a second.
  float speed = 3.5f;
  float acceleration = 20;
  /// The turning speed, in degrees a second.
  float turning = 720;
  float radius = 0.3f;
  DESCRIBE(Walker, Component, speed, acceleration, turning, radius)

  /// Starts walking to the destination, or to the nearest point of the floor that is free.
  void GoTo(vec3 destination);
  void Stop();
  /// True when the walker has no destination: it has arrived, was stopped, or gave up because it
  /// could get no nearer.
  bool Arrived() const { return !going_; }

  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Enter(Floor& floor);
  void Leave();
  void RequestPath();
  /// Stops the walker when it has arrived, or when it hasn't come nearer for some time.
  void CheckProgress(vec3 position);

  Ref<Floor> floor_;
  std::weak_ptr<BakedFloor> navigation_;  // the navigation mesh that the agent is on
  int agent_ = -1;                        // the agent's index in the crowd; -1 for none
  bool going_ = false, pathRequested_ = false;
  vec3 destination_{0};
  vec3 reachable_{0};  // the walkable point that is nearest to the destination
  /// The position that the walker last gave its object, to notice when other code moves the object.
  vec3 lastPosition_{0};
  float shortestDistance_ = 0;  // to `reachable_`, since the path was requested
  float blockedSeconds_ = 0;    // the time since that distance last decreased
};

}  // namespace engine
