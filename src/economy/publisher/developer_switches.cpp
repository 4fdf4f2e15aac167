// Developer switches that simulate a phone's shop and its answers to requests for rewarded videos.
#include <optional>

#include "economy/publisher/platform.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"

namespace {
enum class Answer { Granted, Refused, Failing, Silent };
DESCRIBE_ENUM(Answer, Granted, Refused, Failing, Silent)
Answer answer = Answer::Granted;
bool sells = false;

/// A simulated phone. Its shop gives everything for free, and its ads are never shown.
struct SimulatedPhone : Tolvane::IPlatform {
  bool ShowRewardedVideoAd(const std::string& request) override {
    if (answer == Answer::Granted) return IPlatform::ShowRewardedVideoAd(request);
    if (answer == Answer::Refused) Tolvane::NativeMsgReceiver::OnRewardedVideoAdRefused(request);
    return answer != Answer::Failing;
  }
  bool ShowsAds() override { return sells; }
  std::string PriceOf(const std::string& /*product*/) override { return sells ? "0.00" : ""; }
  bool Buy(const std::string& product) override {
    const auto now = static_cast<std::int64_t>(engine::Clock::UtcNow() * 1000);
    return Tolvane::NativeMsgReceiver::OnPaid(product, engine::Join("tried ", now));
  }
};

/// Creates or removes the simulated phone. It exists only while a switch needs it, because it
/// replaces a real phone.
void SwitchPhone() {
  static std::optional<SimulatedPhone> phone;
  if (answer == Answer::Granted && !sells)
    phone.reset();
  else if (!phone)
    phone.emplace();
}

const States::DevButton rewards{110,
                                [] { return engine::Join("Rewards: ", engine::NameOf(answer)); },
                                [] {
                                  answer = Answer((int(answer) + 1) % EnumeratorsOfAnswer.size());
                                  SwitchPhone();
                                }};
void SwitchShop() {
  sells = !sells;
  SwitchPhone();
}
const States::DevButton shop{
    112, [] { return sells ? "A phone's shop: on" : "A phone's shop: off"; }, SwitchShop};
const engine::Command phone{"phone",
                            "switches a simulated phone's shop on or off, where all is free",
                            [](const engine::Words&) {
                              SwitchShop();
                              return "";
                            }};
}  // namespace
