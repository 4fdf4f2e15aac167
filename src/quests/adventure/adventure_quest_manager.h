// Runs adventure quests: dialogues with quest givers who ask the player to bring something.
//
//   Manager::Get<AdventureQuestManager>().OnPlayerInteraction(2);  // opens the dialogue of quest 2
//
// AdventureQuestModule defines the quests, quest_translations_parser.h describes the dialogue
// script, and AdventurePeople places the givers.
#pragma once

#include "engine/core/event.h"
#include "framework/managers/manager.h"
#include "quests/adventure/portal_data.h"
#include "quests/adventure/quest_translations_parser.h"
#include "quests/adventure/quests_data.h"

class AdventureQuestManager : public Common::Managers::Manager {
 public:
  engine::Ref<PortalDataHolder> portalDataHolder;
  DESCRIBE(AdventureQuestManager, Manager, portalDataHolder)
  REQUIRED(portalDataHolder)

  using QuestDataItem = QuestSystems::Adventure::QuestDataItem;

  /// Opens the quest's dialogue at its first line, however the last one ended. Does nothing if the
  /// quest is unknown or disabled.
  void OnPlayerInteraction(int questId);
  /// Whether a press of the use key still belongs to the dialogue that has just ended: players
  /// press it quickly to get through the lines. Each such press makes the time for the next one
  /// longer, up to two seconds after the dialogue.
  bool BelongsToLastDialogue();
  /// Advances the dialogue. `answer` is the index of the chosen answer, or -1 for the next line.
  void OnPlayerClicked(int answer);
  /// Raised once per dialogue, when its outcome is applied and saved. That is at its end, or as
  /// soon as a line announces a new quest or an item, so that leaving early loses nothing that was
  /// announced.
  engine::Event<const QuestDataItem&> onQuestUpdate;

  /// Returns the adventure quest with this id, or null.
  QuestDataItem* GetQuest(int questId) { return savedQuests_->GetQuest(questId); }
  std::vector<QuestDataItem> GetActiveQuestsCopy() const { return savedQuests_->GetActiveQuests(); }
  /// Whether the player has accepted or finished a quest that the menu lists.
  bool HasKnownQuests() const;
  void Save() { savedQuests_->Save(); }
  /// Adds a quest, unless one with its id exists.
  void AddQuest(const QuestDataItem& quest) {
    if (!GetQuest(quest.questId)) savedQuests_->AddNewQuest(quest);
  }
  void DeleteQuest(int questId) { savedQuests_->DeleteQuest(questId); }
  void ClearQuests() { savedQuests_->Clear(); }

  void Init() override;

 private:
  QuestSystems::Adventure::AdventureScreenData CheckForNextDialog(QuestDataItem& quest);
  /// Applies and saves the dialogue's outcome; only the first call in a dialogue does so.
  void ApplyOutcome(QuestDataItem& quest);

  std::optional<QuestSystems::Adventure::QuestsData> savedQuests_;
  /// A copy of the quest from the start of the running dialogue. Its state chooses the lines.
  QuestDataItem talk_;
  double dialogueEnd_ = 0;       // the real time at which the last dialogue ended
  double nextDialogueTime_ = 0;  // the real time from which the use key begins a dialogue again
  bool sequenceIsDone_ = false;  // the player's next click ends the dialogue
  bool isOutcomeApplied_ = false;
};
