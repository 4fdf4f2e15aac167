// Adventure quests in the whole game: the dialogue screen, the menu and the quest givers.
#include "common/scene/camera_handle.h"
#include "cutscenes/cut_scenes_manager.h"
#include "framework/devtools/developer_mode.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "quests/adventure/adventure_people.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "quests/adventure/adventure_quest_state.h"
#include "quests/adventure/adventure_words.h"
#include "quests/adventure/fill_with_resources_fragment.h"
#include "quests/adventure/pettable_adventure.h"
#include "quests/adventure/quest_world_object.h"
#include "quests/quest_manager.h"
#include "quests/quest_ui_element.h"
#include "screens/pause/pause_state.h"
#include "screens/popups/toast_manager.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using States::AdventureQuestState;
using enum QuestSystems::Adventure::EQuestState;

// Potter and Captain are quest ids for the quest manager, while the other three are item ids for
// the inventory. SunPebble is also the first of four consecutive pebble ids, 60 to 63, which the
// gate test walks through.
constexpr int Potter = 0, Captain = 1, Clay = 7, Wood = 8, SunPebble = 60;

// Drives the real dialogue screen through its own buttons and then compares the quest manager, the
// inventory and the saved data. Both references are bound while the fixture is constructed, after
// the GameTest base, so the managers must exist by then.
struct AdventureDialogue : GameTest {
  AdventureQuestManager& people = Manager::Get<AdventureQuestManager>();
  AdventureQuestState& screen =
      Manager::Get<StateMachineManager>().GetStateInstance<AdventureQuestState>();

  static PlayerItems& Items() { return PlayerData::get().playerItems; }
  static bool IsInDialogue() {
    return Manager::Get<StateMachineManager>().IsCurrentStateA<AdventureQuestState>();
  }
  // Starts the dialogue as a use of the quest giver would, then lets time pass so that the state
  // machine can switch screens. A failed ASSERT returns from this helper only, and the calling
  // test goes on.
  void OpenDialogue(int quest) {
    people.OnPlayerInteraction(quest);
    Pass(0.1);
    ASSERT_TRUE(IsInDialogue());
  }
  const std::string& ShownText() const {
    return screen.connector()->mainText->Owner().Get<engine::Text>()->text;
  }
  // The connector's list also holds buttons that are switched off, so only active ones count as
  // answers. An empty result means that the dialogue is at a line without choices, and callers
  // then use Next() instead of Answer().
  std::vector<engine::Button*> Answers() const {
    std::vector<engine::Button*> shown;
    for (const auto& button : screen.connector()->optionsButtons)
      if (button->Owner().Active()) shown.push_back(button);
    return shown;
  }
  /// Shows the whole current line and goes on to the next one.
  void Next() {
    // A click while the text is still being spelled out only completes the line. Hurrying first
    // makes the click below advance the dialogue.
    screen.connector()->mainText->Hurry();
    screen.connector()->nextStepButton->Click();
    Pass(0.1);
  }
  void Answer(int index) {
    // at() throws if fewer answers are shown, so a wrong index can't press an unrelated button.
    Answers().at(index)->Click();
    Pass(AdventureQuestState::ANSWER_TIME + 0.2);
  }
  void FinishDialogue() {
    // Takes the first answer wherever there is one. The limit of 30 steps keeps a dialogue that
    // never ends from hanging the test, and the check for playing below then fails.
    for (int i = 0; i < 30 && IsInDialogue(); ++i) Answers().empty() ? Next() : Answer(0);
    EXPECT_TRUE(States::IsPlaying());
    // Closing the dialogue must leave the game at normal speed and with a running main camera,
    // whichever quest was discussed.
    EXPECT_EQ(engine::Clock::Scale(), 1);
    EXPECT_TRUE(CameraHandle::Main()->Running());
  }
};

TEST_F(AdventureDialogue, TheUseKeyAdvancesADialogueWithoutChoices) {
  OpenDialogue(Potter);
  for (int i = 0; i < 60 && IsInDialogue(); ++i) {
    // Only a real choice between answers is made with a button. A line without answers, or with a
    // single one, has to react to the key itself.
    if (Answers().size() > 1)
      Answer(0);
    else
      Do("hold E 0.1");
    Pass(0.2);
  }
  EXPECT_TRUE(States::IsPlaying());
}

TEST_F(AdventureDialogue, AQuestIsGivenInOneDialogueAndRewardedOnceInTheNext) {
  // The potter takes 3 clay, so starting with 4 leaves 4 - 3 = 1. A second payment or a missing
  // one would show in the final count.
  Items().AddResource(Clay, 4);
  OpenDialogue(Potter);
  FinishDialogue();
  EXPECT_EQ(people.GetQuest(Potter)->questState, started);
  EXPECT_EQ(Items().GetResourcesCount(Clay), 4);
  EXPECT_TRUE(people.HasKnownQuests());

  OpenDialogue(Potter);
  // The clay is already carried, so opening the second dialogue is enough to move the quest from
  // started to done. The reward follows only with the last answer.
  EXPECT_EQ(people.GetQuest(Potter)->questState, done);
  for (int i = 0; i < 60 && Answers().empty(); ++i) Next();
  auto* last = Answers().at(0);
  // No time passes between the four clicks, so they all reach the button before the screen can
  // close. The reward must still be paid a single time.
  for (int press = 0; press < 4; ++press) last->Click();
  Pass(2);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(Items().GetResourcesCount(Clay), 1);
  EXPECT_EQ(Items().GetResourcesCount(SunPebble), 1);
  EXPECT_TRUE(people.HasKnownQuests()) << "finished quests stay in the menu";
  // The quest data is stored as text inside other text, so its quotes are preceded by backslashes.
  // The raw string literal keeps those backslashes in the search text.
  EXPECT_NE(engine::Store::GetText("adventureQuestData").find(R"(\"questState\":6)"),
            std::string::npos);
}

/// A person and a sheep stand in front of the player, who looks above both.
TEST_F(AdventureDialogue, TheUseKeyTalksToAPersonNearerThanAnAnimal) {
  Do("go 0 82 0");
  // Lays a floor of 9 by 9 blocks, from -4 to 4 on both axes, under the player, the person and the
  // sheep. Measured along the ground, the person is then about 2.43 away, from (0.4, 2.4), and the
  // sheep about 2.69, from (-1, 2.5).
  for (int x = -4; x <= 4; ++x)
    for (int z = -4; z <= 4; ++z) Put(x, 80, z, 5);
  Player::get()->SetDown({0, 80.6f, 0}, 0);
  engine::Instantiate("adventure/potter")->SetPosition({0.4f, 80.5f, 2.4f});
  Do("creature Sheep -1 81 2.5");
  Do("turn 0 -300");
  Pass(0.1);
  Do("hold E 0.1");
  EXPECT_TRUE(IsInDialogue());
}

TEST_F(AdventureDialogue, ADialogueThatThePlayerLeftStartsFromTheBeginning) {
  // The potter comes twice in a row, so the second visit checks that nothing of the abandoned
  // dialogue is remembered.
  for (int quest : {Captain, Potter, Potter}) {
    OpenDialogue(quest);
    screen.connector()->mainText->Hurry();
    EXPECT_EQ(ShownText(),
              AdventureWords::Get("scene." + people.GetQuest(quest)->questName + ".start.line.0"));
    Next();
    screen.connector()->leaveButton->Click();
    Pass(0.2);
    EXPECT_TRUE(States::IsPlaying());
    EXPECT_TRUE(CameraHandle::Main()->Running());
    EXPECT_EQ(people.GetQuest(quest)->questState, notStarted);
  }
}

TEST_F(AdventureDialogue, AnAnnouncedQuestIsSavedEvenIfThePlayerLeavesTheDialogue) {
  // This is enough clay to finish the quest, so the unchanged count at the end proves that leaving
  // neither took the payment nor completed anything.
  Items().AddResource(Clay, 3);
  OpenDialogue(Potter);
  // Stops at the first step that changes the state, while the dialogue is still open. The save is
  // then checked before leaving, so it can't be the leave button that wrote it.
  for (int i = 0; i < 60 && people.GetQuest(Potter)->questState == notStarted; ++i) {
    ASSERT_TRUE(IsInDialogue()) << "the quest must be announced before the dialogue ends";
    Answers().empty() ? Next() : Answer(0);
  }
  const std::string promise = R"(\"questName\":\"potter\",\"questState\":2)";
  EXPECT_NE(engine::Store::GetText("adventureQuestData").find(promise), std::string::npos);
  screen.connector()->leaveButton->Click();
  Pass(0.2);
  EXPECT_EQ(people.GetQuest(Potter)->questState, started)
      << "leaving must not advance the quest further";
  EXPECT_EQ(Items().GetResourcesCount(Clay), 3);
}

TEST_F(AdventureDialogue, TheRewardIsPaidEvenIfTheDialogueHasNoText) {
  // Dialogue lines are looked up by quest name, so an unknown name leaves the dialogue without
  // text. A single answer must remain, since the reward depends on it.
  people.GetQuest(Potter)->questName = "nobody wrote this";
  people.GetQuest(Potter)->questState = started;
  Items().AddResource(Clay, 3);
  OpenDialogue(Potter);
  ASSERT_EQ(Answers().size(), 1u);
  Answer(0);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(people.GetQuest(Potter)->questState, afterDone);
  EXPECT_EQ(Items().GetResourcesCount(SunPebble), 1);
}

TEST_F(AdventureDialogue, ATalkOnlyQuestEndsWithItsDialogue) {
  // Replaces the potter's clay requirement, so there is nothing to fetch. The quest must go from
  // notStarted to afterDone in one dialogue, but only if the player hears it to the end.
  people.GetQuest(Potter)->requirement = {QuestSystems::Adventure::RequirementBase::TalkOnly, 1};
  OpenDialogue(Potter);
  // Goes on until answers appear and then leaves without choosing one, which must count as an
  // unfinished talk.
  for (int i = 0; i < 60 && Answers().empty(); ++i) Next();
  screen.connector()->leaveButton->Click();
  Pass(0.2);
  EXPECT_EQ(people.GetQuest(Potter)->questState, notStarted) << "the player left in the middle";
  OpenDialogue(Potter);
  FinishDialogue();
  EXPECT_EQ(people.GetQuest(Potter)->questState, afterDone);
}

TEST_F(AdventureDialogue, ADeletedQuestCanBeAddedAgainButNeverReplacesAnother) {
  // This is a copy, so changing its state doesn't touch the manager's quest. The different state
  // later tells which of the two the manager holds.
  auto quest = *people.GetQuest(Potter);
  quest.questState = afterDone;
  // The id is still taken, so the manager must keep its own quest, with notStarted. Only after
  // DeleteQuest does the same call store the copy.
  people.AddQuest(quest);
  EXPECT_EQ(people.GetQuest(Potter)->questState, notStarted);
  people.DeleteQuest(Potter);
  EXPECT_EQ(people.GetQuest(Potter), nullptr);
  people.AddQuest(quest);
  ASSERT_NE(people.GetQuest(Potter), nullptr);
  EXPECT_EQ(people.GetQuest(Potter)->questState, afterDone);
}

TEST_F(AdventureDialogue, AQuestToChatWithPeopleCountsEachQuestGiverOnceHeIsHeardOut) {
  auto& quests = Manager::Get<QuestManager>();
  QuestKind chat;
  chat.questType = QuestType::ChatXPeople;
  chat.questWeight = 1;
  chat.req_a = 0;
  chat.req_b = 2;
  // With a single kind in the rules, the re-roll can produce nothing else, so the quest at index 0
  // is sure to be the chat quest. Its id has to be read after the re-roll.
  quests.worldsQuests.rules.kinds = {chat};
  quests.ReRollWorldQuest();
  const std::string quest = quests.GetCurrentWorldQuests().at(0).GenerateWorldId();
  auto counted = [&] { return PlayerQuests::get().GetWorldQuestProgress(quest); };
  OpenDialogue(Potter);
  screen.connector()->leaveButton->Click();
  Pass(0.2);
  EXPECT_EQ(counted(), 0);
  // Each pair is a person and the total expected after talking to him. The potter's repeated
  // dialogue leaves it at 1, and the captain raises it to 2. Inside the loop, the name people
  // hides the fixture's quest manager.
  for (const auto& [person, people] : {std::pair(Potter, 1), {Potter, 1}, {Captain, 2}}) {
    OpenDialogue(person);
    FinishDialogue();
    EXPECT_EQ(counted(), people);
  }
}

TEST_F(AdventureDialogue, TextAppearsLetterByLetterAndAdvancesAfterATimeout) {
  OpenDialogue(Potter);
  EXPECT_TRUE(screen.connector()->mainText->Speaking());
  // Clicks directly instead of calling Next(), which would complete the line first and hide what a
  // single press does.
  screen.connector()->nextStepButton->Click();
  EXPECT_FALSE(screen.connector()->mainText->Speaking()) << "a press shows the whole line";
  const std::string first = ShownText();
  Pass(AdventureQuestState::WAIT_TIME - 1);
  EXPECT_EQ(ShownText(), first);
  Next();
  screen.connector()->mainText->Hurry();
  const std::string second = ShownText();
  EXPECT_NE(second, first);
  // By now almost twice WAIT_TIME has passed since the first line, so a timer that wasn't
  // restarted for the second line would already have advanced the dialogue.
  Pass(AdventureQuestState::WAIT_TIME - 1);
  EXPECT_EQ(ShownText(), second) << "the first line's time has passed, not its own";
  EXPECT_TRUE(Answers().empty());
  // WAIT_TIME - 1 + 1.5 is half a second beyond the wait, so the step to the answers happens
  // without a press.
  Pass(1.5);
  EXPECT_EQ(Answers().size(), 2u) << "the dialogue must advance by itself";
}

TEST_F(AdventureDialogue, TheMenuListsQuestsAndItems) {
  auto& screens = Manager::Get<StateMachineManager>();
  people.GetQuest(Potter)->questState = notDone;
  people.GetQuest(Captain)->questState = afterDone;
  Items().AddResource(SunPebble, 2);
  Pass(0.1);
  engine::FindObject("wishesButton")->Get<engine::Button>()->Click();
  Pass(0.2);
  ASSERT_TRUE(screens.IsCurrentStateA<States::PauseState>());
  auto& menu = *dynamic_cast<States::PauseState*>(screens.currentState());
  std::vector<std::string> quests;
  for (const auto* quest : menu.getCurrentFragment()->instance->GetAllInChildren<QuestUIElement>())
    quests.push_back(quest->description->translationKey);
  // The order matters in this comparison. The captain's quest is afterDone and gets the key with
  // "ended", and the potter's unfinished one follows with its plain key.
  EXPECT_EQ(quests, (std::vector<std::string>{"quest.description.ended.captain",
                                              "quest.description.potter"}))
      << "finished ones first";

  menu.OnFragmentButton("Things");
  Pass(0.1);
  for (auto* list :
       menu.getCurrentFragment()->instance->GetAllInChildren<States::FillWithResourcesFragment>()) {
    std::vector<int> ids;
    for (const auto* thing : list->contentHolder->Owner().GetAllInChildren<QuestItemElement>())
      ids.push_back(thing->itemId);
    // Pebbles belong in the portal list and wood in the ordinary one. Two pebbles were added, yet
    // one id is expected, because an item has one entry however many are carried.
    EXPECT_EQ(ids, std::vector{list->isPortalList ? SunPebble : Wood});
  }
  menu.OnReturn();
  Pass(0.2);
  EXPECT_TRUE(States::IsPlaying());
}

TEST_F(AdventureDialogue, DevelopersCanChangeItemCountsInTheMenu) {
  const auto view = engine::Load<engine::Template>("adventure/menu/things");
  engine::Object& panel = engine::Instantiate(*view);
  // Fills the list again on each call, so the same panel can be compared before and after
  // developer mode is switched on. The elements of an earlier call shouldn't be used after a later
  // one.
  auto things = [&] {
    auto* list = panel.GetInChildren<States::FillWithResourcesFragment>();
    list->Init(nullptr);
    Pass(0.1);
    return list->contentHolder->Owner().GetAllInChildren<QuestItemElement>();
  };
  const auto carried = things().size();
  Common::Managers::DeveloperModeBehaviour::get()->DeveloperOn();
  const auto all = things();
  ASSERT_GT(all.size(), 2 * carried + 5) << "developers see all resources";
  // The last entry serves as an item that the player doesn't carry yet. Two presses on plus and
  // one on minus give 2 - 1 = 1, and two more on minus must stop at 0.
  QuestItemElement& thing = *all.back();
  thing.devButtonPlus->Click();
  thing.devButtonPlus->Click();
  thing.devButtonMinus->Click();
  EXPECT_EQ(Items().GetResourcesCount(thing.itemId), 1);
  EXPECT_EQ(thing.count->text, "x1");
  thing.devButtonMinus->Click();
  thing.devButtonMinus->Click();
  EXPECT_EQ(Items().GetResourcesCount(thing.itemId), 0) << "a count is never negative";
}

struct QuestGivers : AdventureDialogue {
  // Searches the scene on every call instead of keeping a pointer, because quest givers arrive
  // late and are gone in other worlds. It returns null if the giver isn't there, so PositionOf()
  // needs a giver that has arrived.
  static QuestWorldObjectBase* Giver(int quest) {
    for (auto* giver : engine::FindAll<QuestWorldObjectBase>())
      if (giver->questId == quest) return giver;
    return nullptr;
  }
  static engine::vec3 PositionOf(int quest) { return Giver(quest)->Owner().Position(); }
  static int BlockAt(engine::vec3 position) {
    return Dunmarl::Engine::PositionToVoxelInfo(position).GetVoxel();
  }
  void WaitForGiver(int quest) {
    // Waits at most 40 * 0.5 = 20 seconds for the giver to exist.
    for (int i = 0; i < 40 && !Giver(quest); ++i) Pass(0.5);
    ASSERT_TRUE(Giver(quest)) << "no quest giver arrived";
    Pass(6);  // the quest giver flies in and lands
  }
};

/// The player goes on pressing E after the last line. Two seconds after it, he wants to talk again.
TEST_F(QuestGivers, ThePressAfterTheLastLineDoesntBeginTheDialogueAgain) {
  WaitForGiver(Potter);
  Do("meet potter");
  Pass(0.3);
  Do("hold E 0.1");
  Pass(0.1);
  ASSERT_TRUE(IsInDialogue());
  FinishDialogue();
  // A round takes about 0.1 + 0.4 seconds, so the four presses cover the two seconds in which the
  // key must not reopen the dialogue.
  for (int press = 0; press < 4; ++press) {
    Do("hold E 0.1");
    Pass(0.4);
    EXPECT_TRUE(States::IsPlaying());
  }
  Pass(0.1);
  Do("hold E 0.1");
  Pass(0.1);
  EXPECT_TRUE(IsInDialogue());
}

TEST_F(QuestGivers, AQuestGiverMovesAwayIfItsPositionIsBuiltOver) {
  WaitForGiver(Potter);
  Toast& toast = *Manager::Get<ToastManager>().toasterInstance();
  // Hides any message about the arrival, so that a toast seen later can only have come up after
  // the building.
  toast.HideImmediately();
  EXPECT_FALSE(Giver(Captain)) << "quest givers arrive one after the other";
  // Blocks are centred on whole coordinates and the giver's position is at his feet. At a height
  // of 80.5 he stands on block 80, and adding 0.5 gives 81, the cell he occupies.
  const engine::vec3 first = PositionOf(Potter), cell = first + engine::Up * 0.5f;
  EXPECT_NE(BlockAt(cell - engine::Up), 0);

  // Fills the cell at his feet and the one above it.
  for (float y : {0, 1}) Do(engine::Join("put ", cell.x, " ", cell.y + y, " ", cell.z, " 102"));
  for (int i = 0; i < 40 && PositionOf(Potter) == first; ++i) Pass(0.1);
  Pass(0.2);
  EXPECT_TRUE(toast.showing()) << "the player may look elsewhere";
  Pass(7);
  EXPECT_GT(glm::distance(PositionOf(Potter), first), 2);

  const engine::vec3 second = PositionOf(Potter);
  const std::string world = Worlds().GetCurrentWorld().uniqueId;
  // Visiting another world and coming back makes the game load the giver's place again instead of
  // keeping the object.
  Enter(Worlds().AddNewUserWorld("Other"));
  Enter(world);
  Pass(1);
  ASSERT_TRUE(Giver(Potter));
  EXPECT_EQ(PositionOf(Potter), second) << "the position must be saved";
}

TEST_F(QuestGivers, AQuestGiverHopsDownIntoAHoleUnlessItIsDeepOrFlooded) {
  constexpr int Air = 0, Water = 12;
  struct Row {
    int dug, filling;  // the cells of the hole, and what is in them
    bool stays;
  };
  WaitForGiver(Potter);
  Player::get()->SetDown(PositionOf(Potter) + engine::vec3(0, 1, -3));
  // The rows build on each other, since each starts where the giver stands now. He follows 1 cell
  // down and then 2 more, which makes 3, but one further cell makes the hole 4 deep and he leaves.
  // At his next places, 4 cells at once and a single flooded cell drive him away too.
  for (const auto& [dug, filling, stays] :
       {Row{1, Air, true}, {2, Air, true}, {1, Air, false}, {4, Air, false}, {1, Water, false}}) {
    const engine::vec3 before = PositionOf(Potter);
    // Rounding the height down gives the block under his feet, for example 80 for 80.5, and each
    // step digs one block deeper.
    for (int i = 0; i < dug; ++i)
      Put(int(before.x), int(std::floor(before.y)) - i, int(before.z), filling);
    Pass(9);
    const engine::vec3 hole = before - float(dug) * engine::Up;
    if (stays)
      EXPECT_EQ(PositionOf(Potter), hole);
    else
      EXPECT_GT(glm::distance(PositionOf(Potter), hole), 5) << dug << " deep";
  }
}

TEST_F(QuestGivers, TheFirstQuestGiverLandsInThePlayersView) {
  // A cosine of 0.55 is an angle of about 57 degrees to either side of the view direction.
  constexpr float MinCosine = 0.55f;  // of the angle to the view direction
  // Multiplying by it removes the height, so a place uphill or downhill is judged by its compass
  // direction alone.
  constexpr engine::vec3 Level(1, 0, 1);
  WaitForGiver(Potter);
  const auto& guests = engine::FindObject("AdventurePeople")->Get<AdventurePeople>()->guests;
  const engine::Object& player = Player::get()->Owner();
  // Repeats the search from the same spot, so a place that varies between calls can't pass by
  // luck.
  for (int i = 0; i < 20; ++i) {
    const auto position = guests.at(0).place.Find(player.Position(), player.Forward(), {});
    ASSERT_TRUE(position);
    const engine::vec3 direction = engine::Normalized((*position - player.Position()) * Level);
    EXPECT_GT(glm::dot(direction, player.Forward()), MinCosine);
  }
}

TEST_F(QuestGivers, TheQuestMenuKeyShowsAHintBeforeTheFirstQuest) {
  WaitForGiver(Potter);
  Toast& toast = *Manager::Get<ToastManager>().toasterInstance();
  toast.HideImmediately();
  Do("hold L 0.1");
  Pass(0.2);
  EXPECT_TRUE(toast.showing());
  EXPECT_TRUE(States::IsPlaying());
  // Once a quest is known, the same key has to open the quest menu instead of the hint.
  people.GetQuest(Potter)->questState = started;
  Pass(0.1);
  Do("hold L 0.1");
  Pass(0.2);
  EXPECT_EQ(Do("screen"), "States.AdventureQuestMenuState");
}

TEST_F(QuestGivers, ABalloonMarksTheGiverUntilTheQuestIsDone) {
  WaitForGiver(Potter);
  EXPECT_TRUE(Giver(Potter)->marker->Active());
  // Together with the clay, this state lets a single dialogue complete the quest, after which the
  // balloon has to go.
  people.GetQuest(Potter)->questState = started;
  Items().AddResource(Clay, 3);
  Giver(Potter)->OnUse();
  Pass(0.1);
  FinishDialogue();
  EXPECT_FALSE(Giver(Potter)->marker->Active());
  WaitForGiver(Captain);
  EXPECT_TRUE(Giver(Captain)->marker->Active());
}

TEST_F(QuestGivers, AQuestGiverStepsAsideForAVehicleAndReturns) {
  WaitForGiver(Potter);
  const engine::vec3 home = PositionOf(Potter);
  constexpr int Tulip = 156;
  // Puts a flower into the giver's own cell, which must not keep him from coming back. Rounding
  // protects the height from being cut to the block below if the sum is slightly under a whole
  // number.
  Play::Put(int(home.x), int(std::round(home.y + 0.5f)), int(home.z), Tulip);
  Player::get()->SetDown(home + engine::vec3(0, 1, -4));
  Pass(0.2);
  Giver(Potter)->Owner().Get<QuestGiverMob>()->Push({4, 3, 10});
  Pass(1);
  EXPECT_GT(glm::distance(PositionOf(Potter), home), 1.2f);
  Pass(3);
  EXPECT_LT(glm::distance(PositionOf(Potter), home), 0.1f);
}

TEST_F(QuestGivers, TheLostKittenCanBeReturnedOnlyOnce) {
  constexpr int Juna = 4, Kitten = 64, Emerald = 28;
  // Also finds a kitten that is switched off, so callers have to check Active() themselves. The
  // cast of the null pointer gives both return statements the same type, which the lambda needs.
  auto find = [] {
    for (auto* people : engine::FindAll<AdventurePeople>())
      if (auto* kitten = people->Owner().GetInChildren<PettableAdventure>(engine::Search::All))
        return kitten;
    return static_cast<PettableAdventure*>(nullptr);
  };
  people.GetQuest(Potter)->questState = afterDone;
  WaitForGiver(Juna);
  EXPECT_FALSE(Giver(Juna)->happyEnd->Active());
  for (int i = 0; i < 40 && !find(); ++i) Pass(0.5);
  auto* kitten = find();
  ASSERT_TRUE(kitten);
  // Keeps petting after the kitten was picked up. The inventory must still hold exactly one.
  for (int i = 0; i < 6; ++i) kitten->Tame();
  EXPECT_EQ(Items().GetResourcesCount(Kitten), 1);
  EXPECT_FALSE(kitten->tamed()) << "a quest's animal never becomes a pet";
  Pass(2);
  EXPECT_FALSE(kitten->Owner().Active()) << "the kitten must disappear into the inventory";

  // The first talk gives the quest and the second takes the kitten and pays the emeralds, even
  // though the kitten was found beforehand.
  for (int talks = 0; talks < 2; ++talks) {
    Pass(1.2);  // right after a dialogue, the use key begins none
    Giver(Juna)->OnUse();
    Pass(0.1);
    ASSERT_TRUE(IsInDialogue());
    FinishDialogue();
  }
  EXPECT_EQ(people.GetQuest(Juna)->questState, afterDone);
  EXPECT_EQ(Items().GetResourcesCount(Kitten), 0);
  EXPECT_EQ(Items().GetResourcesCount(Emerald), 2);
  EXPECT_TRUE(Giver(Juna)->happyEnd->Active());

  const std::string world = Worlds().GetCurrentWorld().uniqueId;
  Enter(Worlds().AddNewUserWorld("Other"));
  Pass(12);
  EXPECT_FALSE(Giver(Juna)) << "quest givers live in the first world only";
  Enter(world);
  Pass(3);
  ASSERT_TRUE(Giver(Juna));
  EXPECT_FALSE(find() && find()->Owner().Active()) << "the kitten must not appear again";
}

TEST_F(QuestGivers, TheGateOpensForAPlayerWithAllPebbles) {
  auto& gate = *engine::Instantiate("adventure/gate/gate");
  gate.SetPosition(engine::FindTagged("Player")->Position() + engine::Forward * 4.0f);
  auto& scenes = Manager::Get<CutScenesManager>();
  // Works only with the first gate, which the lambda captures by reference. After a change of
  // world, the test creates new gates and uses them directly.
  auto use = [&] {
    gate.Get<InteractiveObject>()->OnUse();
    Pass(0.3);
    EXPECT_TRUE(scenes.IsPlaying());
    EXPECT_EQ(scenes.CurrentCaller(), &gate);
  };
  use();
  Pass(6);
  EXPECT_TRUE(States::IsPlaying()) << "the closed gate only plays its scene";

  for (int pebble = SunPebble; pebble < SunPebble + 4; ++pebble) {
    // Checked before each pebble is added, so the portal must stay closed with 0, 1, 2 and 3 of
    // them and open only with the fourth.
    EXPECT_FALSE(people.portalDataHolder->CanPlayerUsePortal());
    EXPECT_TRUE(people.portalDataHolder->IsItemAPortalItem(pebble));
    Items().AddResource(pebble, 1);
  }
  const std::string home = Worlds().GetCurrentWorld().uniqueId;
  use();
  Pass(9);
  WaitForWorld();
  const std::string behind = Worlds().GetLoadedWorld()->uniqueId;
  EXPECT_NE(behind, home) << "the gate must lead to a new world";
  EXPECT_NE(Worlds().GetLoadedWorld()->landscape, Worlds().GetWorldById(home)->landscape);
  // Counted after the first trip has created the world behind the gate. The same count at the end
  // proves that later trips reuse it.
  const auto worlds = Worlds().worlds().size();
  Worlds().RestartCurrentWorld();
  WaitForWorld();
  engine::Instantiate("adventure/gate/gate")->Get<InteractiveObject>()->OnUse();
  Pass(9);
  WaitForWorld();
  EXPECT_EQ(Worlds().GetLoadedWorld()->uniqueId, home)
      << "the gate behind leads back, also after a restart";

  auto& again = *engine::Instantiate("adventure/gate/gate");
  again.SetPosition(Player::get()->Feet());  // the player left through the gate, so he was here
  Pass(0.5);
  // The sign of z depends on the side of the gate, so the distance is taken without it. A player
  // who arrived inside the gate would be in danger of setting off its scene again.
  EXPECT_GT(std::abs(again.ToLocal(Player::get()->Feet()).z), 1.4f) << "he arrives outside it";
  EXPECT_FALSE(scenes.IsPlaying());
  again.Get<InteractiveObject>()->OnUse();
  Pass(9);
  WaitForWorld();
  EXPECT_EQ(Worlds().GetLoadedWorld()->uniqueId, behind)
      << "the gate must always lead to the same world";
  EXPECT_EQ(Worlds().worlds().size(), worlds);
  EXPECT_EQ(log.find("No animator"), std::string::npos);
}

}  // namespace
