#include "common/core/claims.h"
#include "common/scene/any_press.h"
#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "engine/core/template.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "framework/devtools/developer_mode.h"
#include "framework/states/state.h"
#include "player/progress/player_quests.h"
#include "quests/quest_element.h"
#include "quests/quest_manager.h"
#include "screens/play/flying_coins.h"
#include "screens/play/hud_element.h"
#include "screens/play/play.h"
#include "screens/play/visits.h"
#include "worlds/screens/worlds_screen.h"

using Common::Managers::Manager;

namespace {
QuestManager& AllQuests() { return Manager::Get<QuestManager>(); }
}  // namespace

/// The list of the world's quests, which slides in from a tab at the edge of the screen. When a
/// quest is done, the tab shows a badge, and pressing the tab pays the prize. At other times,
/// pressing the tab opens or closes the list.
class QuestsDrawer : public States::HudElement {
 public:
  std::shared_ptr<engine::Template> questElementTemplate;
  engine::Ref<engine::Button> drawerButton, goToWorldsButton, rerollButton, passButton;
  engine::Ref<engine::Object> questContainer, noMoreQuestContent, questNotification;
  DESCRIBE(QuestsDrawer, HudElement, questElementTemplate, drawerButton, goToWorldsButton,
           rerollButton, passButton, questContainer, noMoreQuestContent, questNotification)
  REQUIRED(questElementTemplate, drawerButton, goToWorldsButton, rerollButton, passButton,
           questContainer, noMoreQuestContent, questNotification)

  bool Wanted() const override {
    return Gameplay::ModelManager::Of<WorldsSettingsModule>().AreWorldQuestEnabled();
  }

  void OnCreated() override {
    drawerButton->clicked.Add(*this, [this] { OnButtonClick(); });
    goToWorldsButton->clicked.Add(*this, [] { States::OpenWorlds(); });
    rerollButton->clicked.Add(*this, [this] {
      AllQuests().ReRollWorldQuest();
      Revalidate();
    });
    passButton->clicked.Add(*this, [this] {
      AllQuests().PassCurrentQuests();
      Revalidate();
    });
    PlayerQuests::get().onWorldQuestChange.Add(*this, [this](const Quest&) { changed_ = true; });
  }
  void OnEnabled() override {
    changed_ = true;
    StartRoutine(ShowOnStart());
  }
  void OnDisabled() override { reading_.Release(); }
  void OnFrame() override {
    if (std::exchange(changed_, false)) Revalidate();
    if (IsShown() && closesAt_ && engine::Clock::Time() >= closesAt_) Hide();
  }

 private:
  static constexpr double SecondsForReading = 12, SecondsAfterClaim = 4;

  engine::Animator& animator() const { return *Owner().Get<engine::Animator>(); }
  bool IsShown() const { return animator().StateName() == "Showing"; }
  /// Opens the list for so many seconds, or until the player closes it if `seconds` is 0.
  void Show(double seconds) {
    closesAt_ = seconds ? engine::Clock::Time() + seconds : 0;
    Revalidate();
    if (!IsShown()) animator().SetTrigger("Show");
  }
  void Hide() {
    reading_.Release();
    animator().SetTrigger("Hide");
  }

  /// Opens the list by itself, once in each run of the game. It waits until the player has moved,
  /// because a player who stands still is shown how to walk first. No other message opens by itself
  /// while the list is read.
  engine::Routine ShowOnStart() {
    bool moved = false;
    for (float elapsed = 0; elapsed < 1.5f || !moved; elapsed += engine::Clock::Delta()) {
      do co_await engine::NextFrame();
      while (!States::IsPlaying());
      moved |= AnyPress::Busy();
    }
    if (!PlayerQuests::get().HaveToShowOnStart()) co_return;
    Show(SecondsForReading);
    reading_ = Common::Claim(States::Visits::unwelcome);
  }

  void OnButtonClick() {
    Revalidate();
    auto ready = std::ranges::find_if(
        rows_, [](const auto& row) { return row->Owner().ActiveSelf() && row->isReadyForClaim(); });
    if (ready != rows_.end())
      OnClaimQuest(**ready);
    else if (IsShown())
      Hide();
    else
      Show(0);
  }

  void OnClaimQuest(QuestElement& row) {
    const Quest quest = row.quest();
    if (!AllQuests().ClaimQuest(quest)) return;
    FlyingCoins::Fly(IsShown() ? row.buttonHolder->Position() : drawerButton->Owner().Position(),
                     AllQuests().PrizeOf(quest));
    if (!IsShown() || closesAt_) Show(SecondsAfterClaim);
    Revalidate();
  }

  void Revalidate() {
    const auto& quests = AllQuests().GetCurrentWorldQuests();
    while (rows_.size() < quests.size()) {
      auto& row = *engine::Instantiate(*questElementTemplate, questContainer).Get<QuestElement>();
      row.claimed.Add(*this, [this, &row] { OnClaimQuest(row); });
      rows_.push_back(row);
    }
    bool ready = false;
    for (std::size_t i = 0; i < rows_.size(); ++i) {
      rows_[i]->Owner().SetActive(i < quests.size());
      if (i >= quests.size()) continue;
      rows_[i]->InitializeWithData(
          quests[i], PlayerQuests::get().GetWorldQuestProgress(quests[i].GenerateWorldId()));
      ready |= rows_[i]->isReadyForClaim();
    }
    questNotification->SetActive(ready);
    questContainer->SetActive(!quests.empty());
    noMoreQuestContent->SetActive(quests.empty());
    auto* developer = Common::Managers::DeveloperModeBehaviour::get();
    for (const auto& button : {rerollButton, passButton})
      button->Owner().SetActive(developer && developer->isDeveloper());
  }

  std::vector<engine::Ref<QuestElement>> rows_;
  bool changed_ = false;
  double closesAt_ = 0;
  Common::Claim reading_;
};
REGISTER_COMPONENT(QuestsDrawer)
