/*
 * Loads the achievement definitions, and shows them as a list screen and as notifications. The
 * definitions come from the "achievements" resources, while AchievementsManager knows which ids
 * are reached; the id joins the two and also forms the translation keys. The button pushes the
 * list screen, which builds its cards once at its start. The notification listens to the manager's
 * `reached` event instead.
 */
#include "player/progress/achievements.h"

#include <algorithm>

#include "common/core/fill_in.h"
#include "engine/canvas/text.h"
#include "engine/core/log.h"
#include "framework/config/translations_manager.h"
#include "framework/managers/achievements.h"
#include "framework/states/pellmor_ui_state.h"
#include "screens/popups/picture_notification.h"

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;
using Gameplay::AchievementsManager;

namespace {
// The content of one achievements file. Achievement::All joins the lists of all such files.
struct AchievementsFile : engine::DataRecord {
  std::vector<Achievement> achievements;
  DESCRIBE(AchievementsFile, void, achievements)
};
}  // namespace

std::vector<Achievement> Achievement::All() {
  std::vector<Achievement> all;
  for (const auto& file : engine::LoadAll<AchievementsFile>("achievements"))
    all.insert(all.end(), file->achievements.begin(), file->achievements.end());
  return all;
}

std::string Achievement::Title() const {
  // The id catchedRareFish gives the key "achievement.catchedRareFish" here, and the same key with
  // ".text" for the description. The text from the file is passed along with the key.
  return TranslationsManager::GetText("achievement." + id, name);
}
std::string Achievement::Description() const {
  return TranslationsManager::GetText("achievement." + id + ".text", text);
}
bool Achievement::IsReached() const { return Manager::Get<AchievementsManager>().IsReached(id); }

namespace States {

// The objects of the list screen that its state fills in. `card` is copied once for each
// achievement.
class AchievementsStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Object> cards, card;  // the list, and the template of its entries
  engine::Ref<engine::Text> count;
  engine::Color reachedColor;
  DESCRIBE(AchievementsStateConnector, UIConnector, cards, card, count, reachedColor)
  REQUIRED(cards, card, count)
};
REGISTER_COMPONENT(AchievementsStateConnector)

/// The screen that lists all achievements. Those that the player has reached come first.
class AchievementsState : public PellmorUIState<AchievementsStateConnector> {
 public:
  DESCRIBE(AchievementsState, PellmorUIState<AchievementsStateConnector>)
  bool hasBackground() const override { return false; }

  void StartState(const StartParameterPtr& parameter) override {
    PellmorScreen::StartState(parameter);
    Manager::Get<Common::Managers::StatsManager>().AchievementsClicked();
    auto& view = *connector();
    auto all = Achievement::All();
    // The partition moves reached achievements to the front and returns the range of the others.
    // Being stable, it keeps the file order within both groups.
    const auto missing = std::ranges::stable_partition(all, &Achievement::IsReached);
    for (const Achievement& achievement : all) {
      engine::Object& card = engine::Instantiate(*view.card, view.cards);
      // Switching on each copy lets the template itself stay hidden.
      card.SetActive(true);
      // The template must have children named icon, name, text and reached, with these components,
      // because the results are used without a check.
      card.Find("icon")->Get<engine::Image>()->sprite = achievement.icon;
      card.Find("name")->Get<engine::Text>()->text = achievement.Title();
      card.Find("text")->Get<engine::Text>()->text = achievement.Description();
      card.Find("reached")->SetActive(achievement.IsReached());
      // Other cards keep the template's colour.
      if (achievement.IsReached()) card.Get<engine::Image>()->color = view.reachedColor;
    }
    // With 5 achievements of which 3 are missing, this shows "2/5".
    view.count->text = engine::Join(all.size() - missing.size(), "/", all.size());
  }
};
REGISTER_COMPONENT(AchievementsState)

}  // namespace States

namespace {

/// Makes the Button on the same object open the list of achievements.
class AchievementsButton : public engine::Component {
 public:
  DESCRIBE(AchievementsButton, engine::Component)
  void OnStart() override {
    // The Button must exist by the time OnStart runs.
    Owner().Get<engine::Button>()->clicked.Add(
        *this, [] { Manager::Get<StateMachineManager>().PushState<States::AchievementsState>(); });
  }
};
REGISTER_COMPONENT(AchievementsButton)

/// Shows a message on top of every screen when the player reaches an achievement.
class AchievementNotification : public PictureNotification {
 public:
  DESCRIBE(AchievementNotification, PictureNotification)
  void OnCreated() override {
    // The event carries only an id, so title and icon are looked up in the definitions each time.
    Manager::Get<AchievementsManager>().reached.Add(*this, [this](const std::string& id) {
      const auto all = Achievement::All();
      const auto achievement = std::ranges::find(all, id, &Achievement::id);
      // An id that no file defines shows nothing.
      if (achievement != all.end()) Tell(achievement->Title(), achievement->icon, 3, true);
    });
  }
};
REGISTER_COMPONENT(AchievementNotification)

}  // namespace
