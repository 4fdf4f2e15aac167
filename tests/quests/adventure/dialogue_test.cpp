// The order in which the lines and answers of a dialogue script are shown.
#include "player/inventory/player_data.h"
#include "quests/adventure/quest_translations_parser.h"
#include "tests/engine/fixture.h"
#include "tests/folder.h"

namespace {
using namespace QuestSystems::Adventure;
using Parser = QuestTranslationsParser;
using Step = Parser::Step;

// Steps through small scripts from the test's own content folder. The quest holds the place in the
// script and the last answer, the screen receives the text and options, and both live on between
// calls, so consecutive Expect calls read consecutive steps.
struct Dialogue : EngineTest {
  Dialogue() { engine::Resources::Mount(TestFolder + "/quests/adventure/content"); }

  Step Next() { return Parser::GetDialogUntil(quest, screen); }
  void Expect(Step step, const std::string& text, const std::vector<std::string>& options = {}) {
    EXPECT_EQ(Next(), step) << text;
    EXPECT_EQ(screen.mainText, text);
    EXPECT_EQ(screen.options, options);
  }

  QuestDataItem quest;
  AdventureScreenData screen;
};

TEST_F(Dialogue, LinesDependOnThePlayersAnswer) {
  quest.questName = "test-branches";
  Expect(Step::GoesOn, "Hello!");
  Expect(Step::GoesOn, "", {"Yes", "No"});
  // Remembers the place right after the question, so that the other answer can be tried from there
  // later.
  const int here = quest.currentLine;
  quest.lastChoosedOption = 1;
  Expect(Step::GoesOn, "Why not?");
  Expect(Step::GoesOn, "Far away.");
  Expect(Step::GoesOn, "", {"Go on"});
  Expect(Step::Finishes, "", {"Bye"});

  quest.currentLine = here;
  quest.lastChoosedOption = 0;
  // Answer 0 skips "Why not?" and joins the other branch at its second line.
  Expect(Step::GoesOn, "Far away.");
}

TEST_F(Dialogue, ADialogueEndsAfterTwoHundredMissingLines) {
  quest.questName = "test-gap";
  EXPECT_EQ(Next(), Step::NothingToSay);
  EXPECT_EQ(quest.currentLine, 0);
  quest.currentLine = 1;
  Expect(Step::GoesOn, "Nobody hears it.");
}

TEST_F(Dialogue, MarkersAreRemovedFromTheText) {
  struct Case {
    std::string text, expected;
    std::vector<std::string> markers;
    int item;
  };
  // A marker at the very start stays in the text, and so does a brace that is never closed.
  // Without a marker that is a number, as with "x3", the item is -1.
  for (auto [text, expected, markers, item] :
       std::vector<Case>{{"Plain", "Plain", {}, -1},
                         {"{Q} begins", "{Q} begins", {}, -1},
                         {"Here!{Q}{57}", "Here!", {"Q", "57"}, 57},
                         {"One {}two {x3}three", "One two three", {"", "x3"}, -1},
                         {"Never {closed", "Never {closed", {}, -1}}) {
    EXPECT_EQ(Parser::TakeMarkers(text), markers) << expected;
    EXPECT_EQ(text, expected);
    EXPECT_EQ(Parser::CheckForItemMarker(markers), item);
  }
}

}  // namespace
