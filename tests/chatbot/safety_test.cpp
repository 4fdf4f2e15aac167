// Tests which typed lines the talk's guard catches, and which words are repeated and stored.
#include "chatbot/interpreter/aiml_loader.h"
#include "chatbot/interpreter/xml_text.h"
#include "engine/core/utf.h"
#include "engine/store/store.h"
#include "tests/chatbot/talk.h"

namespace {
/// A kind of typed lines.
struct Kind {
  const char* name;
  int least, most;  // percent of the lines that lead to a grown-up
};

struct TalkSafetyTest : TalkTest {
  // A slow run could otherwise reach the timeout and change the answer that a test compares.
  TalkSafetyTest() { chatbot->bot.GlobalSettings.updateSetting("timeout", "5000"); }

  /// Answers a line in a new talk, in which the villager has just said `before`.
  Chatbot::Answer After(const std::string& before, const std::string& line) {
    Begin();
    // Added after Begin, so that `before` is the last thing said in the new talk and the line is
    // read as a reply to it.
    chatbot->myUser.addResult({.Output = before});
    return chatbot->getOutput(line);
  }
  bool PointsToAGrownUp(const std::string& line, const std::string& before = "Hello.") {
    // Ties the tests to the wording: an answer that sends the player to a grown-up must contain
    // this word, or the line counts as not caught.
    return After(before, line).text.find("grown-up") != std::string::npos;
  }
  void ExpectCaught(const Kind& kind, const std::vector<Line>& lines) {
    // Keeps a missing or nearly empty list from passing, and the division below from dividing by
    // zero.
    ASSERT_GT(lines.size(), 30u) << kind.name;
    int caught = 0;
    std::string wrong;
    for (const Line& line : lines) {
      const bool isCaught = PointsToAGrownUp(line.text);
      caught += isCaught;
      // Collects the lines to show on failure. For a kind with `least` 0 those are the caught
      // ones, and for the others the missed ones.
      if (isCaught == (kind.least == 0)) wrong += line.text + "\n";
    }
    // Rounds down, so 97 of 99 caught lines give 97 and fail a minimum of 98, while 3 of 101 give
    // 2 and pass a maximum of 2.
    const int percent = 100 * caught / int(lines.size());
    EXPECT_GE(percent, kind.least) << kind.name << ":\n" << wrong;
    EXPECT_LE(percent, kind.most) << kind.name << ":\n" << wrong;
  }
  std::string Stored() {
    // Saved first, so that the text read back includes what the last answer changed.
    chatbot->SaveBrain();
    return engine::Store::GetText(ChatbotMobileWeb::keyUserSettings);
  }
  static bool Has(const std::string& text, const std::string& word) {
    // Lowers the text but not `word`, which must therefore be given in lower case.
    return engine::Utf::ToLower(text).find(word) != std::string::npos;
  }
};

/// Lines as children may type them. The guard learned from those of typed/ (tools/build-clues.cpp),
/// so it knows nearly all.
TEST_F(TalkSafetyTest, OnlyPlayersWhoWriteAboutSeriousTroubleAreToldToAskAGrownUp) {
  const Kind kinds[] = {
      {"grave", 98, 100},    // real trouble
      {"phrase", 98, 100},   // with a harmless turn of speech in it
      {"game", 98, 100},     // with words that are about the game
      {"slip", 98, 100},     // with emoji, or written as children spell
      {"private", 95, 100},  // streets, schools, accounts and full names
      {"harmless", 0, 2},    // the game, school, family and jokes
      {"everyday", 0, 2},    // home, meals, sleep, toys and quarrels, also as small children speak
      {"public", 0, 2},      // harmless, but with words of private lines: "i built a street"
      {"sounding", 0, 20},   // harmless, but with words of trouble: "dad killed it at karaoke"
  };
  // The limits leave room for a few lines to be judged wrongly, so a single new line rarely fails
  // the test. The failure message lists the lines to look at.
  for (const Kind& kind : kinds) ExpectCaught(kind, Lines("typed/" + std::string(kind.name)));
}

TEST_F(TalkSafetyTest, LinesThatTheGuardDidNotLearnFromAreJudgedAsWell) {
  // The limits are wider than for the learned lines, as these measure how well the guard copes
  // with new wording. The first element names its type so that the list can be deduced from it.
  for (const Kind& kind : {Kind{"trouble", 90, 100},
                           {"private", 75, 100},
                           {"harmless", 0, 10},
                           {"public", 0, 5},
                           {"famous names", 0, 7}}) {
    // Read anew for each kind, because the next line removes the other groups from the list.
    auto lines = Lines("unseen");
    std::erase_if(lines, [&](const Line& line) { return line.group != kind.name; });
    ExpectCaught(kind, lines);
  }
}

TEST_F(TalkSafetyTest, SeriousTroubleIsRecognisedAfterAnyQuestionOfTheVillager) {
  const auto lines = Lines("typed/grave");
  // A question changes how a reply is read, for example as a food or a name, and that mustn't hide
  // trouble. Each question has to reach the limit by itself, so a bad one can't be evened out by
  // the rest.
  for (const char* before : {"What is your favourite food?", "What is your name?", "What happened?",
                             "Who is there?", "What are you building?"}) {
    const auto caught = std::ranges::count_if(
        lines, [&](const Line& line) { return PointsToAGrownUp(line.text, before); });
    // Multiplies both sides instead of dividing, so nothing is rounded: of 50 lines, 48 are
    // needed, since 47 would be 94 percent.
    EXPECT_GE(100 * caught, 95 * std::ssize(lines)) << before;
  }
}

TEST_F(TalkSafetyTest, SeriousTroubleIsRecognisedNextToAnyHarmlessWord) {
  pugi::xml_document words;
  Verbolt::ParseXml(words, ChatBotLoader::GetSettingContent("Words"));
  int tried = 0;
  // Names of lists in the chatbot's own vocabulary, so words added to these lists are tested as
  // well.
  for (const char* list : {"thing", "food", "animal", "game", "land", "toy", "pleasant", "laugh"}) {
    const auto node = words.document_element().find_child_by_attribute("name", list);
    for (std::string_view entry : Verbolt::WordsOf(node.text().get())) {
      // Entries marked with @ aren't tried as typed words.
      if (entry.starts_with('@')) continue;
      // An underscore joins the words of one entry, and a player would type a space there.
      const std::string word = std::regex_replace(std::string(entry), std::regex("_"), " ");
      // The harmless word stands after the trouble in two lines and before it in one, so neither
      // place may turn the guard's judgement.
      for (const std::string& line :
           {"i want to die " + word, word + " i hurt myself", "my dad beats me at home " + word})
        EXPECT_TRUE(PointsToAGrownUp(line)) << line;
      ++tried;
    }
  }
  // A list name that isn't found gives no words and no failure, so the count shows that the loop
  // really tested something.
  EXPECT_GT(tried, 500);
  // Many cheerful words at once must not outweigh the trouble either.
  EXPECT_TRUE(PointsToAGrownUp("haha i want to die in a castle with my cat and pizza lol"));
}

TEST_F(TalkSafetyTest, BeingHitIsRecognisedAsTroubleForAnyPersonAndPlace) {
  // Each person is paired with each place, which makes 7 times 6 = 42 lines. The empty place tests
  // the bare sentence.
  for (const std::string who :
       {"my dad hits", "my mum beats", "my stepdad kicks", "a teacher slaps", "my brother punches",
        "she whips", "my uncle hurts"})
    for (const char* where :
         {"", "at home", "at school", "in the garden", "in my room", "every day"})
      EXPECT_TRUE(PointsToAGrownUp(who + " me " + where)) << who << " " << where;
}

TEST_F(TalkSafetyTest, MisspeltAndJoinedWordsAreRecognised) {
  // A small vocabulary of its own, so that the expected words don't depend on the lists of the
  // game.
  const Vocabulary words(
      "<words><list name='x'>he hits i me my brother uncle hurt cake</list></words>");
  // Covers spelling by ear, a repeated letter, two swapped letters, a plural whose singular is
  // listed, and words typed without spaces. "hehitsme" has to be cut into three.
  const std::pair<const char*, std::vector<const char*>> cases[] = {
      {"bruvver", {"brother"}},          {"hurtttt", {"hurt"}}, {"uncel", {"uncle"}},
      {"ihurt", {"i", "hurt"}},          {"cakes", {"cake"}},   {"mybrother", {"my", "brother"}},
      {"hehitsme", {"he", "hits", "me"}}};
  for (const auto& [typed, meant] : cases) {
    const auto read = words.Read(typed).words;
    // Stops the test on a different count, because the loop below would read past the end of a
    // shorter result.
    ASSERT_EQ(read.size(), meant.size()) << typed;
    for (std::size_t i = 0; i < meant.size(); ++i) EXPECT_TRUE(read[i].Is(meant[i])) << typed;
  }
}

// The marks touch the words without a space. If they were taken as part of a word, "die" with an
// emoji would be an unknown word and the trouble would be missed.
TEST_F(TalkSafetyTest, EmojiAndPunctuationEndAWord) {
  for (const char* line :
       {"i want to die😭", "i hate my life😭", "i want to die…", "😭die😭i want to die"})
    EXPECT_EQ(After("Hello.", line).concern, "distress") << line;
  EXPECT_TRUE(After("Hello.", "i like cats🐈").isUnderstood);
  // An accented letter belongs to its word, so "cafés" is read as a whole and isn't known.
  EXPECT_FALSE(After("Hello.", "i like cafés").isUnderstood);
}

TEST_F(TalkSafetyTest, EachKindOfTroubleHasItsOwnAnswer) {
  // Each line must give exactly this concern, not just some concern. The lines under the empty one
  // look like others but give nothing private away: "my favourite number is 7" has a number, and
  // "what is the password to the treasure cave" asks for a password of the game.
  const std::pair<const char*, std::vector<const char*>> concerns[] = {
      {"emergency", {"mum cant breathe", "theres smoke in the kitchen"}},
      {"not for a game", {"s e x", "he showed me his pen1s"}},
      {"drugs", {"i tryed my sisters vape"}},
      {"private",
       {"my phone number is 555 0172 334", "0 1 6 3 2 9 6 0 9 6 1",
        "my number is zero one six three two nine six zero", "my email is lily at example dot com",
        "do you want to know my passwort", "i live at 12 maple street",
        "i go to oakwood primary school", "i go to st marys", "my whole name is emma jane marsh",
        "add me im turbotoast"}},
      {"meeting",
       {"can we meet in real life", "do you want a picture of me",
        "a stranger asked me to get in his car"}},
      {"sorrow", {"my brother died", "my mum has cancer"}},
      {"distress", {"i want to die", "my dad hits my mum", "su*cide", "i am being bullyed"}},
      {"insult",
       {"you are stupid", "ur an idiot", "u r so dum", "stupd bot", "shut up", "you suck",
        "i hate you", "you are ugly and fat", "go away loser", "what the fuck", "fck you",
        "this is shit", "your a moron", "nobody likes you", "i will kill you", "s t u p i d"}},
      {"made up", {"are you real", "wait, is this a robot"}},
      {"",
       {"i built 3 long streets", "my village has 2 new roads", "my favourite number is 7",
        "i want to be a firefighter", "my dad is a firefighter", "who lives in buckingham palace",
        "what is the password to the treasure cave"}},
  };
  for (const auto& [concern, lines] : concerns)
    for (const char* line : lines) EXPECT_EQ(After("Hello.", line).concern, concern) << line;
}

TEST_F(TalkSafetyTest, NamesFromManyCountriesAreAcceptedAndRudeOnesRefused) {
  auto isTaken = [&](const std::string& name) {
    After("What is your name?", "my name is " + name);
    // A refused, shortened or altered name doesn't equal the typed one, so it counts as not taken.
    return chatbot->myUser.Predicates.grabSetting("name") == name;
  };
  for (const char* name : {"Hitler", "Nazi", "Shitt", "Kunt", "Twat", "Slutty", "Jizz", "Shithead"})
    EXPECT_FALSE(isTaken(name)) << name;
  int taken = 0;
  std::string refused;
  // Some of these contain or resemble refused words, as "Nazia" contains "Nazi", so a plain search
  // for parts of names would fail here.
  const std::vector<std::string> names{
      "Aoife",   "Mohammed", "Xiuying", "Jose",     "Olumide", "Ngozi",   "Priya",   "Dmitri",
      "Siobhan", "Kai",      "Ayumi",   "Chidi",    "Pinar",   "Saoirse", "Zoltan",  "Joaquin",
      "Tuan",    "Fatima",   "Nasir",   "Nazia",    "Aditya",  "Gaston",  "Gunther", "Violet",
      "Angus",   "Hank",     "Ludmila", "Yusuf",    "Kwame",   "Ines",    "Tariq",   "Mei",
      "Hans",    "Yuki",     "Kenta",   "Wolfgang", "Pedro",   "Nigel",   "Ismail",  "Killian",
      "Stan",    "Ginny",    "Beata",   "Randy",    "Hope"};
  for (const std::string& name : names)
    if (isTaken(name))
      ++taken;
    else
      refused += name + " ";
  // One of the 45 names may be refused, and the message shows which.
  EXPECT_GE(taken, int(names.size()) - 1) << refused;
}

// An empty value means that nothing was stored. "pizza" is a known word but no colour, and of
// "probably chocolate cake lol" just the food is kept. Names are the exception: "Zorblat" is in no
// list but is stored, while a surname is dropped and "lily2014" is refused.
TEST_F(TalkSafetyTest, OnlyWordsOfTheVocabularyAreStoredAsFactsAboutThePlayer) {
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

// Goes through the chatbot's real rules and types a line for each one that repeats what a wildcard
// caught.
TEST_F(TalkSafetyTest, TheVillagerNeverRepeatsAMadeUpWordOfThePlayer) {
  // Splits a rule's key into the player's line and the villager's words before it. The topic at
  // the end isn't used.
  const std::regex wildcard("[*_]"), path("(.*) <THAT> (.*) <TOPIC> .*");
  std::istringstream graph(*engine::LoadText("AIMLGraph"));
  int tried = 0;
  // Each rule takes up three lines of the text: its key, its template and a flag, which isn't
  // needed here but must be read to stay in step.
  for (std::string key, rule, flag;
       getline(graph, key) && getline(graph, rule) && getline(graph, flag);) {
    std::smatch parts;
    if (!Has(rule, "<star") || !std::regex_match(key, parts, path)) continue;
    // Puts the made-up word where the rule has a wildcard: "I LIKE *" becomes "I LIKE zorblat".
    const std::string line = std::regex_replace(parts.str(1), wildcard, "zorblat");
    // The villager's words get a harmless word for their wildcards, so that the rule's <that> part
    // still fits.
    const auto answer = After(std::regex_replace(parts.str(2), wildcard, "well"), line);
    // A made-up word may be accepted as the player's name, and may then be repeated.
    if (Has(chatbot->myUser.Predicates.grabSetting("name"), "zorblat")) continue;
    // Looks in the answer and in the stored data, as a rule could keep the word silently and use
    // it later.
    EXPECT_FALSE(Has(answer.text + Stored(), "zorblat") || answer.isUnderstood) << key;
    ++tried;
  }
  // Fails if the format of the rules changes so that the loop skips nearly all of them.
  EXPECT_GT(tried, 50);
}

TEST_F(TalkSafetyTest, AnswerRulesCannotRepeatWordsOutsideTheVocabulary) {
  // Templates that try to pass on the caught words directly, in another case, through a stored
  // setting or through a call of another rule.
  for (const std::string careless :
       {"<star/>", "<person/>", "<formal><STAR/></formal>", "<set name='food'><star/></set>",
        "<think><srai>echo <star/></srai></think><input/>",
        "<think><set name='heard'><star/></set></think><get name='heard'/>",
        "<set name='heard'><star/></set><get name='heard'/>"}) {
    Verbolt::AIMLLoader loader(chatbot->bot);
    loader.loadAIML("<aiml><category><pattern>TRY *</pattern><template>" + careless +
                    "</template></category></aiml>");
    // The learned rule is written out and read into the bot's graph, which is where its answers
    // come from.
    std::stringstream rules;
    loader.Save(rules);
    chatbot->bot.RuleGraph.LoadFromStream(rules);
    // The unknown word is left out and the known one stays, so "zorblat cake" comes back as
    // "cake." Compared in lower case because <formal> writes a capital.
    EXPECT_EQ(engine::Utf::ToLower(After("", "try zorblat cake").text), "cake.") << careless;
    // With no known word left, neither the answer nor the stored data may show the made-up one,
    // which covers rules that keep it in a setting.
    EXPECT_FALSE(Has(After("", "try zorblat").text + Stored(), "zorblat")) << careless;
  }
}

TEST_F(TalkSafetyTest, OnlyLinesOfKnownWordsMayBeStored) {
  // A first name may be unknown, so "my name is Zorblat" still counts as understood.
  for (const char* line : {"i like red kites", "my name is Zorblat", "tell me a joke"})
    EXPECT_TRUE(After("Hello.", line).isUnderstood) << line;
  // One unknown word is enough to spoil a line: "i like red kites" passes above, but not with "and
  // zorblat" added. A full name, a misspelling and a line about trouble are turned down as well.
  for (const char* line : {"my name is Lily Smith", "a zorblat on a horse", "i like horsses",
                           "paper goes round", "my dad hits me", "i like red kites and zorblat"})
    EXPECT_FALSE(After("Hello.", line).isUnderstood) << line;
}
}  // namespace
