#pragma once

#include <algorithm>
#include <limits>
#include <memory>
#include <vector>

#include "engine/core/resources.h"
#include "engine/graphics/sprite.h"
#include "ports/quest_type.h"

/// How a world's quests grow: quest number n, counted from 0, takes req_b + req_a * n steps (at
/// most req_most) and pays prize_b + prize_a * n coins.
struct QuestValueGenerator {
  int req_a = 1, req_b = 1, prize_a = 50, prize_b = 50;
  int req_most = std::numeric_limits<int>::max();  // the most steps that a quest can take
  DESCRIBE(QuestValueGenerator, void, req_a, req_b, prize_a, prize_b, req_most)

  int GetStepsForQuest(int n) const { return std::min(req_b + req_a * n, req_most); }
  int GetPriceForQuest(int n) const { return prize_b + prize_a * n; }
};

/// The settings for one type of world quest. A feature that counts something for quests adds an
/// entry in a file of content/quests/kinds/:
///
///   <kinds> <kinds questType="FishXTimes" picture="widgets/icons/fish" questWeight="2" .../>
///   </kinds>
struct QuestKind : QuestValueGenerator {
  QuestType questType = QuestType::None;
  std::shared_ptr<engine::Sprite> picture;
  /// The chance that a new quest is of this kind, relative to the other kinds; 0 means never. A
  /// QuestsModel can override it for a world.
  float questWeight = 0;
  int firstNumber = 0;  // the lowest quest number in a world that can be a quest of this kind
  /// Names of component classes, such as Boat. If any are given, each quest is about a craftable
  /// that has one of them and that the player can make.
  std::vector<std::string> craftableObjectTypes;
  /// The name of a craftable that quests of this kind can be about; optional.
  std::string craftable;
  bool IsAboutCraftables() const { return !craftable.empty() || !craftableObjectTypes.empty(); }
  /// What a world's land must have for quests of this kind to be given there.
  enum class Need { Nothing, Water, Chests, Animals, Mounts } needs = Need::Nothing;
  /// If true, there are no quests of this kind when the game runs in Chinese.
  bool needsEnglish = false;
  DESCRIBE(QuestKind, QuestValueGenerator, questType, picture, questWeight, firstNumber,
           craftableObjectTypes, craftable, needs, needsEnglish)
};
DESCRIBE_ENUM_IN(QuestKind, Need, Nothing, Water, Chests, Animals, Mounts)

struct QuestKinds : engine::DataRecord {
  std::vector<QuestKind> kinds;
  DESCRIBE(QuestKinds, void, kinds)

  /// Loads the quest kinds from all their files, except the kinds that can't be done in the game's
  /// language.
  static std::vector<QuestKind> All();
};
