// The quests that each world has for itself: three at a time. One that is done is paid when the
// player asks for it, and another one takes its place. They are drawn from what the player can do
// now, and ask for a little more each time.
#pragma once

#include <functional>
#include <limits>

#include "common/core/json.h"
#include "common/core/ordered_map.h"
#include "common/core/stored_record.h"
#include "player/progress/quest.h"
#include "quests/quest_kind.h"

/// What the product model says of the worlds' quests. What it doesn't mention is as the game has
/// it.
struct QuestsModel {
  /// What a world's quests may be about: ids, with commas between them.
  struct WorldsParameters {
    std::string world_id, resources_list, blocks_list, craftable_list;
    std::vector<std::string> animals;
    DESCRIBE(WorldsParameters, void, world_id, animals, resources_list, blocks_list, craftable_list)

    const std::string& For(ParameterType type) const;
  };
  template <class Value>
  using Table = Common::Utils::OrderedMap<std::string, Value>;

  Table<QuestValueGenerator> questList;   // by the name of the kind
  Table<Table<float>> questDistribution;  // weights, by the world's id and the kind
  std::vector<WorldsParameters> questParams;
  DESCRIBE(QuestsModel, void, questList, questDistribution, questParams)
};

class WorldsQuests {
 public:
  static constexpr int numberOfActiveQuests = 3;

  /// What it needs to know of the game.
  struct Rules {
    std::vector<QuestKind> kinds;
    /// The blocks, resources or craftables that the player can get.
    std::function<std::vector<int>(ParameterType)> targets;
    /// How many quests the world has in all.
    std::function<int(const std::string& worldId)> questLimit;
    /// The kinds of animals that can be tamed in the loaded world.
    std::function<std::vector<std::string>()> animals = [] { return std::vector<std::string>(); };
    /// Leaves those craftables that a quest of the kind may be about.
    std::function<void(const QuestKind&, std::vector<int>& craftables)> keepSuiting =
        [](const QuestKind&, std::vector<int>&) {};
    /// How often the player can still do what a kind counts.
    std::function<int(QuestType)> stepsLeft = [](QuestType) {
      return std::numeric_limits<int>::max();
    };
    /// Whether the land of the loaded world has what a kind needs.
    std::function<bool(QuestKind::Need)> landHas = [](QuestKind::Need) { return true; };
  };
  Rules rules;
  QuestsModel model;

  /// Those of the loaded world.
  const std::vector<Quest>& GetCurrentQuests() const { return *list_; }
  /// Takes those that the world has, without what can't be done any more, and fills them up.
  void LoadQuestListForWorld(const std::string& worldId);
  void GenerateNewQuestList();
  /// Takes a quest out, and draws another one.
  void Replace(const Quest& quest);
  /// Logs the kind and the steps of each current quest.
  void PrintCurrentQuests() const;
  /// Drops that many random resources as pickups, if the game has crafting.
  static void SpawnResources(engine::vec3 lootPosition, int currencyValue);

 private:
  struct Candidate {
    const QuestKind* kind;
    float weight;
    std::vector<int> targets;
    std::vector<std::string> animals;
  };
  /// The model's pools for the loaded world; null if it has none.
  const QuestsModel::WorldsParameters* Pools() const;
  std::vector<int> TargetsOf(const QuestKind& kind) const;
  std::vector<std::string> Animals() const;
  bool CanBeDone(const Quest& quest) const;
  static ParameterType ParameterOf(const QuestKind& kind);
  /// There is one of the kind, or of one that looks the same.
  bool IsActive(const QuestKind& kind) const;
  const QuestValueGenerator& GetGenerator(const QuestKind& kind) const;
  std::vector<Candidate> Candidates(int number) const;
  /// Draws as many as are missing, as long as there is something to do.
  void FillUp();
  void SaveQuestList();
  std::string questListWorldKey() const { return "quest.list." + worldId_; }

  std::string worldId_;
  Common::Utils::StoredRecord<std::vector<Quest>> list_{"quest.list."};
  int questListNumber_ = -1;  // of the one that was drawn last
};
