// Developers try out here what never happens to players.
#include "economy/rm.h"
#include "economy/soft_currency.h"
#include "economy/tickets_manager.h"
#include "engine/core/log.h"
#include "framework/devtools/dev_fragment.h"

namespace {
enum class Mood { Grants, Refuses, Fails, Silent };
// A new mood must be listed here too, because the button below wraps at the number of described
// enumerators.
DESCRIBE_ENUM(Mood, Grants, Refuses, Fails, Silent)
Mood mood = Mood::Grants;

/// Answers as the developer wants it.
struct MoodyPlatform : Tolvane::IPlatform {
  // Silent returns true and sends no answer, so the request stays open. Fails returns false at
  // once, also without a message to the receiver.
  bool ShowRewardedVideoAd(int request) override {
    if (mood == Mood::Refuses) return Tolvane::NativeMsgReceiver::OnRewardedVideoAdRefused(request);
    if (mood == Mood::Grants) return IPlatform::ShowRewardedVideoAd(request);
    return mood == Mood::Silent;
  }
} platform;

// Steps to the next mood and wraps round: Silent is 3, and (3 + 1) % 4 = 0 is Grants again.
const States::DevButton rewards{110, [] { return engine::Join("Rewards: ", engine::NameOf(mood)); },
                                [] { mood = Mood((int(mood) + 1) % EnumeratorsOfMood.size()); }};

const States::DevButton coins{111, [] { return "20000 coins"; },
                              [] { SoftCurrency::get().OnSoftCurrencyChange(20000); }};

using Common::Managers::Manager;
// The last function tells whether a TicketsManager exists, which AddTickets needs.
const States::DevButton tickets{112, [] { return "100 tickets"; },
                                [] { Manager::Get<TicketsManager>().AddTickets(100); },
                                [] { return Manager::Contains<TicketsManager>(); }};
}  // namespace
