#include "quests/adventure/adventure_quest_manager.h"

#include "framework/config/model_manager.h"
#include "quests/adventure/adventure_quest_module.h"
#include "quests/adventure/adventure_quest_state.h"

using Common::Managers::AdventureQuestModule;
using Common::Managers::StateMachineManager;
using QuestSystems::Adventure::EQuestState;
using QuestSystems::Adventure::QuestDataItem;
using QuestSystems::Adventure::QuestTranslationsParser;
using States::AdventureQuestState;

REGISTER_COMPONENT(AdventureQuestManager)

void AdventureQuestManager::Init() {
  auto& module = Gameplay::ModelManager::Of<AdventureQuestModule>();
  savedQuests_.emplace();
  savedQuests_->Merge(module.DownloadedQuests());
  module.onModelDownloaded.Add(*this,
                               [this, &module] { savedQuests_->Merge(module.DownloadedQuests()); });
}

bool AdventureQuestManager::SomebodyWaits() const {
  return std::ranges::any_of(savedQuests_->quests(), [](const auto& entry) {
    return entry.second.IsListed() && entry.second.questState != EQuestState::afterDone;
  });
}

void AdventureQuestManager::OnPlayerInteraction(int questId) {
  QuestDataItem* quest = GetQuest(questId);
  if (!quest || quest->questState == EQuestState::disabled) return;
  talkingAbout_ = questId;
  sequenceIsDone_ = false;
  quest->BeginTalk();
  quest->CheckRequirements();
  auto parameter = std::make_shared<States::AdventureQuestStateParameter>();
  parameter->data = CheckForNextDialog(*quest);
  parameter->speaker = quest->questName;
  parameter->onUserClicked = [this](int answer) { OnPlayerClicked(answer); };
  Get<StateMachineManager>().PushState<AdventureQuestState>(parameter);
}

void AdventureQuestManager::OnPlayerClicked(int answer) {
  auto& screens = Get<StateMachineManager>();
  QuestDataItem* quest = GetQuest(talkingAbout_);
  if (!quest || !screens.IsCurrentStateA<AdventureQuestState>()) return;
  if (answer >= 0) quest->lastChoosedOption = answer;
  if (sequenceIsDone_) return EndSequenceAndClose(*quest);
  screens.GetStateInstance<AdventureQuestState>().UpdateContent(CheckForNextDialog(*quest));
}

QuestSystems::Adventure::AdventureScreenData AdventureQuestManager::CheckForNextDialog(
    QuestDataItem& quest) {
  QuestSystems::Adventure::AdventureScreenData screen;
  const auto step = QuestTranslationsParser::GetDialogUntil(quest, screen);
  if (step == QuestTranslationsParser::Step::NothingToSay) screen.options = {"ok"};
  sequenceIsDone_ = step != QuestTranslationsParser::Step::GoesOn;
  const auto markers = QuestTranslationsParser::TakeMarkers(screen.mainText);
  if (std::ranges::find(markers, "Q") != markers.end()) quest.ShowNewQuestToast();
  if (int item = QuestTranslationsParser::FindItemMarker(markers); item >= 0)
    quest.GivePlayerItem(item);
  return screen;
}

void AdventureQuestManager::EndSequenceAndClose(QuestDataItem& quest) {
  talkingAbout_ = -1;
  quest.UpdateState();
  Save();
  Get<StateMachineManager>().PopState();
  onQuestUpdate(quest);
}
