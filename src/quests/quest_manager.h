#pragma once

#include <map>
#include <set>

#include "framework/managers/game_callbacks.h"
#include "ports/quests.h"
#include "quests/worlds_quests.h"

/// Runs the global quests and the quests of the loaded world. Features report the player's actions
/// to it through Quests::get(); the progress is stored in PlayerQuests.
class QuestManager : public Common::Managers::Manager,
                     public Common::Managers::IGameCallbacksListener,
                     public Quests {
 public:
  bool allowIndicatorsForAnimals = false;  // false: only people carry quest markers
  DESCRIBE(QuestManager, Manager, allowIndicatorsForAnimals)

  WorldsQuests worldsQuests;

  // Global quests
  const std::vector<Quest>& GetQuestList() const { return globalQuests_->quests; }
  /// Returns the global quest with this id, or null.
  const Quest* GetQuestId(int id) const { return globalQuests_->Find(id); }
  /// Returns the translated description of a global quest, with its steps and its target.
  std::string GetQuestDescription(int questId) const;
  /// Returns the picture of a global quest's target, or of its kind if it has no target.
  std::shared_ptr<engine::Sprite> GetImageForQuest(int questId) const;
  std::shared_ptr<engine::Sprite> GetImage(QuestType kind) const;
  std::shared_ptr<engine::Sprite> GetImageFor(const Quest& quest) const;
  /// Returns the translated name of the quest's block, resource, craftable or animal; empty if it
  /// has no target.
  static std::string GetTargetName(const Quest& quest);

  // The loaded world's quests, three at most
  const std::vector<Quest>& GetCurrentWorldQuests() const {
    return worldsQuests.GetCurrentQuests();
  }
  /// Returns the quest's prize in coins or, in a game without coins, as a number of random
  /// resources.
  int PrizeOf(const Quest& quest) const;
  /// Pays a world quest's prize and replaces it with a new quest, if one can be drawn. Returns
  /// false if the quest isn't done or was already claimed.
  bool ClaimQuest(const Quest& quest);
  /// Replaces all of the world's quests with new ones, numbered from 0 again. For developers.
  void ReRollWorldQuest();
  /// Completes the world's current quests without claiming them. For developers.
  void PassCurrentQuests();

  void IncreaseQuestOfType(QuestType type, int amount) override;
  void IncreaseQuestOfTypeParametric(QuestType type, int parameter, int amount) override;
  void IncreaseQuestOfTypeParametric(QuestType type, const std::string& parameter) override;
  void SetQuestOfType(QuestType type, int value) override;
  void SetQuestOfTypeIfBigger(QuestType type, int value) override;

  void OnJump() override;
  void OnFall(int height) override;
  void OnPlayerWalk(engine::vec3 position, float distance, Way way) override;
  void OnEnemyKilled() override;
  void OnBlockPut(std::uint16_t block) override;
  void OnBlockDestroyed(std::uint16_t block) override;
  void OnChat(int person) override;
  void OnPetHuman(int person) override;
  void OnDateHuman(int person) override;

  bool IsQuestPassed(const std::vector<int>& questIds) override;
  int GetQuestCountPassedInWorld(const std::string& worldId) override;
  int LevelPrize(int questId) override;
  bool IsThisBlockNotified(std::uint16_t block) override;
  bool IsThisResourceNotified(int resource) override;
  bool IsThisCraftableNotified(int craftable) override;
  std::vector<OpeningQuest> QuestsThatOpen(const Craftable& recipe) override;
  bool IsPauseFragmentNotified(const std::string& panel) override;

  void Init() override;
  void OnGameplayStarted() override;
  void OnQuit() override { SaveChanges(); }

 private:
  /// Sets the progress to `change(progress)` for each quest of this type that `concerns(quest)`
  /// accepts.
  template <class Concerns, class Change>
  void Advance(QuestType type, Concerns&& concerns, Change&& change);
  void OnQuestFinish(const Quest& quest);
  void OnWorldQuestFinish(const Quest& quest);
  /// Announces each recipe for which `opened(recipe)` is true as newly unlocked.
  template <class Opened>
  void AnnounceRecipes(Opened&& opened);
  void Pay(const Quest& quest);
  static void SaveChanges();
  /// Whether an unfinished world quest asks for this block, resource or craftable.
  bool IsThisNotified(int item, ParameterType kind) const;
  /// Counts a chat, talk or date with `person`: every time for quests of type `times`, and once per
  /// person for quests of type `people`.
  void Meet(int person, QuestType times, QuestType people);

  std::shared_ptr<const QuestList> globalQuests_ = std::make_shared<QuestList>();
  std::map<QuestType, std::vector<const Quest*>> questByType_;  // global quests only
  double timeOfLastJump_ = 0;
  std::map<std::string, std::set<int>> met_;  // for each quest, the people that it has counted
};
