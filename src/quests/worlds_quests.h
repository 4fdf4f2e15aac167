// Each world has up to three quests at a time. When the player claims a completed one, a new one is
// drawn from what the player can do now. Later quests take more steps and pay more.
#pragma once

#include <functional>
#include <limits>

#include "common/core/json.h"
#include "common/core/ordered_map.h"
#include "common/core/stored_record.h"
#include "player/progress/quest.h"
#include "quests/quest_kind.h"

/// Overrides for world quests, read from the product model (the publisher's configuration). What it
/// doesn't mention comes from content/quests/kinds/.
struct QuestsModel {
  /// Limits the targets of one world's quests. Each `_list` holds the allowed ids, separated by
  /// commas; an empty list sets no limit.
  struct WorldsParameters {
    std::string world_id, resources_list, blocks_list, craftable_list;
    std::vector<std::string> animals;
    DESCRIBE(WorldsParameters, void, world_id, animals, resources_list, blocks_list, craftable_list)

    const std::string& For(ParameterType type) const;
  };
  template <class Value>
  using Table = Common::Utils::OrderedMap<std::string, Value>;

  Table<QuestValueGenerator> questList;  // steps and prizes, by the name of the quest type
  /// Weights by world id and quest type; a listed world draws only its listed types.
  Table<Table<float>> questDistribution;
  std::vector<WorldsParameters> questParams;
  DESCRIBE(QuestsModel, void, questList, questDistribution, questParams)
};

class WorldsQuests {
 public:
  static constexpr int numberOfActiveQuests = 3;

  /// What the quest generator needs to know about the game. Tests supply their own answers.
  struct Rules {
    std::vector<QuestKind> kinds;
    /// Returns the ids of the blocks, resources or craftables that the player can get.
    std::function<std::vector<int>(ParameterType)> targets;
    /// Returns how many quests can be completed in that world before no more are drawn.
    std::function<int(const std::string& worldId)> questLimit;
    /// Returns the kinds of animals that can be tamed in the loaded world.
    std::function<std::vector<std::string>()> animals = [] { return std::vector<std::string>(); };
    /// Removes the craftables that a quest of this kind can't be about.
    std::function<void(const QuestKind&, std::vector<int>& craftables)> keepSuiting =
        [](const QuestKind&, std::vector<int>&) {};
    /// Returns how many more steps the player can still do towards quests of this type.
    std::function<int(QuestType)> stepsLeft = [](QuestType) {
      return std::numeric_limits<int>::max();
    };
    /// Whether the loaded world's terrain has a feature that a kind of quest needs.
    std::function<bool(QuestKind::Need)> landHas = [](QuestKind::Need) { return true; };
  };
  Rules rules;
  QuestsModel model;

  /// Returns the active quests of the loaded world.
  const std::vector<Quest>& GetCurrentQuests() const { return *list_; }
  /// Loads the world's stored quests, drops those that can no longer be done, and draws
  /// replacements.
  void LoadQuestListForWorld(const std::string& worldId);
  void GenerateNewQuestList();
  /// Removes the quest from the active list and generates a new one, unless the world's quest limit
  /// is reached or no kind of quest is possible.
  void Replace(const Quest& quest);
  /// Logs the kind and the steps of each current quest.
  void PrintCurrentQuests() const;
  /// Drops `currencyValue` random resources as pickups, if the game has crafting.
  static void SpawnResources(engine::vec3 lootPosition, int currencyValue);

 private:
  struct Candidate {
    const QuestKind* kind;
    float weight;
    std::vector<int> targets;
    std::vector<std::string> animals;
  };
  /// Returns the QuestsModel's limits on quest targets for the loaded world; null if there are
  /// none.
  const QuestsModel::WorldsParameters* Pools() const;
  std::vector<int> TargetsOf(const QuestKind& kind) const;
  std::vector<std::string> Animals() const;
  bool CanBeDone(const Quest& quest) const;
  static ParameterType ParameterOf(const QuestKind& kind);
  /// Whether an active quest is of this kind, or of a kind with the same picture.
  bool IsActive(const QuestKind& kind) const;
  const QuestValueGenerator& GetGenerator(const QuestKind& kind) const;
  std::vector<Candidate> Candidates(int number) const;
  /// Generates quests until the active list is full, the world's quest limit is reached or no kind
  /// of quest is possible.
  void FillUp();
  void SaveQuestList();
  std::string questListWorldKey() const { return "quest.list." + worldId_; }

  std::string worldId_;
  Common::Utils::StoredRecord<std::vector<Quest>> list_{"quest.list."};
  int questListNumber_ = -1;  // the running number of the last quest generated; -1 before the first
};
