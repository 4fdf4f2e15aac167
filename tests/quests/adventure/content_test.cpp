// Checks the shipped adventure quests: every branch of every dialogue, and all texts.
#include <set>

#include "crafting/craftable_list.h"
#include "engine/core/template.h"
#include "framework/config/model_downloaders.h"
#include "framework/config/model_reading.h"
#include "quests/adventure/adventure_quest_module.h"
#include "quests/adventure/adventure_words.h"
#include "quests/adventure/pettable_adventure.h"
#include "quests/adventure/quest_translations_parser.h"
#include "tests/engine/fixture.h"

namespace {
using namespace QuestSystems::Adventure;
using Parser = QuestTranslationsParser;
using Common::Managers::AdventureQuestModule;

// Loads the quests from the mounted content the way the module provides them, then walks through
// whatever it finds, so a new quest is covered without a change here. The order in the constructor
// matters: the module fills the description that the settings are parsed with, and it must receive
// those settings before it can list its quests. CheckBranches explores the dialogues by recursion,
// while the other tests look at items, rewards and texts.
struct AdventureContent : EngineTest {
  AdventureContent() {
    engine::Resources::MountContent();
    Common::Model::ModelDescription description("");
    module.FillModelDescription(description);
    settings = *Common::Model::JSONToSettings::ParseTwoStepsTranslations(
        Common::Connection::LoadModelText("setting"), description);
    module.AssignSettings(settings);
    quests = module.DownloadedQuests();
    // The tests loop over this list and would pass without checking a thing if it were empty.
    EXPECT_GE(quests.size(), 4u);
  }

  /// Follows every branch of the dialogue from here; `path` is the way so far, for messages. Each
  /// branch must end with a single answer, or else the screen would stay open with nothing to show.
  void CheckBranches(QuestDataItem quest, const std::string& path) {
    // The quest came in by value, so this call moves its own copy along the script and leaves the
    // caller's place untouched.
    AdventureScreenData screen;
    const auto step = Parser::GetDialogUntil(quest, screen);
    // Markers are taken out first; a brace that is still there afterwards belongs to a malformed
    // marker and would be shown to the player.
    Parser::TakeMarkers(screen.mainText);
    EXPECT_EQ(screen.mainText.find_first_of("{}"), std::string::npos) << path << screen.mainText;
    EXPECT_LT(screen.mainText.size(), 125u) << "too long for its panel: " << screen.mainText;
    ASSERT_LE(screen.options.size(), 3u) << path;
    ASSERT_NE(step, Parser::Step::NothingToSay) << "nothing to say after " << path;
    if (step == Parser::Step::Finishes) {
      EXPECT_EQ(screen.options.size(), 1u) << path;
      return;
    }
    // A text without answers is followed by the next line, from the place the parser has just
    // reached.
    if (screen.options.empty()) return CheckBranches(quest, path + " / " + screen.mainText);
    for (int i = 0; i < std::ssize(screen.options); ++i) {
      // Only the choice changes between rounds. Each recursive call gets a copy, so all answers
      // start from the same line.
      quest.lastChoosedOption = i;
      CheckBranches(quest, path + " > " + screen.options[i]);
    }
  }

  AdventureQuestModule module;
  Common::Model::Settings settings;
  std::vector<QuestDataItem> quests;
};

TEST_F(AdventureContent, EveryDialogueBranchEndsWithASingleAnswer) {
  using enum EQuestState;
  // A copy, because the state is overwritten below. The state afterDone is walked twenty times and
  // the others once, each walk from the same starting line.
  for (QuestDataItem quest : quests)
    for (EQuestState state : {notStarted, started, notDone, partiallyDone, done, afterDone}) {
      quest.questState = state;
      for (int i = 0; i < (state == afterDone ? 20 : 1); ++i)
        CheckBranches(quest, quest.questName + ", " + std::string(engine::NameOf(state)) + ":");
    }
}

TEST_F(AdventureContent, EveryQuestCanBeCompletedAndRewarded) {
  const CraftableList catalogue;
  for (const QuestDataItem& quest : quests) {
    const auto* required = catalogue.GetResourceDefinition(quest.requirement.requirementItemId);
    // Must stop the test on failure, as the pointer is dereferenced below.
    ASSERT_TRUE(required) << quest.questName;
    const auto* kitten =
        engine::Load<engine::Template>("adventure/kitten")->Prototype().Get<PettableAdventure>();
    // The required item must be obtainable: either the catalogue names a source for it, or petting
    // the kitten gives it.
    EXPECT_TRUE(!required->from.empty() || kitten->itemidToGive == required->id)
        << quest.questName << " wants what nothing drops";
    EXPECT_GT(quest.requirement.requirementQty, 0);
    EXPECT_TRUE(catalogue.GetResourceDefinition(quest.reward.rewardId)) << quest.questName;
    EXPECT_GT(quest.reward.rewardCount, 0);
    EXPECT_TRUE(engine::Load<engine::Template>("adventure/people/" + quest.questName));
    // An empty text counts as missing here, for both descriptions and for the name of the quest's
    // giver.
    for (const auto& key :
         {quest.GenerateDescriptionTranslationKey(), quest.GenerateEndDescriptionTranslationKey(),
          "quest.giver." + quest.questName})
      EXPECT_NE(AdventureWords::Get(key), "") << key;
  }
}

TEST_F(AdventureContent, EveryTextHasAChineseTranslation) {
  const auto english = Common::Connection::LoadModelText("adventure/words");
  const auto chinese = Common::Connection::LoadModelText("cn");
  for (const auto& entry : english.GetObject()) {
    const std::string key = entry.name.GetString();
    if (key.starts_with("scene.test-")) continue;  // texts of another test
    // Indexing below needs the member to exist, so a missing key ends the test here.
    ASSERT_TRUE(chinese.HasMember(key.c_str())) << key;
    // The translation must offer as many answers.
    const std::string own = entry.value.GetString(), other = chinese[key.c_str()].GetString();
    // Answers are separated by line breaks, so the breaks are counted: two answers on two lines
    // give one break in both languages.
    EXPECT_EQ(std::ranges::count(own, '\n'), std::ranges::count(other, '\n')) << key;
  }
}

}  // namespace
