// Developers try out here what never happens to players.
#include "economy/publisher/platform.h"
#include "engine/core/log.h"
#include "framework/devtools/dev_fragment.h"

namespace {
enum class Answer { Granted, Refused, Failing, Silent };
DESCRIBE_ENUM(Answer, Granted, Refused, Failing, Silent)
Answer answer = Answer::Granted;

struct SwitchedPlatform : Tolvane::IPlatform {
  bool ShowRewardedVideoAd(int request) override {
    if (answer == Answer::Granted) return IPlatform::ShowRewardedVideoAd(request);
    if (answer == Answer::Refused) Tolvane::NativeMsgReceiver::OnRewardedVideoAdRefused(request);
    return answer != Answer::Failing;
  }
} platform;

const States::DevButton rewards{
    110, [] { return engine::Join("Rewards: ", engine::NameOf(answer)); },
    [] { answer = Answer((int(answer) + 1) % EnumeratorsOfAnswer.size()); }};
}  // namespace
