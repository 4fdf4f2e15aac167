/*
 * Rewards the player for coming close to an animal. Each physics step compares his distance and
 * the time with the limits, and when both allow it, React turns the animal to him, plays the
 * effects it has and pays experience and coins by the dress-up rules. What he wears isn't
 * examined.
 */
#include "common/core/collections.h"
#include "common/core/random.h"
#include "common/scene/renderers_bounds.h"
#include "economy/dressup_module.h"
#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "engine/core/template.h"
#include "engine/sound/sound_source.h"
#include "framework/config/model_manager.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "player/progress/progress_manager.h"
#include "ports/soft_currency.h"

namespace {
/// An animal that is glad to see how the player looks, and gives coins and experience for it.
class ReactingOnClothes : public engine::Component {
 public:
  std::vector<std::shared_ptr<engine::Sound>> reactionClips;  // one of them is heard
  float rangeToReact = 3, reactCooldown = 10;                 // units; game seconds
  std::shared_ptr<engine::Template> particles;                // rise over its head
  DESCRIBE(ReactingOnClothes, engine::Component, reactionClips, rangeToReact, reactCooldown,
           particles)

  void OnPhysicsStep() override {
    const PlayerGraphic* player = Player::Figure();
    if (!player || engine::Clock::Time() < nextAt_ ||
        glm::distance(player->Owner().Position(), Owner().Position()) > rangeToReact)
      return;
    // Counted from the start of the reaction. With a cooldown of 10, one at time 20 allows the
    // next from 30 on, and a player who simply stays near is paid again then.
    nextAt_ = engine::Clock::Time() + reactCooldown;
    React(player->Owner().Position());
  }

 private:
  void React(engine::vec3 player) {
    // Looks at a point at the animal's own height, so that it turns around without tilting up or
    // down.
    Owner().LookAt({player.x, Owner().Position().y, player.z});
    if (particles) {
      const auto bounds = Common::Utils::RenderersBounds::MaximumBounds(Owner());
      engine::Instantiate(particles->Prototype(), Owner().Position() + engine::Up * bounds.Max().y,
                          engine::NoTurn, &Owner());
    }
    // Animator, sound and particles are each optional; the payment below doesn't depend on them.
    if (auto* animator = Owner().GetInChildren<engine::Animator>()) animator->SetTrigger("happy");
    if (auto* source = Owner().Get<engine::SoundSource>(); source && !reactionClips.empty())
      source->PlayOneShot(Common::Utils::Misc::Random(reactionClips));

    const auto& rules = Gameplay::ModelManager::Of<Common::Managers::DressupModule>();
    Common::Managers::Manager::Get<ProgressManager>().IncreaseExperience(
        rules.GetReactionGlamourValue());
    SoftCurrency::get().OnSoftCurrencyChange(rules.GetReactionGoldValue());
  }

  // The game time from which it may react again. Zero lets the first meeting count at once.
  double nextAt_ = 0;
};
REGISTER_COMPONENT(ReactingOnClothes)
}  // namespace
