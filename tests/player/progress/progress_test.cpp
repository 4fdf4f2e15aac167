/*
 * Checks how experience turns into levels, how a configuration changes the amounts, and what
 * saving, a developer key and counted actions do to them. The fixture adds the managers and then
 * starts them. The tests raise the experience directly, by a key press or through a
 * ProgressCounter, and read the result from the ProgressManager.
 */
#include "engine/input/devices.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/devtools/developer_mode.h"
#include "framework/stats/stats_manager.h"
#include "player/progress/progress_counter.h"
#include "player/progress/progress_manager.h"
#include "player/progress/progress_module.h"
#include "ports/quests.h"
#include "tests/framework/services.h"

namespace {
using namespace Common::Managers;

struct Progress : ServicesTest {
  Progress() {
    engine::Resources::MountContent();
    Add<ModelManager>();
    stats = &Add<StatsManager>();
    callbacks = &Add<GameCallbacksManager>();
    progress = &Add<ProgressManager>();
    Start();
  }
  void Configure(int base, int additive) {
    settings.SetInt("player.experience.base", base);
    settings.SetInt("player.experience.additive", additive);
    settings.SetBool("player.experience.use.additive", true);
    // The settings go to the module first, and OnModelDownloaded then tells it that they are
    // there. This also works in the middle of a test, with the level reached so far.
    auto& module = ModelManager::Of<ProgressModule>();
    module.AssignSettings(settings);
    module.OnModelDownloaded();
  }
  engine::Ref<StatsManager> stats;
  engine::Ref<GameCallbacksManager> callbacks;
  engine::Ref<ProgressManager> progress;
  Common::Model::Settings settings;
};

TEST_F(Progress, ALotOfExperienceGivesSeveralLevelsAtOnce) {
  // The object isn't passed to anything: its existence as a Quests is enough for the level-ups to
  // reach it.
  struct : Quests {
    int levels = 0;
    void IncreaseQuestOfType(QuestType type, int amount) override {
      if (type == QuestType::GetXLevel) levels += amount;
    }
  } quests;
  int called = 0;
  progress->onLevelUpCallbacks = [&] { ++called; };
  EXPECT_EQ(progress->experienceNeededToNextLevel(), 300);
  progress->IncreaseExperience(299);
  EXPECT_EQ(progress->level(), 1);
  // This makes 700 in all. Level 2 costs 300 and level 3 costs 345, which is 15 percent more, so
  // 700 - 645 = 55 remain.
  progress->IncreaseExperience(401);
  EXPECT_EQ(progress->level(), 3);
  EXPECT_EQ(progress->experience(), 55);
  EXPECT_EQ(progress->experienceNeededToNextLevel(), 396);
  EXPECT_EQ(quests.levels, 2);
  EXPECT_EQ(called, 2);

  // The next level costs 396 but only 55 are there, so the rest stops at 0.
  progress->IncreaseLevel();
  EXPECT_EQ(progress->level(), 4);
  EXPECT_EQ(progress->experience(), 0) << "experience never falls below 0";
}

TEST_F(Progress, TheConfigurationSetsTheExperienceForALevel) {
  Configure(100, 50);
  // The additive steps are 100, 150 and then 200, so 250 reaches level 3 exactly and leaves
  // nothing over.
  progress->IncreaseExperience(100 + 150);
  EXPECT_EQ(progress->level(), 3);
  EXPECT_EQ(progress->experienceNeededToNextLevel(), 200);

  Configure(0, 0);
  // At a cost of 1 each, 5 experience gives five levels on top of level 3.
  progress->IncreaseExperience(5);
  EXPECT_EQ(progress->level(), 8) << "a level needs at least 1 experience";
}

TEST_F(Progress, TheFrequentSaveIncludesThePlayersExperience) {
  progress->IncreaseExperience(310);
  callbacks->FrequentSave();
  progress->IncreaseExperience(400);
  // Loading brings back the saved 310, which is level 2 with 10 left, and drops the 400 gained
  // since.
  progress->Load();
  EXPECT_EQ(progress->level(), 2);
  EXPECT_EQ(progress->experience(), 10);
}

TEST_F(Progress, TheKeyThatAddsExperienceOnlyWorksForDevelopers) {
  auto press = [this] {
    engine::Devices::Press(engine::Key::Digit2);
    // A frame has to run while the key is down, and another after its release, so that the next
    // press counts as a new one.
    Frame();
    engine::Devices::Release(engine::Key::Digit2);
    Frame();
  };
  press();
  EXPECT_EQ(progress->experience(), 0);
  DeveloperModeBehaviour::get()->DeveloperOn();
  press();
  EXPECT_EQ(progress->experience(), 200);
}

TEST_F(Progress, CountedActionsGiveExperience) {
  auto& counter = engine::CreateObject("counter", nullptr).Add<ProgressCounter>();
  counter.countedItems = {{Countables::BLOCK_PLACED, 3}, {Countables::ITEMS_CRAFTED, 0}};
  // Five placed blocks at 3 each give 15. Crafted items are listed with 0 and minigames aren't
  // listed, so they add nothing, though the minigame is still counted.
  counter.Increment(Countables::BLOCK_PLACED);
  counter.Add(Countables::BLOCK_PLACED, 4);
  counter.Increment(Countables::ITEMS_CRAFTED);
  counter.Increment(Countables::MINIGAMES_PLAYED);
  EXPECT_EQ(progress->experience(), 15);
  EXPECT_EQ(counter.GetCountFor(Countables::BLOCK_PLACED), 5);
  EXPECT_EQ(engine::Store::GetInt("count.block_placed"), 5);
  EXPECT_EQ(counter.GetCountFor(Countables::MINIGAMES_PLAYED), 1);
}
}  // namespace
