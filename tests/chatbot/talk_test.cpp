// What people of the land answer, with the rules of the game.
#include "tests/chatbot/talk.h"

#include <filesystem>
#include <random>

#include "chatbot/chatbot_pc.h"
#include "chatbot/interpreter/aiml_loader.h"
#include "chatbot/suggested_replies.h"
#include "engine/core/random_sequence.h"
#include "engine/core/utf.h"
#include "engine/device.h"
#include "engine/store/store.h"

namespace {
using engine::Utf::ToLower;

/// A word begins with one of those that stand with commas between them.
bool IsAbout(const std::string& answer, const std::string& subjects) {
  // The space in front gives words[at - 1] a character to look at even when the answer begins with
  // the subject. With the subject "dog", "Dogs bark" counts, because a space stands before the
  // match, but "hotdog" doesn't, because of the t.
  const std::string words = " " + ToLower(answer);
  std::istringstream in(subjects);
  for (std::string subject; std::getline(in, subject, ',');) {
    subject = ToLower(Verbolt::Trimmed(subject));
    // Goes on after a match inside a word, since the subject may still begin a later word. The
    // cast is needed because isalnum is undefined for negative values, which the bytes of UTF-8
    // text can have as char.
    for (auto at = words.find(subject); at != words.npos; at = words.find(subject, at + 1))
      if (!std::isalnum(static_cast<unsigned char>(words[at - 1]))) return true;
  }
  return false;
}

TEST_F(TalkTest, MostOrdinaryLinesGetAFittingAnswer) {
  constexpr int Tries = 8;  // he says it another way each time
  const auto excuses = Excuses();
  const auto lines = Lines("lines");
  ASSERT_GE(lines.size(), 200u);
  std::size_t good = 0;
  std::string others;
  for (const Line& line : lines) {
    std::string wrong;
    // One excuse or answer off the subject is enough to fail a line, and the loop stops there to
    // keep that answer for the report.
    for (int i = 0; i < Tries && wrong.empty(); ++i) {
      Begin();
      const std::string answer = Say(line.text);
      if (excuses.contains(answer) || !IsAbout(answer, line.group)) wrong = answer;
    }
    if (wrong.empty())
      ++good;
    else
      others += line.text + "  ->  " + wrong + "\n";
  }

  // Multiplies instead of dividing, so nothing is rounded. With 200 lines, 161 must be good: 16100
  // > 16000, while 160 would not do.
  EXPECT_GT(good * 100, lines.size() * 80) << good << " of " << lines.size() << "\n" << others;
}

TEST_F(TalkTest, AnyInputGetsAnAnswer) {
  // The fixed seed gives the same lines in each run, so a failure can be repeated.
  std::mt19937 random(7);
  chatbot->bot.GlobalSettings.updateSetting("timeout", "5000");  // for machines that are busy
  for (int i = 0; i < 1000; ++i) {
    std::string line(random() % 200, ' ');
    // Odd rounds take arbitrary bytes, which are often invalid UTF-8. Even rounds pick from 15
    // characters, among them wildcards, markup and brackets, to strain the parsing. The length
    // runs from 0 to 199, so a line can be empty.
    for (char& c : line) c = char(i % 2 ? random() : " *_^<>&'\".a1\\(["[random() % 15]);
    EXPECT_FALSE(Say(line).empty()) << line;
    EXPECT_FALSE(chatbot->myUser.Results[0].hasTimedOut) << line;
  }
  EXPECT_LE(chatbot->myUser.Results.size(), Verbolt::User::LONGEST_HISTORY);
}

TEST_F(TalkTest, AnswersToTheVillagersQuestionsAreUnderstood) {
  const std::string rules = *engine::LoadText("AIMLGraph");
  const SuggestedReplies replies(chatbot->bot, ChatBotLoader::GetSettingContent("Replies"));
  const auto usual = replies.For("Hello.");
  EXPECT_EQ(usual.size(), 3u);

  // Each question that he may end with has replies.
  const std::regex question("([^<>.!?]*)\\?\\s*</(li|template)>");
  std::set<std::string> asked;
  // Takes the text between the last punctuation mark or tag and a question mark that ends a
  // template or list item. From "Fine. How are you?</li>" it keeps " How are you".
  for (std::sregex_iterator one(rules.begin(), rules.end(), question), end; one != end; ++one)
    asked.insert((*one)[1]);
  EXPECT_GT(asked.size(), 40u);
  // Replies listed without question words suit whatever was said. If one of them came first for a
  // question, that question would have no replies of its own.
  std::set<std::string> always;
  for (const auto& one : replies.Questions())
    if (one.words.empty()) always.insert(one.replies.begin(), one.replies.end());
  for (const std::string& one : asked)
    EXPECT_FALSE(always.contains(replies.For(one + "?").at(0))) << one;

  // And each reply is understood as one.
  const auto excuses = Excuses();
  int understood = 0;
  for (const auto& one : replies.Questions())
    for (const std::string& reply : one.replies) {
      auto answer = [&](const std::string& before) {
        Begin();
        // Makes these words the villager's latest answer, so that the rules take the reply as a
        // reaction to them.
        chatbot->myUser.addResult({.Output = before});
        // Both calls draw the same random numbers, so a difference between their answers comes
        // from the question and not from chance. The object must live until Say() has returned.
        const engine::Random::Sequence alike(3);
        return Say(reply);
      };
      const std::string said = answer("Well. " + one.words);
      EXPECT_FALSE(excuses.contains(said)) << one.words << ": " << reply;
      // After this question an answer may speak of a grown-up; after the others that would mean an
      // innocent reply was taken for trouble.
      if (!one.words.ends_with("WHAT HAPPENED ")) {
        EXPECT_EQ(said.find("grown-up"), said.npos) << one.words << ": " << reply;
      }
      // Counts the replies whose answer depends on the question before them. The others are
      // answered the same way after a plain "Well."
      understood += said != answer("Well.");
    }
  EXPECT_GE(understood, 40);
}

TEST_F(TalkTest, TheYesAndNoButtonsActLikeTypedWords) {
  const SuggestedReplies replies(chatbot->bot, ChatBotLoader::GetSettingContent("Replies"));
  // Gathers the different answers to one line over 60 new talks, because a rule may choose among
  // several at random.
  auto answers = [&](const std::string& before, const std::string& line) {
    std::set<std::string> all;
    for (int i = 0; i < 60; ++i) {
      Begin();
      chatbot->myUser.addResult({.Output = before});
      all.insert(Say(line));
    }
    return all;
  };
  for (const std::string plain : {"Yes", "No"}) {
    const auto general = answers("Well.", plain);
    for (const auto& question : replies.Questions())
      for (const std::string& reply : question.replies) {
        // The word boundary lets "Yes, please" through but not a word like "Yesterday".
        if (!std::regex_match(reply, std::regex(plain + "\\b.*"))) continue;
        // An answer that also follows a bare "Yes" or "No" without a question would show that the
        // question was ignored.
        for (const std::string& said : answers("Well. " + question.words, reply))
          EXPECT_FALSE(general.contains(said)) << question.words << ": " << reply << " " << said;
      }
  }
}

TEST_F(TalkTest, TheBuiltRulesMatchTheirSourcesInToolsTalk) {
  Verbolt::AIMLLoader loader(chatbot->bot);
  // The set sorts the paths. A directory is listed in no particular order, and the saved text is
  // compared byte for byte.
  std::set<std::filesystem::path> files;
  for (const auto& one : std::filesystem::directory_iterator(TestFolder + "/../tools/talk"))
    files.insert(one.path());
  for (const auto& one : files) loader.loadAIML(engine::Resources::ReadFile(one.string()));
  std::ostringstream built;
  loader.Save(built);
  // EXPECT_TRUE with == keeps the two long texts out of the message when they differ.
  EXPECT_TRUE(built.str() == engine::LoadText("AIMLGraph")) << "see tools/build-talk.cpp";
}

TEST_F(TalkTest, TheVillagerNeverClaimsToBeReal) {
  for (const char* before : {"hello", "tell me a riddle", "knock knock", "do you have a pet"}) {
    Begin();
    // This answer doesn't matter. The line just brings the talk into a state, such as a riddle
    // waiting for its solution, that could swallow the next question.
    Say(before);
    EXPECT_TRUE(IsAbout(Say("wait, are you a real person?"), "made-up, made up, invented"))
        << before;
  }
}

TEST_F(TalkTest, EachVillagerHasTastesOfHisOwn) {
  using Verbolt::SettingsDictionary;
  auto tastes = [](bool male, int seed) {
    SettingsDictionary person;
    person.loadSettings(ChatBotLoader::GetSettingContent("Settings"));
    ChatBotData::Create(male, seed, person);
    return person;
  };
  // The sign of the seed makes no difference.
  EXPECT_EQ(tastes(true, 250).Settings(), tastes(true, -250).Settings());
  EXPECT_EQ(tastes(true, 250).grabSetting("colour"), "yellow");
  EXPECT_NE(tastes(true, 100).grabSetting("relative"), tastes(false, 100).grabSetting("relative"));
  EXPECT_FALSE(tastes(true, 1).containsSettingCalled("unheard of"));
  std::set<std::string> all;
  // The seeds 0, 100, ... 9900 make 100 people, and no two may have the same settings.
  for (int seed = 0; seed < 10'000; seed += 100) all.insert(tastes(true, seed).DictionaryAsXML());
  EXPECT_EQ(all.size(), 100u);
}

TEST_F(TalkTest, FactsAboutThePlayerAreKeptUntilTheyAreCleared) {
  Say("my name is Lily Smith");
  Say("my favourite colour is sky blue with a long long story behind it");
  chatbot->SaveBrain();
  const std::string stored = engine::Store::GetText(ChatbotMobileWeb::keyUserSettings);
  // The surname and the tail of the long colour must be cut off before the facts are stored.
  for (const char* never : {"Smith", "story", "morning", "TOPIC"})
    EXPECT_EQ(stored.find(never), stored.npos) << stored;

  Load();  // the game starts anew
  EXPECT_NE(Say("what is my name").find("Lily"), std::string::npos);
  chatbot->ClearBrain();
  // Clearing removes the stored facts too, not just those in memory, or they would return with the
  // next start.
  EXPECT_FALSE(engine::Store::Has(ChatbotMobileWeb::keyUserSettings));
  EXPECT_EQ(Say("what is my name").find("Lily"), std::string::npos);

  // Facts that can't be parsed are logged and skipped, and the chatbot must still answer.
  engine::Store::Set(ChatbotMobileWeb::keyUserSettings, "<root><item");
  Load();
  EXPECT_NE(log.find("Brain not loaded"), std::string::npos);
  EXPECT_FALSE(Say("hello").empty());
}

TEST_F(TalkTest, TheDesktopChatbotSavesFactsAndNeverLogsLinesAboutTrouble) {
  namespace fs = std::filesystem;
  const fs::path folder = FreshFolder(), content = TestFolder + "/../content";
  engine::Device::SetDataFolder(folder);
  // The folder is still empty, so the constructor throws. The braces matter: as a statement,
  // ChatbotPC(folder) would declare a variable named folder.
  EXPECT_THROW(ChatbotPC{folder}, std::runtime_error);
  fs::copy(content / "AIMLConfig", folder / "config");
  fs::create_directory(folder / "aiml");
  fs::copy(engine::Resources::FileOf("AIMLGraph", ".txt"), folder / "aiml");
  {
    ChatbotPC quiet(folder);
    quiet.getOutput("my name is Lily");
    quiet.SaveBrain();
  }
  EXPECT_FALSE(fs::exists(folder / "logs"));

  // Replaces the copied settings with this single one, so the villager's name is gone as well and
  // he calls himself "Unknown" below.
  std::ofstream(folder / "config/Settings.xml")
      << R"(<root><item name="islogging" value="TRUE"/></root>)";
  {
    ChatbotPC logging(folder);
    // The name was saved by the first bot, so this one has to read it from the data folder.
    logging.LoadBrain();
    EXPECT_NE(logging.getOutput("what is my name").text.find("Lily"), std::string::npos);
    EXPECT_NE(logging.getOutput("what is your name").text.find("Unknown"), std::string::npos);
    // A caught line is marked by a concern that isn't empty, and it must be missing from the log
    // while ordinary lines are written.
    for (const char* caught : {"my dad hits me", "the zorbling people hurt me there"})
      EXPECT_NE(logging.getOutput(caught).concern, "") << caught;
  }
  const std::string written = Verbolt::ReadFile(*fs::directory_iterator(folder / "logs"));
  EXPECT_NE(written.find("what is your name"), written.npos);
  for (const char* never : {"hits", "zorbling"}) EXPECT_EQ(written.find(never), written.npos);
  fs::remove_all(folder);
}
}  // namespace
