#pragma once

#include <array>
#include <optional>

#include "framework/managers/manager.h"
#include "minigames/fishing/fish.h"
#include "ports/fishing.h"

/// The rules of fishing and the player's collection, without any graphics. The fishing screen
/// advances it by calling Pass.
///
///   IDLE → throw → WAIT → it bites, strike → FIGHT → SUCCESS → throw again
///                                               └ it breaks free → IDLE
class FishingManager : public Common::Managers::Manager, public Fishing {
 public:
  enum FishingStatus { IDLE, WAIT, FIGHT, SUCCESS };
  enum Recipe { SilverRod, GoldenRod, Line, Float, Reel, Hook, Baits };  // crafting ids
  enum Resource { DIAMOND = 5, WOOD = 8, BRONZE_SCALE = 11, SILVER_SCALE, GOLDEN_SCALE };
  enum class UpgradeType { Line, Float, Reel, Hook, Baits };
  static constexpr int RodCount = 3;
  DESCRIBE(FishingManager, Manager)

  void Init() override;

  // The game
  /// Throws the line, or strikes if a fish has bitten. Does nothing while waiting or fighting.
  void FishingButtonClicked();
  /// Advances the wait or the fight. `held` is true while the player holds the fight button.
  void Pass(float seconds, bool held);
  /// Resets the game when the player stops fishing. A fish on the hook is lost.
  void EndFishing();
  /// The kind of lake that the fishing float lies in, below FishTable::Waters. It decides which
  /// fish can bite.
  int water = 0;

  FishingStatus status() const { return status_; }
  /// True if a fish has bitten and the player hasn't struck yet.
  bool fishOnHook() const { return status_ == WAIT && waitingTimeLeft_ <= 0; }
  /// True from a fish's escape until the next throw.
  bool fishBreaks() const { return status_ == IDLE && catch_.fish; }
  const BarFight* fight() const { return fight_ ? &*fight_ : nullptr; }
  struct Catch {
    const Fish* fish = nullptr;
    int weight = 0, points = 0;
    bool isNew = false, isRecord = false;
    /// The rewards for the catch, as pairs of resource id and count.
    std::vector<std::pair<int, int>> given;
  };
  /// Returns the catch that is being fought, or else the last one, landed or lost. Its `fish` is
  /// null from a new throw until the strike.
  const Catch& fishConfigOnHook() const { return catch_; }

  // The equipment
  virtual FishingRodQuality rod() const;
  virtual FishingUpgrades upgrades() const;
  /// Selects and stores the rod: 0 is the wooden one, 1 the silver one, 2 the golden one.
  void SetRodConfig(int rodId);
  /// Gives the player an upgrade for good. It charges nothing.
  void EnableUpgrade(UpgradeType upgrade);
  /// Gives the player the rod or the upgrade that was crafted. Ignores ids that aren't in `Recipe`.
  void OnItemCrafted(int craftable) override;

  // The collection
  virtual bool HasCollection() const { return true; }
  const FishTable& fishes() const { return *table_; }
  int CatchedWeight(const Fish& fish) const;  // the record in grams; 0 if never caught
  int CatchedPoints(const Fish& fish) const;
  bool IsCatched(const Fish& fish) const { return CatchedWeight(fish) > 0; }
  struct Count {
    int caught = 0, all = 0;
  };
  /// Counts the kinds of fish of one rarity, or of all rarities if it is 0.
  Count CountFishes(int rarity = 0) const;
  int GetCollectionPoints() const;

  // The tutorial. No fish can escape until it is finished.
  virtual bool isTutorialFinished() const;
  void FinishTutorial();
  virtual bool isTutorialPopupFinished() const;
  void FinishTutorialPopup() override;

  /// If not null, this fish bites next in any water, and the pointer is then cleared. For
  /// developers and walkthroughs.
  const Fish* nextFish = nullptr;

 protected:
  /// The internal name of the fish that every player catches first.
  static constexpr auto FirstFish = "Carp";
  virtual const Fish& ChooseFish() const;
  /// True if a fight can be lost.
  virtual bool CanBreakFree() const { return isTutorialFinished(); }
  /// Gives the player the rewards for a caught fish, stores new records, and updates quests and
  /// achievements.
  virtual void Reward(Catch& caught);

 private:
  /// Enables the crafted upgrade, or selects the crafted rod if it is better than the current one.
  void Equip(int craftable);
  void ThrowRod();
  void StartFighting();
  void FishCatched();
  void FishBreaks();
  void GiveResources(Catch& caught) const;
  void UpdateQuests(const Catch& caught) const;
  void CheckUpgradeablesStatus() const;
  void CheckAchievementsStatus(const Catch& caught) const;

  std::shared_ptr<FishTable> table_;
  FishingStatus status_ = IDLE;
  float waitingTimeLeft_ = 0;
  std::optional<BarFight> fight_;
  Catch catch_;
};
DESCRIBE_ENUM_IN(FishingManager, UpgradeType, Line, Float, Reel, Hook, Baits)
