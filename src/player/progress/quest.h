// A quest: an action, how often it must be done, and its prize.
//
// Global quests (content/quests/global-quests.xml) are the same for every player and unlock
// recipes. World quests are drawn at random for each world and pay coins.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/resources.h"
#include "ports/quest_type.h"

struct Quest {
  static constexpr auto GENERATOR_KEY = "quest.generator.id";

  int id = 0;  // the quest's id; for a global quest, its index in the QuestList
  QuestType type = QuestType::CollectResourcesAny;
  int prize = 0;             // coins that a world quest pays
  int questQueueNumber = 0;  // the quest's number among the quests of its world, from 0
  int stepsNeeded = 1;
  bool claimAble = false;
  std::vector<int> paramatersInt;  // the first is the target block, resource or craftable
  std::vector<std::string> paramatersString;  // the first is the target kind of animal
  DESCRIBE(Quest, void, id, type, prize, questQueueNumber, stepsNeeded, claimAble, paramatersInt,
           paramatersString)

  std::string world;  // the id of the quest's world, empty for a global quest; not stored

  /// Creates a world quest with an id that has never been used.
  static Quest ForWorld(const std::string& world, QuestType type, int prize, int stepsNeeded,
                        int queueNumber);
  /// The key that identifies a world quest across all worlds.
  std::string GenerateWorldId() const { return std::to_string(id) + "." + world; }
  /// The id of the block, resource or craftable that the quest asks for, or -1.
  int Target() const { return paramatersInt.empty() ? -1 : paramatersInt[0]; }
  std::string ToString() const;
};

/// The global quests. Stored progress and recipes refer to them by index, so add new ones at the
/// end and never move or remove one.
struct QuestList : engine::DataRecord {
  std::vector<Quest> quests;
  DESCRIBE(QuestList, void, quests)

  /// The game's list of global quests; empty, but not null, if the content has none.
  static std::shared_ptr<const QuestList> Global();
  /// The quest with this id, or null.
  const Quest* Find(int id) const;
};
