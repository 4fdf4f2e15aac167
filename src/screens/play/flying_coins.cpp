/*
 * Spawns a few coin pictures under the HUD, each of which then animates itself. Fly does nothing
 * without a HUD or its coin icon. Otherwise it gives each coin a direction and a staggered start,
 * and FlyingCoin derives position and size from the elapsed time until it destroys its own object.
 */
#include "screens/play/flying_coins.h"

#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "screens/play/gameplay_state_connector.h"

namespace {
using engine::vec2;

/// Moves one coin away from its origin in a short burst, and then to the coin counter.
class FlyingCoin : public engine::Component {
 public:
  DESCRIBE(FlyingCoin, engine::Component)

  engine::Ref<engine::Object> target;  // the coin counter's icon
  vec2 from{0}, burst{0};              // pixels
  // May lie in the future, as Fly delays each coin by 0.06 s more than the one before. Until then
  // both progress values are clamped to 0 and the coin has no size.
  double start = 0;

  void OnFrame() override {
    // The coin moves away from its origin for BurstTime seconds, and then flies to the counter for
    // FlightTime seconds.
    constexpr float BurstTime = 0.18f, FlightTime = 0.5f;
    const float time = static_cast<float>(engine::Clock::SinceStart() - start);
    if (time >= BurstTime + FlightTime || !target) {
      Gameplay::Audio::MixersManager::Play("coin_bump");
      return engine::Destroy(&Owner());
    }
    const float burstProgress = engine::Clamp01(time / BurstTime),
                progress = engine::Clamp01((time - BurstTime) / FlightTime);
    // The burst slows down: after half its time it has covered 0.75 of the way. The flight speeds
    // up: after half its time, `progress * progress` is 0.25.
    const vec2 begin = from + burst * (1 - (1 - burstProgress) * (1 - burstProgress));
    Owner().SetPosition({glm::mix(begin, vec2(target->Position()), progress * progress), 0});
    Owner().SetLocalScale(engine::vec3(burstProgress * (1 - 0.3f * progress)));
  }
};
REGISTER_COMPONENT(FlyingCoin)
}  // namespace

void FlyingCoins::Fly(engine::vec3 from, int amount) {
  auto* view = States::GameplayStateConnector::Current();
  engine::Object* target = view ? view->Owner().Find("coins/icon") : nullptr;
  if (!target) return;
  // An amount of 12 gives 3 coins, 30 gives 6 and 100 gives 8.
  const int count = std::clamp(amount / 5, 3, 8);
  // Converts the burst distance of 60 canvas units to pixels, the unit of `from`.
  const float unit = view->Owner().GetInParents<engine::Canvas>()->Scale();
  for (int i = 0; i < count; ++i) {
    engine::Object& coin = engine::CreateObject("coin", &view->Owner());
    coin.Add<engine::Area>().anchor = vec2(0);
    coin.Get<engine::Area>()->size = vec2(48);
    auto& picture = coin.Add<engine::Image>();
    picture.sprite = engine::Load<engine::Sprite>("widgets/icons/coin");
    picture.touchable = false;
    // Keeps the coin unseen until its first OnFrame sets the size.
    coin.SetLocalScale(engine::vec3(0));
    auto& flight = coin.Add<FlyingCoin>();
    flight.target = target;
    flight.from = vec2(from);
    const float angle = engine::Random::Range(-1.3f, 1.3f);
    flight.burst = 60 * unit * vec2(std::cos(angle), std::sin(angle));
    flight.start = engine::Clock::SinceStart() + 0.06 * i;
  }
}
