// Something to do, a number of times, and what it brings.
//
// Global quests are the same for every player: content/quests/global-quests.xml. They open recipes.
// World quests are drawn for each world anew, and pay coins.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/resources.h"
#include "ports/quest_type.h"

struct Quest {
  static constexpr auto GENERATOR_KEY = "quest.generator.id";

  int id = 0;  // of a global quest: its place in the list
  QuestType type = QuestType::CollectResourcesAny;
  int prize = 0;             // coins that a world quest pays
  int questQueueNumber = 0;  // which of its world's quests it is, from 0
  int stepsNeeded = 1;
  bool claimAble = false;
  std::vector<int> paramatersInt;  // the block, resource or craftable that it is about comes first
  std::vector<std::string> paramatersString;  // the animal
  DESCRIBE(Quest, void, id, type, prize, questQueueNumber, stepsNeeded, claimAble, paramatersInt,
           paramatersString)

  std::string world;  // the id of its world; none for a global one. Not stored

  /// One with an id that no other quest of a world has, or ever had.
  static Quest ForWorld(const std::string& world, QuestType type, int prize, int stepsNeeded,
                        int queueNumber);
  /// The name of a world quest among those of all worlds.
  std::string GenerateWorldId() const { return std::to_string(id) + "." + world; }
  /// The block, resource or craftable that it is about; -1 without one.
  int Target() const { return paramatersInt.empty() ? -1 : paramatersInt[0]; }
  std::string ToString() const;
};

/// The global quests. Players' progress and recipes know them by their places: quests are added at
/// the end, and none is ever moved or taken out.
struct QuestList : engine::DataRecord {
  std::vector<Quest> quests;
  DESCRIBE(QuestList, void, quests)

  /// That of the game; without quests if it has none.
  static std::shared_ptr<const QuestList> Global();
  /// None if there is no such quest.
  const Quest* Find(int id) const;
};
