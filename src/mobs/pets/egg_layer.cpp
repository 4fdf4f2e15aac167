#include "mobs/pets/egg_layer.h"

#include "engine/core/clock.h"
#include "interactive/pickups.h"
#include "ports/pet_eggs.h"

void EggLayer::TryToSpawnEgg(engine::vec3 feet) {
  const auto egg = PetEggs::get().Egg();
  const int now = static_cast<int>(engine::Clock::UtcNow());
  // If the last egg was laid in the future, the device's clock was set back. The animal then
  // doesn't have to wait for its next egg.
  if (!egg || (lastEggTimeStamp <= now && now <= lastEggTimeStamp + egg->timeLimit)) return;
  lastEggTimeStamp = now;
  Pickups::Drop(ResourcePickup(egg->resource), feet + engine::Up * 0.3f);
}
