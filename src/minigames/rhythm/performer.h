#pragma once

#include "minigames/fair/at_machine.h"
#include "minigames/rhythm/dancers.h"
#include "player/looks/human_representation.h"

/// Puts the player's figure on a stage, and the camera in the audience. The destructor puts both
/// back.
class Performer {
 public:
  struct Pose {
    engine::vec3 position;
    engine::quat rotation;
  };
  /// Moves the camera to `eyes`, and the centre of the player's figure to `body`, where the figure
  /// plays `motion`. `stage` is only used to find the scene. Nothing moves if AtMachine::CanTake is
  /// false.
  Performer(const engine::Object& stage, const Pose& eyes, const Pose& body,
            std::shared_ptr<engine::Controller> motion);
  ~Performer();

  /// True while the player is on the stage; false once something else takes control of the player.
  explicit operator bool() const { return bool(player_); }
  engine::Object& Eyes() const { return *eyes_; }

 private:
  engine::Ref<engine::Object> eyes_;
  AtMachine player_;
  HumanRepresentation figure_;

 public:
  /// Animates the player's figure. Declared last, so that it is destroyed before the figure is put
  /// back.
  Dancers motion;
};
