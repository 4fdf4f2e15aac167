#include "economy/free_reward.h"

#include <map>

#include "economy/paid_times.h"
#include "economy/publisher/rm.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/core/clock.h"
#include "framework/config/model_manager.h"

namespace {
class FreeRewardModule : public Common::Managers::ModelModule {
 public:
  const Setting<int> GetSecondsBetween{this, "free.reward.wait", 60};
};
REGISTER_MODULE(FreeRewardModule)

std::int64_t Cooldown() {
  return std::max(Gameplay::ModelManager::Of<FreeRewardModule>().GetSecondsBetween(), 1);
}

PaidTimes& TimesOf(const std::string& reward) {
  static std::map<std::string, PaidTimes> all;
  PaidTimes& times = all.try_emplace(reward, "free.reward." + reward, 1).first->second;
  times.SetInterval(Cooldown());
  return times;
}

/// Shows a reward's cooldown on the button below it: its image covers the part of the time that
/// remains, and a text tells how many seconds that are. The button can't be pressed until the
/// cooldown is over.
class RewardWait : public engine::Component {
 public:
  std::string reward;
  engine::Ref<engine::Text> seconds;
  DESCRIBE(RewardWait, engine::Component, reward, seconds)
  REQUIRED(seconds)

  void OnCreated() override {
    // The image shows that the button is disabled, so the button keeps its normal colour.
    if (auto* button = Owner().GetInParents<engine::Button>()) button->disabledColor = {};
    OnGui();
  }
  void OnGui() override {
    const float filled = FreeReward::UpdateFilled(reward);
    Owner().Get<engine::Image>()->fillAmount = 1 - filled;
    const int left = int(std::ceil((1 - filled) * static_cast<float>(Cooldown())));
    seconds->text = left > 0 ? std::to_string(left) : "";
    if (auto* button = Owner().GetInParents<engine::Button>()) button->interactable = filled == 1;
  }
};
REGISTER_COMPONENT(RewardWait)
}  // namespace

float FreeReward::UpdateFilled(const std::string& reward) {
  const double now = engine::Clock::UtcNow();
  const auto next = static_cast<double>(TimesOf(reward).UpdateNext(static_cast<std::int64_t>(now)));
  return std::clamp(static_cast<float>(1 - (next - now) / static_cast<double>(Cooldown())), 0.0f,
                    1.0f);
}

void FreeReward::Take(const std::string& reward, std::function<void()> give) {
  if (UpdateFilled(reward) < 1) return;
  RM::PostReward(reward, [reward, give = std::move(give)](bool granted) {
    if (granted) Give(reward, give);
  });
}

bool FreeReward::Give(const std::string& reward, const std::function<void()>& give) {
  if (UpdateFilled(reward) < 1) return false;
  engine::Store::Transaction([&] {
    TimesOf(reward).Add(static_cast<std::int64_t>(engine::Clock::UtcNow()));
    give();
  });
  return true;
}
