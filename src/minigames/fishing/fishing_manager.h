#pragma once

#include <array>
#include <optional>

#include "framework/managers/manager.h"
#include "minigames/fishing/fish.h"
#include "ports/fishing.h"

/// The fishing game, without what is seen of it: throwing, waiting, the fight, and what the player
/// has caught so far. The screen lets its time pass.
///
///   IDLE → throw → WAIT → it bites, strike → FIGHT → SUCCESS → throw again
///                                               └ it breaks free → IDLE
class FishingManager : public Common::Managers::Manager, public Fishing {
 public:
  enum FishingStatus { IDLE, WAIT, FIGHT, SUCCESS };
  enum Recipe { SilverRod, GoldenRod, Line, Float, Reel, Hook, Baits };  // their ids
  enum Resource { DIAMOND = 5, WOOD = 8, BRONZE_SCALE = 11, SILVER_SCALE, GOLDEN_SCALE };
  enum class UpgradeType { Line, Float, Reel, Hook, Baits };
  static constexpr int RodCount = 3;
  DESCRIBE(FishingManager, Manager)

  void Init() override;

  // The game
  /// Throws, strikes or puts a catch away, whatever comes next.
  void FishingButtonClicked();
  /// Real seconds; `held` while the player pulls.
  void Pass(float seconds, bool held);
  /// He leaves.
  void EndFishing();
  /// The kind of lake that the float lies in.
  int water = 0;

  FishingStatus status() const { return status_; }
  /// It bites, and waits for the player to strike.
  bool fishOnHook() const { return status_ == WAIT && waitingTimeLeft_ <= 0; }
  /// The last one broke free.
  bool fishBreaks() const { return status_ == IDLE && catch_.fish; }
  const BarFight* fight() const { return fight_ ? &*fight_ : nullptr; }
  struct Catch {
    const Fish* fish = nullptr;
    int weight = 0, points = 0;
    bool isNew = false, isRecord = false;
    std::vector<std::pair<int, int>> given;  // resources, and how many
  };
  /// What is on the hook, or was last.
  const Catch& fishConfigOnHook() const { return catch_; }

  // The equipment is what the player has made.
  virtual FishingRodQuality rod() const;
  virtual FishingUpgrades upgrades() const;
  /// Selects and stores the rod: 0 is the wooden one, 1 the silver one, 2 the golden one.
  void SetRodConfig(int rodId);
  /// Gives the player an upgrade for good. It charges nothing.
  void EnableUpgrade(UpgradeType upgrade);
  /// Hands over the rod or the upgrade, if the crafted recipe is one of `Recipe`.
  void OnItemCrafted(int craftable) override;

  // The collection
  virtual bool HasCollection() const { return true; }
  const FishTable& fishes() const { return *table_; }
  int CatchedWeight(const Fish& fish) const;  // the best so far; 0: never caught
  int CatchedPoints(const Fish& fish) const;
  bool IsCatched(const Fish& fish) const { return CatchedWeight(fish) > 0; }
  struct Count {
    int caught = 0, all = 0;
  };
  /// Of one rarity, or of all.
  Count CountFishes(int rarity = 0) const;
  int GetCollectionPoints() const;

  // The lesson. While it lasts nothing breaks free.
  virtual bool isTutorialFinished() const;
  void FinishTutorial();
  virtual bool isTutorialPopupFinished() const;
  void FinishTutorialPopup() override;

  /// For developers and walkthroughs: bites next, wherever that is.
  const Fish* nextFish = nullptr;

 protected:
  static constexpr auto FirstFish = "Carp";  // that everybody catches
  virtual const Fish& ChooseFish() const;
  /// Beginners lose none.
  virtual bool CanBreakFree() const { return isTutorialFinished(); }
  /// Gives the player what the catch brings, and remembers it.
  virtual void Reward(Catch& caught);

 private:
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
