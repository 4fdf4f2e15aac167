/*
 * Makes creatures react by steering their navigator or velocity directly, in most cases after
 * pausing the behaviour tree, which could otherwise give them other orders. The functions keep no
 * state of their own. RunAway and StrollAway are relative to the player and do nothing without
 * one.
 */
#include "mobs/pets/pet_reactions.h"

#include "common/scene/timed.h"
#include "engine/graphics/particles.h"
#include "mobs/horizontal.h"
#include "mobs/human_mob.h"
#include "mobs/mob_navigator.h"
#include "player/player.h"

using engine::vec3;

namespace {
void SendTo(AnimalMob& mob, vec3 destination, float speed) {
  mob.navigator()->speed = speed;
  mob.navigator()->SetDestination(destination);
}
}  // namespace

void PetReactions::ShowParticles(const std::string& effect, engine::Object& parent,
                                 vec3 localPosition, float rate) {
  engine::Object* object = engine::Instantiate("effects/" + effect, &parent);
  if (!object) return;
  object->SetLocalPosition(localPosition);
  // The effect's object removes itself, so callers don't have to keep track of it.
  object->GetOrAdd<Common::Behaviours::DestroyAfter>().delay = 4;
  if (auto* particles = object->Get<engine::ParticleSystem>()) particles->rate = rate;
}

void PetReactions::Enjoy(AnimalMob& mob) {
  // The pet hops up at HopSpeed units a second, and then stays there for Pause seconds.
  constexpr float HopSpeed = 2.6f, Pause = 2.5f;
  // People listen instead of hopping. This comes before the check for a player, so it doesn't
  // depend on one.
  if (auto* person = dynamic_cast<HumanMob*>(&mob)) return person->Listen();
  const Player* player = Player::get();
  if (mob.mountMode() || !player) return;
  mob.DisableBehaviourTree(Pause);
  mob.navigator()->ForceEndMovement();
  mob.LookAt(player->Eyes().Position());
  // Without gravity, nothing would bring the pet down again.
  if (mob.grounded() && mob.useGravity) mob.SetVelocity(engine::Up * HopSpeed);
}

void PetReactions::RunAway(AnimalMob& mob, float distance) {
  constexpr float Pause = 3;
  const Player* player = Player::get();
  if (!player) return;
  const vec3 fromPlayer = Horizontal(mob.groundPosition() - player->Feet());
  const float missing = distance - glm::length(fromPlayer);
  // Only the missing distance is run, straight away from the player: with a `distance` of 10, a
  // mob 4 units away is sent 6 units further. One that is far enough already isn't disturbed.
  if (missing <= 0) return;
  mob.DisableBehaviourTree(Pause);
  SendTo(mob, mob.groundPosition() + missing * engine::Normalized(fromPlayer), mob.runSpeed);
}

void PetReactions::Refuse(AnimalMob& mob) {
  constexpr float Pause = 4;
  mob.DisableBehaviourTree(Pause);
  mob.Speak("refuse");
}

void PetReactions::StrollAway(AnimalMob& mob) {
  // The pet walks to a point that is between MinDistance and MaxDistance units from the player.
  constexpr float MinDistance = 4, MaxDistance = 8;
  const Player* player = Player::get();
  const auto* person = dynamic_cast<HumanMob*>(&mob);
  if (!player || (person && person->rests())) return;
  // The direction from the player to the creature is turned by up to 90 degrees either way, so the
  // target is on the creature's side of the player.
  const vec3 direction = engine::FromEuler({0, engine::Random::Range(-90.0f, 90.0f), 0}) *
                         engine::Normalized(Horizontal(mob.groundPosition() - player->Feet()));
  // The distance counts from the player, so a creature 20 units away comes closer.
  SendTo(mob, player->Feet() + engine::Random::Range(MinDistance, MaxDistance) * direction,
         mob.wanderSpeed);
}

void PetReactions::StepAside(AnimalMob& mob, vec3 direction) {
  constexpr float Pause = 2;
  constexpr float Step = 1.5f;  // units; the navigator counts nearer positions as reached
  // A creature that is already walking keeps its destination.
  if (!mob.navigator() || mob.navigator()->moving()) return;
  mob.DisableBehaviourTree(Pause);
  SendTo(mob, mob.groundPosition() + Step * engine::Normalized(direction), mob.wanderSpeed);
}
