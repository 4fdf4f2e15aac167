// What people in the worlds wish for (adventure quests), and how far the player is with it.
//
// A wish moves on by talking: it is told, then the player brings things of one kind, and at the end
// of the talk in which he has enough of them, they change hands and he gets the reward.
#pragma once

#include <string>

#include "engine/core/describe.h"

namespace QuestSystems::Adventure {

/// Stored as its number.
enum class EQuestState {
  disabled,    // nobody speaks of it
  notStarted,  // the player doesn't know yet
  started,
  notDone,        // the player has none of what is wished for
  partiallyDone,  // ... some
  done,           // ... enough, and gets the reward at the end of the next talk
  afterDone
};
DESCRIBE_ENUM(EQuestState, disabled, notStarted, started, notDone, partiallyDone, done, afterDone)

enum class ERewardType { none, ItemReward };
DESCRIBE_ENUM(ERewardType, none, ItemReward)

/// So many of a resource. Records of quests are stored without it: it comes with their definition.
struct RequirementBase {
  /// Stands for no resource: the quest is done by talking alone, and no list shows it.
  static constexpr int TalkOnly = 999;

  int requirementItemId = 0, requirementQty = 0;
  DESCRIBE(RequirementBase, void)

  /// 0: the player has none of it, 1: some, 2: enough.
  int CheckProgress() const;
};

struct RewardBase {
  ERewardType rewardType = ERewardType::none;
  int rewardId = 0, rewardCount = 0;  // of a resource
  bool playerInformedOfReward = false;
  DESCRIBE(RewardBase, void, rewardType, rewardId, rewardCount, playerInformedOfReward)

  /// The player gets it for the required things, if there are any.
  void Grant(const RequirementBase* requirement);
  /// Says once what the player gets, or that it is another resource.
  void InformPlayer(int itemOverride = -1);
  /// Of a resource, in the player's language.
  static std::string NameOf(int id);
};

/// One wish.
struct QuestDataItem {
  int questId = -1;                  // below 0: none yet
  std::string questName = "noName";  // of the words that are spoken
  EQuestState questState = EQuestState::notStarted;
  int maxSteps = 1;
  RequirementBase requirement;
  RewardBase reward;
  DESCRIBE(QuestDataItem, void, questId, questName, questState, maxSteps, requirement, reward)

  // In a copy that is talked about
  int currentLine = 0;  // where the next words are looked for
  int lastChoosedOption = 0;

  void SetState(EQuestState state) { questState = state; }
  /// Steps to the next state without any check; after the last comes `disabled`.
  void ForceNewState();
  /// Takes over what is configured, and keeps what the player did.
  void Edit(const QuestDataItem& definition);
  /// What the player has now decides how far an accepted quest is, until he is rewarded.
  void CheckRequirements();
  /// What a talk brings: the quest is accepted, or looked at anew and perhaps rewarded.
  void UpdateState();

  bool QuestIsNonQuestable() const {
    return requirement.requirementItemId == RequirementBase::TalkOnly;
  }
  /// The player knows of it, and has or had to bring something.
  bool IsListed() const { return !QuestIsNonQuestable() && questState > EQuestState::notStarted; }
  void ShowNewQuestToast() const;
  /// A line names an item: who is only talked to hands it over now. Others name the reward, if
  /// it is due.
  void GivePlayeritem(int item);

  std::string GenerateDescriptionTranslationKey() const { return "quest.description." + questName; }
  std::string GenerateEndDescriptionTranslationKey() const {
    return "quest.description.ended." + questName;
  }
  std::string ToString() const;

 private:
  void GrantReward();
};

}  // namespace QuestSystems::Adventure
