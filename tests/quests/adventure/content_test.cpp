// Every talk with everybody, in every way it can go.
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

struct AdventureContent : EngineTest {
  AdventureContent() {
    engine::Resources::MountContent();
    Common::Model::ModelDescription description("");
    module.FillModelDescription(description);
    settings = *Common::Model::JSONToSettings::ParseTwoStepsTranslations(
        Common::Connection::LoadModelText("setting"), description);
    module.AssignSettings(settings);
    quests = module.DownloadedQuests();
    EXPECT_GE(quests.size(), 4u);
  }

  /// Goes all ways from here. A talk must end with a last word of the player: without one, the next
  /// press would find nobody who speaks.
  void Listen(QuestDataItem quest, const std::string& way) {
    AdventureScreenData screen;
    const auto step = Parser::GetDialogUntil(quest, screen);
    Parser::TakeMarkers(screen.mainText);
    EXPECT_EQ(screen.mainText.find_first_of("{}"), std::string::npos) << way << screen.mainText;
    EXPECT_LT(screen.mainText.size(), 125u) << "too long for its panel: " << screen.mainText;
    ASSERT_LE(screen.options.size(), 3u) << way;
    ASSERT_NE(step, Parser::Step::NothingToSay) << "nothing to say after " << way;
    if (step == Parser::Step::Finishes) {
      EXPECT_EQ(screen.options.size(), 1u) << way;
      return;
    }
    if (screen.options.empty()) return Listen(quest, way + " / " + screen.mainText);
    for (int i = 0; i < std::ssize(screen.options); ++i) {
      quest.lastChoosedOption = i;
      Listen(quest, way + " > " + screen.options[i]);
    }
  }

  AdventureQuestModule module;
  Common::Model::Settings settings;
  std::vector<QuestDataItem> quests;
};

TEST_F(AdventureContent, EveryTalkEndsWell) {
  using enum EQuestState;
  for (QuestDataItem quest : quests)
    for (EQuestState state : {notStarted, started, notDone, partiallyDone, done, afterDone}) {
      quest.questState = state;
      for (int i = 0; i < (state == afterDone ? 20 : 1); ++i)
        Listen(quest, quest.questName + ", " + std::string(engine::NameOf(state)) + ":");
    }
}

TEST_F(AdventureContent, EveryWishCanComeTrue) {
  const CraftableList catalogue;
  for (const QuestDataItem& quest : quests) {
    const auto* wanted = catalogue.GetResourceDefinition(quest.requirement.requirementItemId);
    ASSERT_TRUE(wanted) << quest.questName;
    const auto* kitten =
        engine::Load<engine::Template>("adventure/kitten")->Prototype().Get<PettableAdventure>();
    EXPECT_TRUE(!wanted->from.empty() || kitten->itemidToGive == wanted->id)
        << quest.questName << " wants what nothing drops";
    EXPECT_GT(quest.requirement.requirementQty, 0);
    EXPECT_TRUE(catalogue.GetResourceDefinition(quest.reward.rewardId)) << quest.questName;
    EXPECT_GT(quest.reward.rewardCount, 0);
    EXPECT_TRUE(engine::Load<engine::Template>("adventure/people/" + quest.questName));
    for (const auto& key :
         {quest.GenerateDescriptionTranslationKey(), quest.GenerateEndDescriptionTranslationKey(),
          "quest.giver." + quest.questName})
      EXPECT_NE(AdventureWords::Get(key), "") << key;
  }
}

TEST_F(AdventureContent, IsChineseToo) {
  const auto english = Common::Connection::LoadModelText("adventure/words");
  const auto chinese = Common::Connection::LoadModelText("cn");
  for (const auto& entry : english.GetObject()) {
    const std::string key = entry.name.GetString();
    if (key.starts_with("scene.test-")) continue;  // of another test
    ASSERT_TRUE(chinese.HasMember(key.c_str())) << key;
    // As many answers to choose from
    const std::string own = entry.value.GetString(), other = chinese[key.c_str()].GetString();
    EXPECT_EQ(std::ranges::count(own, '\n'), std::ranges::count(other, '\n')) << key;
  }
}

}  // namespace
