#pragma once

#include "gifts/packs/offer_pack_manager.h"

/// Offers the configured packs one after the other, then a surprise, and then again those that the
/// player didn't take. Each pack can be had for a limited time, and is usually followed by a pause.
/// Its screen opens by itself when it comes; in later rounds a configured pack usually has only the
/// gift button.
class DynamicOfferPackManager : public OfferPackManager {
 public:
  bool skipShowingOnFirstRun = false;  // if true, no pack is offered in the game's very first run
  DESCRIBE(DynamicOfferPackManager, OfferPackManager, skipShowingOnFirstRun)

  std::optional<Offer> GetStarterPack() override;
  std::optional<Offer> GetCurrentOffer() override;
  std::int64_t GetSecondsToEnd() override;
  bool ShouldShowPackButton() override;

  bool ShouldShowStarterPack() override;
  bool ShouldShowOfferPack() override;
  void OnStarterShow() override { UpdateTimesShown(); }
  void OnOfferPackShown() override { UpdateTimesShown(); }
  void OnPackClosed(int /*number*/) override {}

  void Init() override;

 private:
  /// Returns the offer pack whose turn it is: its index in the settings, or `Surprise` for the
  /// surprise pack.
  static int LoadCurrentDynamicStarterPack();
  /// True if the pack with that index isn't taken yet, and each of its items gives something new.
  /// For Surprise, true if surprises are enabled.
  static bool CanOffer(int number);
  /// Moves on to the next pack that can be offered. Returns false if there is none.
  static bool UpdateCurrentPack();
  static void UpdateTimesShown();
  bool IsScheduleRunning() const;
  /// True until the current pack is taken or its time is over.
  static bool IsCountdownRunning();
  /// Returns the pack that can be had now: its index, or `Surprise`; nullopt if there is none.
  /// Reading it changes nothing.
  std::optional<int> PackOnOffer() const;
  /// Starts the next pack's countdown if no pack is on offer and one is due.
  void StartNextPackIfDue();
  void OnPackGranted(int number) override;

  bool skipShowing_ = false;
};
