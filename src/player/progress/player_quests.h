#pragma once

#include <set>

#include "common/core/ordered_map.h"
#include "engine/core/event.h"
#include "player/progress/quest.h"
#include "ports/quests.h"

/// The player's progress in all quests, one record for all worlds. PlayerData owns it and
/// QuestManager updates it.
class PlayerQuests {
 public:
  /// Returns the record that PlayerData holds.
  static PlayerQuests& get();
  static PlayerQuests LoadFromPlayerPrefs();
  void SaveToPrefs();
  /// Whether the quest progress has unsaved changes.
  bool changed() const { return changed_; }

  /// The steps done so far of the global quest with this id.
  int GetQuestProgress(int id) const;
  /// The steps that a global quest still needs; negative if the player did more, 0 for an unknown
  /// id.
  int GetValueNeededToUnlocks(int id) const;
  bool IsQuestPassed(int id) const { return passedQuest_.contains(id); }
  /// Whether all of these quests are passed.
  bool IsQuestPassed(const std::vector<int>& questIds) const;
  /// Sets a global quest's steps to `value`, unless it is passed already. Returns true if this
  /// finishes it.
  bool SetQuestProgress(const Quest& quest, int value);

  /// The steps done so far of the world quest with this key (Quest::GenerateWorldId).
  int GetWorldQuestProgress(const std::string& id) const;
  bool IsReadyForClaim(const Quest& quest) const {
    return GetWorldQuestProgress(quest.GenerateWorldId()) >= quest.stepsNeeded;
  }
  /// Sets a world quest's steps to `value`, even if it is finished. Returns true if this finishes
  /// it for the first time.
  bool SetWorldQuestProgress(const Quest& quest, int value);
  int GetQuestCountPassedInWorld(const std::string& worldUniqueId) const;
  /// Returns the progress of all world quests as text, for debugging.
  std::string PrintCurrentWorldQuests() const;
  int totalWorldQuestPassed() const { return record_.totalWorldQuestPassed; }
  engine::Event<const Quest&> onWorldQuestChange;

  /// Adds `distance` to the total for a way of travel. Returns the steps that its quests gain:
  /// `distance` rounded up if the total passed another whole unit, and otherwise 0.
  int CheckIncreaseOfWalkinQuest(Quests::Way way, float distance);

  /// Whether the quest list should open by itself: true only on the first call after this record
  /// was loaded.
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
  /// The saved form of the player's quest progress. Each `total` distance has a `lastInformed`
  /// count of the whole units already reported to quests.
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
  Record record_;  // the saved form of the progress; its lists are filled only when saving
  Common::Utils::OrderedMap<int, int> currentQuestProgress_;
  Common::Utils::OrderedMap<std::string, WorldQuestProgress> currentWorldQuestProgress_;
  std::set<int> passedQuest_;
  bool changed_ = false, worldQuestShownInSession_ = false;
};
