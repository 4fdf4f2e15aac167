#pragma once

#include "minigames/fair/at_machine.h"
#include "minigames/rhythm/dancers.h"
#include "player/looks/human_representation.h"

/// The player on a stage, where he sees himself from outside. With the end of this he is back where
/// he was.
class Performer {
 public:
  struct Pose {
    engine::vec3 position;
    engine::quat rotation;
  };
  /// In the scene of `stage`; `body` is the middle of his. If something else has him, he stays.
  Performer(const engine::Object& stage, const Pose& eyes, const Pose& body,
            std::shared_ptr<engine::Controller> motion);
  ~Performer();

  /// He is here. He may be called away.
  explicit operator bool() const { return bool(player_); }
  engine::Object& Eyes() const { return *eyes_; }

 private:
  engine::Ref<engine::Object> eyes_;
  AtMachine player_;
  HumanRepresentation figure_;

 public:
  Dancers motion;  // ends first, while his body is still here
};
