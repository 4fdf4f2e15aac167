// People in the worlds who talk to the player and wish for something.
//
//   Manager::Get<AdventureQuestManager>().OnPlayerInteraction(2);    // whoever wishes number 2
//   speaks
//
// Which wishes there are is configured (AdventureQuestModule), what is said is a script in the
// texts (quest_translations_parser.h), where people stand is decided by AdventurePeople.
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

  /// Begins to talk about a quest, from the first words on, however the last talk ended. Nothing if
  /// there is no such quest or it is disabled.
  void OnPlayerInteraction(int questId);
  /// The player gave one of the answers, or below 0 just wants to hear more.
  void OnPlayerClicked(int answer);
  /// A talk about the quest brought what it could. That is at its end, or as soon as the player is
  /// told that he has a new quest or received something: from then on it holds, however he leaves.
  engine::Event<const QuestDataItem&> onQuestUpdate;

  /// None if there is no such quest.
  QuestDataItem* GetQuest(int questId) { return savedQuests_->GetQuest(questId); }
  std::vector<QuestDataItem> GetActiveQuestsCopy() const { return savedQuests_->GetActiveQuests(); }
  /// The player promised something to somebody, or made him happy already.
  bool KnowsSomebody() const;
  void Save() { savedQuests_->Save(); }
  /// Does nothing if there is a quest with its id.
  void AddQuest(const QuestDataItem& quest) {
    if (!GetQuest(quest.questId)) savedQuests_->AddNewQuest(quest);
  }
  void DeleteQuest(int questId) { savedQuests_->DeleteQuest(questId); }
  void ClearQuests() { savedQuests_->Clear(); }

  void Init() override;

 private:
  QuestSystems::Adventure::AdventureScreenData CheckForNextDialog(QuestDataItem& quest);
  void Settle(QuestDataItem& quest);

  std::optional<QuestSystems::Adventure::QuestsData> savedQuests_;
  /// Of what is talked about, as it was at the beginning: the words follow that.
  QuestDataItem talk_;
  bool sequenceIsDone_ = false;  // the next press ends the talk
  bool isSettled_ = false;
};
