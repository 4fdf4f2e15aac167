// How a creature reacts, visibly, to being stroked or danced with.
#pragma once

#include <string>

#include "mobs/animal_mob.h"

namespace PetReactions {

/// Plays the effect of that name in content/effects/ at a local position of `parent`, with `rate`
/// particles a second on top of the effect's bursts.
void ShowParticles(const std::string& effect, engine::Object& parent, engine::vec3 localPosition,
                   float rate);
/// Shows that a creature is pleased: it stops and looks at the player, and an animal also hops.
void Enjoy(AnimalMob& mob);
/// Makes an animal run until it is `distance` units from the player.
void RunAway(AnimalMob& mob, float distance);
/// Makes the creature shake its head, and pauses its behaviour tree for a few seconds.
void Refuse(AnimalMob& mob);
/// Sends the creature walking to a random position a few steps from the player. A resting person
/// stays.
void StrollAway(AnimalMob& mob);
/// Makes a creature that stands still walk a step in that direction.
void StepAside(AnimalMob& mob, engine::vec3 direction);

}  // namespace PetReactions
