// Tests talks with villagers in the running game.
#include "chatbot/chat_bot_state.h"

#include <fstream>

#include "mobs/pets/pettable.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "tests/folder.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;

/// Starts the game in English.
struct English {
  // The true argument makes setenv overwrite a locale that the environment already has.
  English() { setenv("LC_ALL", "C", true); }
  // Puts a fixed Chinese locale in place, not the value that stood there before the test.
  ~English() { setenv("LC_ALL", "zh_CN.UTF-8", true); }
};

// Bases are constructed in the order they are listed and destroyed in reverse, so the locale is
// "C" before GameTest is constructed and changes back after GameTest is gone. Swapping the two
// would start the game before the locale is set.
struct TalkGameTest : English, GameTest {
  TalkGameTest() { somebody = Meet(); }

  /// Returns a person who stands right in front of the player.
  Pettable* Meet() {
    const engine::vec3 place = InFrontOfPlayer();
    Do(engine::Join("creature Person ", place.x, " ", place.y, " ", place.z));
    Pettable* found = nullptr;
    // Other people may live in the world too, so the one nearest to the player is taken. The
    // result is null if there is no person at all.
    for (Pettable* one : engine::FindAll<Pettable>())
      if (one->person() && (!found || DistanceToPlayer(*one) < DistanceToPlayer(*found)))
        found = one;
    return found;
  }
  static float DistanceToPlayer(const Pettable& person) {
    return glm::distance(person.Owner().Position(), Player::get()->Feet());
  }
  static engine::vec3 InFrontOfPlayer() {
    return Player::get()->Feet() + 1.5f * Player::get()->Owner().Forward();
  }
  void Talk() {
    somebody->Owner().SetPosition(InFrontOfPlayer());  // the person may have walked away
    Pass(0.2);
    Do("hold E 0.1");
    Pass(1.5);
    ASSERT_EQ(Do("screen"), "States.ChatBotState");
  }
  static void Type(const std::string& line) {
    Do("type \"" + line + "\"");
    Do("hold Enter 0.05");
  }
  // Joins both sides of the talk in order, one message to a line.
  // StoredLinesAreCheckedAgainWhenATalkBegins compares this exact format.
  std::string Lines() const {
    std::string all;
    for (const auto& line : somebody->chatbotHistory()) all += line.message + "\n";
    return all;
  }

  engine::Ref<Pettable> somebody;
};

TEST_F(TalkGameTest, AFriendRemembersTheTalkUntilThePlayerAsksHimToForgetIt) {
  somebody->ForceTamed();
  Talk();
  Do("coins 37");
  Type("how many coins do i have");
  Pass(1.5);
  // Without an argument the command returns the number as text, so the answer must contain "37
  // coins".
  EXPECT_NE(Lines().find(Do("coins") + " coins"), std::string::npos) << Lines();
  Type("my name is lily");
  Type("i like red kites");  // the first answer isn't shown yet
  Pass(1.5);
  Type("my cat is called zorblat");
  Type("i go to oakwood primary school");
  Type("i live at 12 maple street");
  Do("hold Escape 0.1");  // closes the talk before the answer
  Pass(0.5);
  EXPECT_EQ(Do("screen"), "States.GameplayState");
  // Three exchanges of two messages each: the coins, the name and the kites. The three lines typed
  // after them leave nothing in the history.
  EXPECT_EQ(somebody->chatbotHistory().size(), 6u);
  EXPECT_NE(Lines().find("red kites"), std::string::npos);
  for (const char* never : {"maple", "zorblat", "oakwood"})
    EXPECT_EQ(Lines().find(never), std::string::npos);
  const auto* figure = somebody->Owner().GetInChildren<PlayerGraphic>();
  EXPECT_TRUE(figure->graphicRepresentation->IsInside(somebody->Owner())) << "he has his body back";

  ASSERT_TRUE(Worlds().SaveWorldAndData());
  CloseAndStart();
  Pass(4);
  // The restart made new objects, so the friend is found again by being tame.
  for (Pettable* one : engine::FindAll<Pettable>())
    if (one->tamed()) somebody = *one;
  ASSERT_TRUE(somebody);
  EXPECT_NE(Lines().find("red kites"), std::string::npos);
  // Searches the stored texts by content, so the test doesn't depend on the names of the keys.
  auto isStored = [](const std::string& words) {
    for (const std::string& key : engine::Store::Keys(""))
      if (engine::Store::GetText(key).find(words) != std::string::npos) return true;
    return false;
  };
  EXPECT_TRUE(isStored("red kites"));
  // The search minds capitals, so the line as it was typed, "my name is lily", wouldn't be enough.
  EXPECT_TRUE(isStored("Lily"));
  Talk();
  // Forgetting takes two presses, this one and the confirmation. The talk stays open with an empty
  // history.
  Do("press forgetButton");
  Pass(0.6);
  Do("press rightButton");
  Pass(0.5);
  EXPECT_EQ(Do("screen"), "States.ChatBotState");
  EXPECT_EQ(Lines(), "");
  EXPECT_FALSE(isStored("Lily"));
  EXPECT_FALSE(isStored("red kites"));
}

TEST_F(TalkGameTest, PeopleOfferFriendshipAfterManyLines) {
  for (int i = 0; i < 3; ++i) somebody->Tame();
  Pass(3);
  Talk();
  for (int i = 0; i < 12; ++i) Type("hello");
  Pass(1.5);
  Do("press returnButton");
  Pass(0.5);
  EXPECT_EQ(Do("screen"), "States.GenericPopupState");
  Do("press rightButton");
  Pass(0.5);
  EXPECT_TRUE(somebody->tamed());
}

TEST_F(TalkGameTest, StoredLinesAreCheckedAgainWhenATalkBegins) {
  somebody->ForceTamed();
  for (const char* said : {"i like red kites", "i go to oakwood primary school", "my dad hits me",
                           "my cat is called zorblat", "tell me a joke"}) {
    // Puts the line and its answer straight into the history without asking the chatbot, as if an
    // earlier talk had left them there.
    somebody->RememberLine({true, said});
    somebody->RememberLine({false, std::string("Heard: ") + said});
  }
  Talk();
  // Two of the five exchanges remain. An answer that repeats a refused line goes together with it.
  EXPECT_EQ(Lines(),
            "i like red kites\nHeard: i like red kites\ntell me a joke\nHeard: tell me a joke\n");
}

TEST_F(TalkGameTest, VillagersSayTheWorldsNameOnlyIfItHasNoUnknownWords) {
  auto& world = *Worlds().GetLoadedWorld();
  somebody->ForceTamed();
  for (const auto& [name, isSaid] :
       {std::pair{"Green hills", true}, {"Shitland", false}, {"Zorblat", false}}) {
    world.name = name;
    Talk();
    Type("where are we");
    Pass(1.5);
    // The history grows from one world name to the next, but the names differ, so an earlier
    // answer can't be taken for the current one.
    EXPECT_EQ(Lines().find(name) != std::string::npos, isSaid) << Lines();
    Do("hold Escape 0.1");
    Pass(0.5);
  }
}

TEST_F(TalkGameTest, ATalkWithBrokenRepliesClosesWithAMessage) {
  const std::filesystem::path folder = FreshFolder();
  std::filesystem::create_directories(folder / "AIMLConfig");
  // The XML breaks off in the middle of a tag, so it can't be parsed.
  std::ofstream(folder / "AIMLConfig/Replies.xml") << "<root><item";
  engine::Resources::Mount(folder);
  // Repeats the steps of Talk(), which can't be used here because it asserts that the chat screen
  // opens.
  somebody->Owner().SetPosition(InFrontOfPlayer());
  Pass(0.2);
  Do("hold E 0.1");
  Pass(1.5);
  EXPECT_EQ(Do("screen"), "States.GameplayState");
  EXPECT_NE(log.find("Nobody can talk"), std::string::npos);
  std::filesystem::remove_all(folder);
}

// Without English among its bases, nothing switches the locale to "C" for this test.
struct ChineseTalkTest : GameTest {};
TEST_F(ChineseTalkTest, TalksAreNotOfferedInChinese) {
  EXPECT_FALSE(States::ChatBotState::IsOffered());
}
}  // namespace
