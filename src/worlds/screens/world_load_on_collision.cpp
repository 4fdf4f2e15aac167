#include "engine/bodies/colliders.h"
#include "screens/play/play.h"
#include "worlds/screens/worlds_screen.h"

/// Opens the list of worlds when the player enters the trigger collider on this object.
class WorldLoadOnCollision : public engine::Component {
 public:
  DESCRIBE(WorldLoadOnCollision, engine::Component)

  void OnTriggerBegin(engine::Collider& other) override {
    if (other.Owner().Tag() == "Player" && States::IsPlaying()) States::OpenWorlds();
  }
};
REGISTER_COMPONENT(WorldLoadOnCollision)
