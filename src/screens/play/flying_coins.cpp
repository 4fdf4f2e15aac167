#include "screens/play/flying_coins.h"

#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "screens/play/gameplay_state_connector.h"

namespace {
using engine::vec2;

/// One of them, on its way.
class FlyingCoin : public engine::Component {
 public:
  DESCRIBE(FlyingCoin, engine::Component)

  engine::Ref<engine::Object> target;  // the read-out
  vec2 from{0}, burst{0};              // pixels
  double start = 0;

  void OnFrame() override {
    constexpr float Burst = 0.18f, Flight = 0.5f;  // seconds
    const float time = static_cast<float>(engine::Clock::SinceStart() - start);
    if (time >= Burst + Flight || !target) {
      Gameplay::Audio::MixersManager::Play("coin_bump");
      return engine::Destroy(&Owner());
    }
    const float out = engine::Clamp01(time / Burst), way = engine::Clamp01((time - Burst) / Flight);
    const vec2 begin = from + burst * (1 - (1 - out) * (1 - out));
    Owner().SetPosition({glm::mix(begin, vec2(target->Position()), way * way), 0});
    Owner().SetLocalScale(engine::vec3(out * (1 - 0.3f * way)));
  }
};
REGISTER_COMPONENT(FlyingCoin)
}  // namespace

void FlyingCoins::Fly(engine::vec3 from, int amount) {
  auto* view = States::GameplayStateConnector::Current();
  engine::Object* target = view ? view->Owner().Find("coins/icon") : nullptr;
  if (!target) return;
  const int count = std::clamp(amount / 5, 3, 8);
  const float unit = view->Owner().GetInParents<engine::Canvas>()->Scale();
  for (int i = 0; i < count; ++i) {
    engine::Object& coin = engine::CreateObject("coin", &view->Owner());
    coin.Add<engine::Area>().anchor = vec2(0);
    coin.Get<engine::Area>()->size = vec2(48);
    auto& picture = coin.Add<engine::Image>();
    picture.sprite = engine::Load<engine::Sprite>("widgets/icons/coin");
    picture.touchable = false;
    coin.SetLocalScale(engine::vec3(0));
    auto& flight = coin.Add<FlyingCoin>();
    flight.target = target;
    flight.from = vec2(from);
    const float angle = engine::Random::Range(-1.3f, 1.3f);
    flight.burst = 60 * unit * vec2(std::cos(angle), std::sin(angle));
    flight.start = engine::Clock::SinceStart() + 0.06 * i;
  }
}
