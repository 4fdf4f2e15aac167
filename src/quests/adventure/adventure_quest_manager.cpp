/*
 * Carries a quest dialogue from its opening to its outcome. OnPlayerInteraction copies the quest
 * into talk_ and pushes the screen, whose clicks return through OnPlayerClicked and either fetch
 * the next lines or end the dialogue. The lines are chosen from talk_ while the outcome changes
 * the stored quest, so an outcome applied midway doesn't switch the remaining lines.
 */
#include "quests/adventure/adventure_quest_manager.h"

#include "engine/core/clock.h"
#include "framework/config/model_manager.h"
#include "ports/quests.h"
#include "quests/adventure/adventure_quest_module.h"
#include "quests/adventure/adventure_quest_state.h"

using Common::Managers::AdventureQuestModule;
using Common::Managers::StateMachineManager;
using QuestSystems::Adventure::EQuestState;
using QuestSystems::Adventure::QuestDataItem;
using QuestSystems::Adventure::QuestTranslationsParser;
using States::AdventureQuestState;

REGISTER_COMPONENT(AdventureQuestManager)

namespace {
// After a dialogue, so many real seconds must pass without a press of the use key, or at most
// LongestPause in all.
constexpr double PauseAfterDialogue = 1, LongestPause = 2;
}  // namespace

// Has to run before any other method that uses savedQuests_, which is an empty optional until
// then. Quests are merged now and again after each download.
void AdventureQuestManager::Init() {
  auto& module = Gameplay::ModelManager::Of<AdventureQuestModule>();
  savedQuests_.emplace();
  savedQuests_->Merge(module.DownloadedQuests());
  module.onModelDownloaded.Add(*this,
                               [this, &module] { savedQuests_->Merge(module.DownloadedQuests()); });
}

bool AdventureQuestManager::HasKnownQuests() const {
  return std::ranges::any_of(savedQuests_->quests(),
                             [](const auto& entry) { return entry.second.IsListed(); });
}

void AdventureQuestManager::OnPlayerInteraction(int questId) {
  QuestDataItem* quest = GetQuest(questId);
  if (!quest || quest->questState == EQuestState::disabled) return;
  quest->CheckRequirements();
  // Copied after CheckRequirements, so that the dialogue starts from whatever state that call
  // leaves.
  talk_ = *quest;
  // Reset before CheckForNextDialog below, which sets the first flag and may already apply the
  // outcome. A leftover true in the second would suppress this dialogue's outcome.
  sequenceIsDone_ = isOutcomeApplied_ = false;
  auto parameter = std::make_shared<States::AdventureQuestStateParameter>();
  parameter->data = CheckForNextDialog(*quest);
  parameter->speaker = quest->questName;
  parameter->mood = talk_.questState;
  parameter->onUserClicked = [this](int answer) { OnPlayerClicked(answer); };
  Get<StateMachineManager>().PushState<AdventureQuestState>(parameter);
}

bool AdventureQuestManager::BelongsToLastDialogue() {
  const double now = engine::Clock::SinceStart();
  if (now >= nextDialogueTime_) return false;
  // If the dialogue ended at 10 s, the limit starts at 11. A press at 10.8 moves it to 11.8, and
  // one at 11.5 to 12 rather than 12.5.
  nextDialogueTime_ = std::min(now + PauseAfterDialogue, dialogueEnd_ + LongestPause);
  return true;
}

void AdventureQuestManager::OnPlayerClicked(int answer) {
  auto& screens = Get<StateMachineManager>();
  QuestDataItem* quest = GetQuest(talk_.questId);
  if (!quest || !screens.IsCurrentStateA<AdventureQuestState>()) return;
  // With -1 the earlier choice stays in talk_ for the lines that follow.
  if (answer >= 0) talk_.lastChoosedOption = answer;
  if (!sequenceIsDone_)
    return screens.GetStateInstance<AdventureQuestState>().UpdateContent(
        CheckForNextDialog(*quest));
  ApplyOutcome(*quest);
  talk_ = {};
  dialogueEnd_ = engine::Clock::SinceStart();
  nextDialogueTime_ = dialogueEnd_ + PauseAfterDialogue;
  screens.PopState();
}

QuestSystems::Adventure::AdventureScreenData AdventureQuestManager::CheckForNextDialog(
    QuestDataItem& quest) {
  QuestSystems::Adventure::AdventureScreenData screen;
  const auto step = QuestTranslationsParser::GetDialogUntil(talk_, screen);
  if (step == QuestTranslationsParser::Step::NothingToSay) screen.options = {"ok"};
  // Set while the last lines are being shown, so the click after them ends the dialogue.
  sequenceIsDone_ = step != QuestTranslationsParser::Step::GoesOn;
  const auto markers = QuestTranslationsParser::TakeMarkers(screen.mainText);
  const bool isNew = std::ranges::find(markers, "Q") != markers.end();
  const int item = QuestTranslationsParser::CheckForItemMarker(markers);
  if (isNew) quest.ShowNewQuestToast();
  if (item >= 0) quest.GivePlayeritem(item);
  // An announced quest begins at once. A talk-only quest isn't announced, and must not end before
  // its gift is handed over.
  if ((isNew && !quest.QuestIsNonQuestable()) || item >= 0) ApplyOutcome(quest);
  return screen;
}

void AdventureQuestManager::ApplyOutcome(QuestDataItem& quest) {
  // The flag is set before the work starts, so a call made from an onQuestUpdate handler returns
  // here too.
  if (std::exchange(isOutcomeApplied_, true)) return;
  quest.UpdateState();
  Save();
  // Quest 0 becomes person -1 and quest 2 becomes -3.
  Quests::get().OnChat(-1 - quest.questId);  // the numbers from 0 belong to the villagers
  onQuestUpdate(quest);
}
