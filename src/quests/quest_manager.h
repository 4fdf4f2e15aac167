#pragma once

#include <map>
#include <set>

#include "framework/managers/game_callbacks.h"
#include "ports/quests.h"
#include "quests/worlds_quests.h"

/// All quests, the global ones and those of the world that is played. What the player does is told
/// to it as Quests::get(); how far he is with them is in PlayerData::get().playerQuests.
class QuestManager : public Common::Managers::Manager,
                     public Common::Managers::IGameCallbacksListener,
                     public Quests {
 public:
  bool allowIndicatorsForAnimals = false;  // without it only people carry quest markers
  DESCRIBE(QuestManager, Manager, allowIndicatorsForAnimals)

  WorldsQuests worldsQuests;

  // Global quests
  const std::vector<Quest>& GetQuestList() const { return globalQuests_->quests; }
  /// None if there is no such quest.
  const Quest* GetQuestId(int id) const { return globalQuests_->Find(id); }
  /// With the steps that are still to be done.
  std::string GetQuestDescription(int questId) const;
  /// Of what the quest is about, else of its kind.
  std::shared_ptr<engine::Sprite> GetImageForQuest(int questId) const;
  std::shared_ptr<engine::Sprite> GetImage(QuestType kind) const;
  std::shared_ptr<engine::Sprite> GetImageFor(const Quest& quest) const;
  /// The name of what it is about; none for most.
  static std::string GetTargetName(const Quest& quest);

  // Those of the world that is played: three at most
  const std::vector<Quest>& GetCurrentWorldQuests() const {
    return worldsQuests.GetCurrentQuests();
  }
  /// What it pays: coins, or in a game without them so many resources.
  int PrizeOf(const Quest& quest) const;
  /// Pays the prize and draws another quest. False if it isn't done, or not there any more.
  bool ClaimQuest(const Quest& quest);
  // For developers
  void ReRollWorldQuest();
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
  /// Changes how far the player is with the quests of a kind that `concerns` says yes to.
  template <class Concerns, class Change>
  void Advance(QuestType type, Concerns&& concerns, Change&& change);
  void OnQuestFinish(const Quest& quest);
  void OnWorldQuestFinish(const Quest& quest);
  /// Tells the player of the recipes that a quest opened.
  template <class Opened>
  void AnnounceRecipes(Opened&& opened);
  void Pay(const Quest& quest);
  static void SaveChanges();
  /// A quest of the world still asks for it.
  bool IsThisNotified(int item, ParameterType kind) const;
  /// Each quest counts a person once.
  void Meet(int person, QuestType times, QuestType people);

  std::shared_ptr<const QuestList> globalQuests_ = std::make_shared<QuestList>();
  std::map<QuestType, std::vector<const Quest*>> questByType_;  // the global ones
  double timeOfLastJump_ = 0;
  std::map<std::string, std::set<int>> met_;  // people, by the quest that counted them
};
