// An adventure quest: its definition and the player's progress.
//
// The quest advances in dialogues. The first one starts it. The player then gathers a resource, and
// in the first dialogue with enough of it, hands it over and gets the reward.
#pragma once

#include <string>

#include "engine/core/describe.h"

namespace QuestSystems::Adventure {

/// How far an adventure quest is. It is stored as a number, so the order must stay.
enum class EQuestState {
  disabled,    // the quest's giver opens no dialogue
  notStarted,  // the player hasn't accepted the quest yet
  started,
  notDone,        // the player has none of the required resource
  partiallyDone,  // the player has some of the required resource, but not enough
  done,           // the player has enough of the required resource, and the reward is due
  afterDone
};
DESCRIBE_ENUM(EQuestState, disabled, notStarted, started, notDone, partiallyDone, done, afterDone)

enum class ERewardType { none, ItemReward };
DESCRIBE_ENUM(ERewardType, none, ItemReward)

/// The resource and quantity that a quest asks for. It isn't saved: it comes from the quest's
/// definition.
struct RequirementBase {
  /// The item id of a quest that asks only for a dialogue. Such a quest ends with its first
  /// dialogue, or with the line that hands over an item, and no list shows it.
  static constexpr int TalkOnly = 999;

  int requirementItemId = 0, requirementQty = 0;
  DESCRIBE(RequirementBase, void)

  /// Returns 0 if the player has none of the required resource, 1 for some and 2 for enough.
  int CheckProgress() const;
};

struct RewardBase {
  ERewardType rewardType = ERewardType::none;
  int rewardId = 0, rewardCount = 0;  // the id and quantity of the resource given as the reward
  bool playerInformedOfReward = false;
  DESCRIBE(RewardBase, void, rewardType, rewardId, rewardCount, playerInformedOfReward)

  /// Takes the required resources from the inventory, unless `requirement` is null, and adds the
  /// reward.
  void Grant(const RequirementBase* requirement);
  /// Shows the "Received" toast for this reward, only the first time. An `itemOverride` of 0 or
  /// more is the id of a resource to name instead of the reward.
  void InformPlayer(int itemOverride = -1);
  /// Returns a resource's name in the player's language.
  static std::string NameOf(int id);
};

struct QuestDataItem {
  int questId = -1;                  // negative until an id is assigned
  std::string questName = "noName";  // part of the keys of its dialogue lines
  EQuestState questState = EQuestState::notStarted;
  int maxSteps = 1;
  RequirementBase requirement;
  RewardBase reward;
  DESCRIBE(QuestDataItem, void, questId, questName, questState, maxSteps, requirement, reward)

  // The position in a running dialogue; not saved
  int currentLine = 0;  // the number from which the next line of the quest's dialogue is searched
  int lastChoosedOption = 0;

  void SetState(EQuestState state) { questState = state; }
  /// Steps `questState` to its next value without any check; after the last comes `disabled`.
  void ForceNewState();
  /// Copies everything from the definition except `questState`.
  void Edit(const QuestDataItem& definition);
  /// Updates the state of an accepted, unrewarded quest to notDone, partiallyDone or done, by how
  /// much of the required resource the player has.
  void CheckRequirements();
  /// Applies a dialogue's outcome: starts a new quest, ends a talk-only one, or grants the reward
  /// if it is due.
  void UpdateState();

  /// Whether the quest asks only for a dialogue.
  bool QuestIsNonQuestable() const {
    return requirement.requirementItemId == RequirementBase::TalkOnly;
  }
  /// Whether the menu lists the quest: it was accepted and asks for a resource.
  bool IsListed() const { return !QuestIsNonQuestable() && questState > EQuestState::notStarted; }
  void ShowNewQuestToast() const;
  /// Handles an item marker in a dialogue line. A talk-only quest gives the player one of the item;
  /// any other quest only announces it, if the reward is due.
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
