#pragma once

#include <algorithm>
#include <limits>
#include <memory>
#include <vector>

#include "engine/core/resources.h"
#include "engine/graphics/sprite.h"
#include "ports/quest_type.h"

/// The n-th quest of a world, from 0, takes b + a * n steps, and pays as many coins.
struct QuestValueGenerator {
  int req_a = 1, req_b = 1, prize_a = 50, prize_b = 50;
  int req_most = std::numeric_limits<int>::max();  // steps, however many quests there were
  DESCRIBE(QuestValueGenerator, void, req_a, req_b, prize_a, prize_b, req_most)

  int GetStepsForQuest(int n) const { return std::min(req_b + req_a * n, req_most); }
  int GetPriceForQuest(int n) const { return prize_b + prize_a * n; }
};

/// How the game uses a kind of quest. One that something in the game counts has an entry in a file
/// of content/quests/kinds/, which comes with that feature:
///
///   <kinds> <kinds questType="FishXTimes" picture="widgets/icons/fish" questWeight="2" .../>
///   </kinds>
struct QuestKind : QuestValueGenerator {
  QuestType questType = QuestType::None;
  std::shared_ptr<engine::Sprite> picture;
  /// How often worlds draw it, beside the others; 0 never.
  float questWeight = 0;
  int firstNumber = 0;  // no earlier quest of a world is of this kind
  /// Component classes, such as Boat: each quest is about a craftable of that kind that the player
  /// can make.
  std::vector<std::string> craftableObjectTypes;
  /// The same, for a single craftable by its name.
  std::string craftable;
  bool IsAboutCraftables() const { return !craftable.empty() || !craftableObjectTypes.empty(); }
  /// What the land must have, or else the kind isn't drawn there.
  enum class Need { Nothing, Water, Chests, Animals, Mounts } needs = Need::Nothing;
  bool needsEnglish = false;  // the game offers it in no other language
  DESCRIBE(QuestKind, QuestValueGenerator, questType, picture, questWeight, firstNumber,
           craftableObjectTypes, craftable, needs, needsEnglish)
};
DESCRIBE_ENUM_IN(QuestKind, Need, Nothing, Water, Chests, Animals, Mounts)

struct QuestKinds : engine::DataRecord {
  std::vector<QuestKind> kinds;
  DESCRIBE(QuestKinds, void, kinds)

  /// Those of all files that can be done in the language of the game.
  static std::vector<QuestKind> All();
};
