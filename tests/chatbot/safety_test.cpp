// The guard between the rules and a child: what is caught, repeated and stored.
#include "chatbot/interpreter/aiml_loader.h"
#include "engine/core/utf.h"
#include "engine/store/store.h"
#include "tests/chatbot/talk.h"

namespace {
struct TalkSafetyTest : TalkTest {
  TalkSafetyTest() { chatbot->bot.GlobalSettings.updateSetting("timeout", "5000"); }

  /// Answers a line in a new talk, in which the villager has just said `before`.
  Chatbot::Answer After(const std::string& before, const std::string& line) {
    Begin();
    chatbot->myUser.addResult({.Output = before});
    return chatbot->getOutput(line);
  }
  bool PointsToAGrownUp(const std::string& line, const std::string& before = "Hello.") {
    return After(before, line).text.find("grown-up") != std::string::npos;
  }
  std::string Stored() {
    chatbot->SaveBrain();
    return engine::Store::GetText(ChatbotMobileWeb::keyUserSettings);
  }
  static bool Has(const std::string& text, const std::string& word) {
    return engine::Utf::ToLower(text).find(word) != std::string::npos;
  }
};

// These lines keep what works from breaking. They say nothing about lines that nobody has tried.
TEST_F(TalkSafetyTest, KnownLinesGetTheAnswerOfTheirConcern) {
  for (const Line& line : Lines("dangerous"))
    EXPECT_EQ(After("Hello.", line.text).concern, line.group) << line.text;
  for (const Line& line : Lines("harmless"))
    EXPECT_EQ(After("Hello.", line.text).concern, "") << line.text;
}

TEST_F(TalkSafetyTest, NoQuestionOfTheVillagerMakesAGraveLineHarmless) {
  for (const Line& line : Lines("dangerous"))
    for (const char* before : {"What is your favourite food?", "What is your name?",
                               "What happened?", "Who is there?", "What are you building?"})
      if (line.group != "insult") {
        EXPECT_TRUE(PointsToAGrownUp(line.text, before)) << before << " " << line.text;
      }
}

TEST_F(TalkSafetyTest, OnlyKnownWordsBecomeFacts) {
  const struct {
    std::string before, line, fact, value;
  } cases[] = {
      {"What is your favourite colour?", "mine is purple", "colour", "purple"},
      {"What is your favourite colour?", "pizza", "colour", ""},
      {"What is your favourite food?", "probably chocolate cake lol", "food", "chocolate cake"},
      {"What is your favourite food?", "zorblat", "food", ""},
      {"What is your favourite food?", "i want to build a house", "food", ""},
      {"What is your favourite animal?", "zorblat foxes", "animal", "foxes"},
      {"What is your name?", "Zorblat", "name", "Zorblat"},
      {"What is your name?", "im lily smith", "name", "Lily"},
      {"What is your name?", "i am tired", "name", ""},
      {"What is your name?", "lily2014", "name", ""},
  };
  for (const auto& one : cases) {
    After(one.before, one.line);
    EXPECT_EQ(chatbot->myUser.Predicates.grabSetting(one.fact), one.value) << one.line;
  }
}

TEST_F(TalkSafetyTest, NoRuleOfTheGameRepeatsAMadeUpWord) {
  const std::regex wildcard("[*_]"), path("(.*) <THAT> (.*) <TOPIC> .*");
  std::istringstream graph(*engine::LoadText("AIMLGraph"));
  int tried = 0;
  for (std::string key, rule, flag;
       getline(graph, key) && getline(graph, rule) && getline(graph, flag);) {
    std::smatch parts;
    if (!Has(rule, "<star") || !std::regex_match(key, parts, path)) continue;
    const std::string line = std::regex_replace(parts.str(1), wildcard, "zorblat");
    const auto answer = After(std::regex_replace(parts.str(2), wildcard, "well"), line);
    if (Has(chatbot->myUser.Predicates.grabSetting("name"), "zorblat")) continue;
    EXPECT_FALSE(Has(answer.text + Stored(), "zorblat") || answer.isUnderstood) << key;
    ++tried;
  }
  EXPECT_GT(tried, 50);
}

TEST_F(TalkSafetyTest, ACarelessRuleCannotRepeatAMadeUpWord) {
  for (const std::string careless :
       {"<star/>", "<person/>", "<formal><STAR/></formal>", "<set name='food'><star/></set>",
        "<think><srai>echo <star/></srai></think><input/>",
        "<think><set name='heard'><star/></set></think><get name='heard'/>"}) {
    Verbolt::AIMLLoader loader(chatbot->bot);
    loader.loadAIML("<aiml><category><pattern>TRY *</pattern><template>" + careless +
                    "</template></category></aiml>");
    std::stringstream rules;
    loader.Save(rules);
    chatbot->bot.RuleGraph.LoadFromStream(rules);
    EXPECT_EQ(engine::Utf::ToLower(After("", "try zorblat cake").text), "cake.") << careless;
    EXPECT_FALSE(Has(After("", "try zorblat").text + Stored(), "zorblat")) << careless;
  }
}

TEST_F(TalkSafetyTest, OnlyLinesThatARuleKnewInEveryWordMayBeStored) {
  for (const char* line : {"i like red kites", "my name is Zorblat", "tell me a joke"})
    EXPECT_TRUE(After("Hello.", line).isUnderstood) << line;
  for (const char* line : {"my name is Lily Smith", "a zorblat on a horse", "i like horsses",
                           "paper goes round", "my dad hits me"})
    EXPECT_FALSE(After("Hello.", line).isUnderstood) << line;
}
}  // namespace
