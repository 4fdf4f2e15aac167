#include "mobs/pets/pet_reactions.h"

#include "common/scene/timed.h"
#include "engine/graphics/particles.h"
#include "mobs/horizontal.h"
#include "mobs/human_mob.h"
#include "mobs/mob_navigator.h"
#include "player/player.h"

using engine::vec3;

namespace {
void SendTo(AnimalMob& mob, vec3 place, float speed) {
  mob.navigator()->speed = speed;
  mob.navigator()->SetDestination(place);
}
}  // namespace

void PetReactions::ShowParticles(const std::string& effect, engine::Object& parent,
                                 vec3 localPosition, float rate) {
  engine::Object* shown = engine::Instantiate("effects/" + effect, &parent);
  if (!shown) return;
  shown->SetLocalPosition(localPosition);
  shown->GetOrAdd<Common::Behaviours::DestroyAfter>().delay = 4;
  if (auto* particles = shown->Get<engine::ParticleSystem>()) particles->rate = rate;
}

void PetReactions::Enjoy(AnimalMob& mob) {
  constexpr float Hop = 2.6f, Listens = 2.5f;  // units a second, seconds
  if (auto* person = dynamic_cast<HumanMob*>(&mob)) return person->Listen();
  const Player* player = Player::get();
  if (mob.mountMode() || !player) return;
  mob.DisableBehaviourTree(Listens);
  mob.navigator()->ForceEndMovement();
  mob.LookAt(player->Eyes().Position());
  if (mob.grounded() && mob.useGravity) mob.SetVelocity(engine::Up * Hop);
}

void PetReactions::RunAway(AnimalMob& mob, float distance) {
  constexpr float Seconds = 3;
  const Player* player = Player::get();
  if (!player) return;
  const vec3 away = Horizontal(mob.groundPosition() - player->Feet());
  const float missing = distance - glm::length(away);
  if (missing <= 0) return;
  mob.DisableBehaviourTree(Seconds);
  SendTo(mob, mob.groundPosition() + missing * engine::Normalized(away), mob.runSpeed);
}

void PetReactions::Refuse(AnimalMob& mob) {
  constexpr float Seconds = 4;
  mob.DisableBehaviourTree(Seconds);
  mob.Speak("refuse");
}

void PetReactions::StrollAway(AnimalMob& mob) {
  constexpr float From = 4, To = 8;
  const Player* player = Player::get();
  const auto* person = dynamic_cast<HumanMob*>(&mob);
  if (!player || (person && person->rests())) return;
  const vec3 way = engine::FromEuler({0, engine::Random::Range(-90.0f, 90.0f), 0}) *
                   engine::Normalized(Horizontal(mob.groundPosition() - player->Feet()));
  SendTo(mob, player->Feet() + engine::Random::Range(From, To) * way, mob.wanderSpeed);
}

void PetReactions::StepAside(AnimalMob& mob, vec3 direction) {
  constexpr float Seconds = 2;
  constexpr float Step = 1.5f;  // the navigator counts nearer places as reached
  if (!mob.navigator() || mob.navigator()->moving()) return;
  mob.DisableBehaviourTree(Seconds);
  SendTo(mob, mob.groundPosition() + Step * engine::Normalized(direction), mob.wanderSpeed);
}
