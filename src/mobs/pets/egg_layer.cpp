#include "mobs/pets/egg_layer.h"

#include "engine/core/clock.h"
#include "interactive/pickups.h"
#include "ports/pet_eggs.h"

void EggLayer::TryToSpawnEgg(engine::vec3 feet) {
  const auto egg = PetEggs::get().Egg();
  const int now = static_cast<int>(engine::Clock::UtcNow());
  // A time stamp in the future means that the clock was set back, and doesn't count.
  if (!egg || (lastEggTimeStamp <= now && now <= lastEggTimeStamp + egg->timeLimit)) return;
  lastEggTimeStamp = now;
  Pickups::Drop(ResourcePickup(egg->resource), feet + engine::Up * 0.3f);
}
