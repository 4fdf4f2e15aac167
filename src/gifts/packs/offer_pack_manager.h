#pragma once

#include <optional>

#include "economy/paid_times.h"
#include "framework/managers/manager.h"
#include "gifts/packs/offer_pack_definition.h"
#include "gifts/packs/pack_price.h"

/// Packs come now and then: first those of the settings, one after the other, then surprises. Each
/// waits for a while. Who lets it go has the next one, and finds it again after the others; who
/// takes it has a rest from them.
class OfferPackManager : public Common::Managers::Manager {
 public:
  static constexpr int Surprise = -1;
  struct Offer {
    int number = Surprise;  // among those of the settings
    OfferPackDefinition pack;
    PackPrice price;
  };
  DESCRIBE(OfferPackManager, Manager)

  /// The pack that waits for the player. Its time begins when it is first asked for, so it is asked
  /// for only where he can see it.
  std::optional<Offer> GetCurrentOffer();
  /// How long it still waits.
  std::int64_t GetSecondsToEnd() const;
  /// It is to open by itself. What comes again to who ignored it waits in silence.
  bool ShouldShowOfferPack();
  void OnOfferPackShown(int number);

  /// Gives the player what is in it, and answers with that. It is on disk when this returns. Even
  /// a pack whose time ended is given: the player saw it on the screen.
  Gifts GrantPack(const Offer& offer);

  void Init() override;

 private:
  struct Waiting {
    int number = 0;
    std::int64_t since = 0;  // 0: the player hasn't seen it yet
    std::vector<int> taken;  // those of the settings that he has
    std::vector<int> shown;  // what he was shown already; once for each time
    DESCRIBE(Waiting, void, number, since, taken, shown)
  };
  /// The next one to come, from that number on.
  int NextFrom(int number) const;
  void Wait(int number, std::int64_t since);
  OfferPackDefinition CurrentSurprise();

  Common::Utils::StoredRecord<Waiting> waiting_{"offerpack.waiting"};
  PaidTimes taken_{"offerpack.taken", 1};
};
