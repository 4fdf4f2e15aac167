#pragma once

#include <set>

#include "common/core/ordered_map.h"
#include "engine/core/event.h"
#include "player/progress/quest.h"
#include "ports/quests.h"

/// How far the player is with all quests. One record for all worlds: PlayerData has it, and
/// QuestManager tells it what counts.
class PlayerQuests {
 public:
  /// The player's own.
  static PlayerQuests& get();
  static PlayerQuests LoadFromPlayerPrefs();
  void SaveToPrefs();
  /// It differs from what was last stored.
  bool changed() const { return changed_; }

  // Global quests
  int GetQuestProgress(int id) const;
  /// Steps that are still to be done. Below 0 if the player did more.
  int GetValueNeededToUnlocks(int id) const;
  bool IsQuestPassed(int id) const { return passedQuest_.contains(id); }
  /// All of them.
  bool IsQuestPassed(const std::vector<int>& questIds) const;
  /// True if that finishes the quest. Nothing changes one that is passed.
  bool SetQuestProgress(const Quest& quest, int value);

  // World quests, by their world ids
  int GetWorldQuestProgress(const std::string& id) const;
  bool IsReadyForClaim(const Quest& quest) const {
    return GetWorldQuestProgress(quest.GenerateWorldId()) >= quest.stepsNeeded;
  }
  /// True if that finishes the quest. It goes on counting afterwards.
  bool SetWorldQuestProgress(const Quest& quest, int value);
  int GetQuestCountPassedInWorld(const std::string& worldUniqueId) const;
  /// Returns the progress of all world quests as text, for debugging.
  std::string PrintCurrentWorldQuests() const;
  int totalWorldQuestPassed() const { return record_.totalWorldQuestPassed; }
  engine::Event<const Quest&> onWorldQuestChange;

  /// Counts a way. Returns the steps that quests of its kind gain.
  int CheckIncreaseOfWalkinQuest(Quests::Way way, float distance);

  /// True for the first who asks in this run of the game: the list of wishes opens by itself then.
  bool HaveToShowOnStart() { return !std::exchange(worldQuestShownInSession_, true); }

 private:
  struct QuestProgress {
    int id = 0, steps = 0;
    DESCRIBE(QuestProgress, void, id, steps)
  };
  struct WorldQuestProgress {
    std::string id;
    int steps = 0, stepsNeeded = 0;
    bool passed = false;
    DESCRIBE(WorldQuestProgress, void, id, steps, stepsNeeded, passed)
  };
  /// As it is stored. Each way's total goes with the whole units of it that quests know of.
  struct Record {
    double totalVehicleDistance = 0, totalMountWalkingDistance = 0, totalWalkingDistance = 0,
           totalFlyingDistance = 0, totalSwimDistance = 0;
    int lastInformedVehicle = 0, lastInformedMountWalk = 0, lastInformedWalk = 0,
        lastInformedFly = 0, lastInformedSwim = 0;
    int totalWorldQuestPassed = 0;
    std::vector<QuestProgress> questProgressArray;
    std::vector<WorldQuestProgress> worldQuestProgressArray;
    DESCRIBE(Record, void, totalVehicleDistance, totalMountWalkingDistance, totalWalkingDistance,
             totalFlyingDistance, totalSwimDistance, lastInformedVehicle, lastInformedMountWalk,
             lastInformedWalk, lastInformedFly, lastInformedSwim, totalWorldQuestPassed,
             questProgressArray, worldQuestProgressArray)
  };

  std::shared_ptr<const QuestList> list_ = QuestList::Global();
  Record record_;  // its lists are filled for the store alone
  Common::Utils::OrderedMap<int, int> currentQuestProgress_;
  Common::Utils::OrderedMap<std::string, WorldQuestProgress> currentWorldQuestProgress_;
  std::set<int> passedQuest_;
  bool changed_ = false, worldQuestShownInSession_ = false;
};
