/*
 * Runs a reaction with a cooldown, set off by the distance between the player's figure and the
 * animal. OnPhysicsStep tests both and calls React, which spawns the particles, turns the animal
 * or makes it hop, lets it speak and pays the reward. Parts that the object lacks are skipped, but
 * experience and coins are paid at each reaction.
 */
#include "common/scene/renderers_bounds.h"
#include "common/scene/timed.h"
#include "economy/dressup_module.h"
#include "engine/core/clock.h"
#include "engine/core/template.h"
#include "framework/config/model_manager.h"
#include "mobs/animal_mob.h"
#include "mobs/mob_navigator.h"
#include "mobs/voice.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "player/progress/progress_manager.h"
#include "ports/soft_currency.h"

namespace {
/// Makes an animal react to the clothes of a player who comes near, which earns coins and
/// experience.
class ReactingOnClothes : public engine::Component {
 public:
  float rangeToReact = 3, reactCooldown = 10;   // units; game seconds
  std::shared_ptr<engine::Template> particles;  // spawned above the animal's head
  DESCRIBE(ReactingOnClothes, engine::Component, rangeToReact, reactCooldown, particles)

  void OnPhysicsStep() override {
    const PlayerGraphic* player = Player::Figure();
    if (!player || engine::Clock::Time() < nextReaction_ ||
        glm::distance(player->Owner().Position(), Owner().Position()) > rangeToReact)
      return;
    // Set before reacting, so a player who stays in range gets one reaction per cooldown: with 10,
    // a reaction at time 50 blocks the next until 60.
    nextReaction_ = engine::Clock::Time() + reactCooldown;
    React(player->Owner().Position());
  }

 private:
  void React(engine::vec3 player) {
    if (particles) {
      const auto bounds = Common::Utils::RenderersBounds::MaximumBounds(Owner());
      engine::Instantiate(particles->Prototype(), Owner().Position() + engine::Up * bounds.Max().y,
                          engine::NoTurn, &Owner())
          .GetOrAdd<Common::Behaviours::DestroyAfter>()
          .delay = 4;
    }
    auto* animal = Owner().Get<AnimalMob>();
    // The target has the animal's own height, so the animal turns without tilting. A ridden one is
    // neither turned nor made to hop.
    if (!animal || !animal->mountMode()) Owner().LookAt({player.x, Owner().Position().y, player.z});
    if (animal && !animal->mountMode()) Hop(*animal);
    if (auto* voice = Owner().GetInChildren<Voice>()) voice->Speak();

    const auto& rules = Gameplay::ModelManager::Of<Common::Managers::DressupModule>();
    Common::Managers::Manager::Get<ProgressManager>().IncreaseExperience(
        rules.GetReactionGlamourValue());
    SoftCurrency::get().OnSoftCurrencyChange(rules.GetReactionGoldValue());
  }

  static void Hop(AnimalMob& animal) {
    // The animal hops up at Speed units a second, and then stays there for Pause seconds.
    constexpr float Speed = 3, Pause = 2;
    animal.DisableBehaviourTree(Pause);
    animal.navigator()->ForceEndMovement();
    animal.LookAt(Player::get()->Eyes().Position());
    // Only an animal on the ground and under gravity gets the push, because nothing here would end
    // its rise.
    if (animal.grounded() && animal.useGravity) animal.SetVelocity(engine::Up * Speed);
  }

  double nextReaction_ = 0;
};
REGISTER_COMPONENT(ReactingOnClothes)
}  // namespace
