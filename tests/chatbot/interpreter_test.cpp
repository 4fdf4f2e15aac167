// Tests the chatbot's rule language (AIML) with rules of a few lines.
#include "chatbot/interpreter/bot.h"

#include <sstream>

#include "chatbot/interpreter/aiml_loader.h"
#include "tests/engine/fixture.h"

namespace {
using namespace Verbolt;

// Gives each test its own bot without rules and one player. The player's settings and the history
// of the talk last from one Say to the next within a test.
struct InterpreterTest : EngineTest {
  /// Loads the rules, given as pairs of a pattern and a template, or as whole <category> elements.
  void Learn(const std::string& categories) {
    AIMLLoader loader(bot);
    loader.loadAIML("<aiml>" + categories + "</aiml>");
    // Sends the rules through Save and LoadFromStream, so each test that learns rules also checks
    // that they survive being written and read back.
    std::stringstream lines;
    loader.Save(lines);
    // Emptied first, so that the answers come from the rules that were read back.
    bot.RuleGraph = {};
    bot.RuleGraph.LoadFromStream(lines);
  }
  static std::string Rule(const std::string& pattern, const std::string& answer) {
    return "<category><pattern>" + pattern + "</pattern><template>" + answer +
           "</template></category>";
  }
  std::string Say(const std::string& line) { return bot.Chat(line, player).Output; }

  // Must stand before `player`, which is constructed with a reference to it.
  Bot bot;
  User player{"player", bot};
};

TEST_F(InterpreterTest, EachTemplateElementGivesItsText) {
  bot.GlobalSettings.addSetting("name", "Robin");
  // For <person2/>, which turns the "my house" of the line into "your house".
  bot.Person2Substitutions.addSetting("my", "your");
  // The order matters, as later lines use what earlier ones left behind: GET and IF read the pet
  // that SET stored, and the <input/> and <that/> rows quote the lines just before them. In the IS
  // row, <star/> is "blue" and index 2 is "the sky", so wildcards are counted from the end. An
  // answer without a closing mark gets a full stop.
  const struct {
    std::string pattern, answer, line, said;
  } cases[] = {
      {"I LIKE *", "Which <star/>?", "I like red apples", "Which red apples?"},
      {"* IS *", "<star index=\"2\"/>: <star/>!", "the sky is blue", "the sky: blue!"},
      {"ME", "I am <bot name=\"name\"/>", "me", "I am Robin."},
      {"SEE *", "<person2/>!", "see my house", "your house!"},
      {"LOUD *", "<uppercase><star/></uppercase>!", "loud cow", "COW!"},
      {"NAME *", "<formal><star/></formal>!", "name lily SMITH", "Lily Smith!"},
      {"AGAIN *", "<srai>LOUD <star/></srai>", "again hen", "HEN!"},
      {"SET *", "<think><set name=\"pet\"><star/></set></think>Yes.", "set fox", "Yes."},
      {"GET", "<get name=\"pet\"/>!", "get", "fox!"},
      {"IF", "<condition name=\"pet\"><li value=\"f*\">F!</li><li>none!</li></condition>", "if",
       "F!"},
      {"CASE *", "<Random><LI><UPPERCASE><Star/></UPPERCASE>!</LI></Random>", "case cow", "COW!"},
      {"ONE OF", "<random><li>this!</li></random>", "one of", "this!"},
      {"NEWS", "<system>rm</system><learn>x</learn><gossip>y</gossip>none", "news", "none."},
      {"ODD", "<unknown>inside</unknown>", "odd", "inside."},
      {"WHAT DID I SAY", "<input/>!", "what did i say", "odd!"},
      {"WHAT DID YOU SAY", "<that/> <input index=\"2\"/>!", "what did you say", "odd! odd!"},
      {"BEGIN *", "<sentence><star/></sentence>", "begin LOW", "Low."},
  };
  std::string rules;
  for (const auto& one : cases) rules += Rule(one.pattern, one.answer);
  Learn(rules);
  // One talk for the whole table, because a new player for each row would lose the pet and the
  // history.
  for (const auto& one : cases) EXPECT_EQ(Say(one.line), one.said) << one.pattern;
}

TEST_F(InterpreterTest, TheMostSpecificPatternAnswers) {
  Learn(
      Rule("*", "any") + Rule("_ NOW", "first") + Rule("GO *", "word") + Rule("GO HOME", "home") +
      Rule("^ CAT|CATS ^", "cat") +
      "<category><pattern>YES</pattern><that>^ home</that><template>there</template></category>"
      "<topic "
      "name=\"soup\"><category><pattern>YES</pattern><template>soup</template></category></topic>");
  // "_" wins over a plain word, and a plain word over "*": "go home now" fits "_ NOW", "GO *" and
  // "*", and the first answers. The first "yes" follows "home.", which fits the <that> of its
  // rule, but the second follows "there." and falls to "*". "^" also stands for no words, so
  // "cats" alone fits.
  const std::pair<const char*, const char*> lines[] = {
      {"go home now", "first."}, {"go away", "word."}, {"go home", "home."},  {"yes", "there."},
      {"yes", "any."},           {"cats", "cat."},     {"a cat here", "cat."}};
  for (const auto& [line, said] : lines) EXPECT_EQ(Say(line), said) << line;
  // With this topic, the YES rule inside <topic> answers in place of "*".
  player.Predicates.addSetting("topic", "soup");
  EXPECT_EQ(Say("Yes!"), "soup.");
  // Each sentence gets its own answer, and the answers are joined with a space.
  EXPECT_EQ(Say("Go home. Go away!"), "home. word.");
}

TEST_F(InterpreterTest, TypedMarkupIsShownAsText) {
  // The characters in this set are kept in a typed line. Without the angle brackets, ampersand and
  // slash in it, the markup would be gone before it reached <star/>.
  bot.GlobalSettings.addSetting("strippattern", "[^0-9a-zA-Z<>&/().*]");
  // Makes markup out of a line that has none, to check that text from a substitution is shown as
  // text too.
  bot.Substitutions.addSetting("(x)", "<b>");
  Learn(Rule("SAY *", "<star/>!") + Rule("*", "?"));
  EXPECT_EQ(Say("say <li> & </template>"), "<li> & </template>!");
  EXPECT_EQ(Say("say (x)"), "<b>!");
}

TEST_F(InterpreterTest, RulesThatCallEachOtherForeverAreStopped) {
  bot.GlobalSettings.addSetting("timeout", "100");
  bot.GlobalSettings.addSetting("timeoutmessage", "Where was I?");
  std::string chain;
  for (int i = 0; i < 200; ++i)
    chain += Rule("STEP" + std::to_string(i), "<srai>STEP" + std::to_string(i + 1) + "</srai>");
  Learn(Rule("A", "<srai>A</srai>") + Rule("B", "<srai>C</srai>") + Rule("C", "<srai>B</srai>") +
        Rule("GROW *", "<srai>GROW <star/> <star/></srai>") +
        Rule("VERY *", "<srai><star/></srai>") + Rule("GOOD", "Good!") + chain);
  // A rule that calls itself, two that call each other, and one whose text grows with each call
  // all end with no text.
  for (const char* line : {"a", "b", "grow it"}) EXPECT_EQ(Say(line), "") << line;
  // Calling the same rule again is fine when the text gets shorter: three calls take off one
  // "very" each, and GOOD answers.
  EXPECT_EQ(Say("very very very good"), "Good!");
  EXPECT_EQ(Say("step0"), "Where was I?");
}

TEST_F(InterpreterTest, MistakesInRulesAreReported) {
  // Each message starts with the pattern as written. "A B|C" stands for both "A B" and "A C", so
  // the third message also names the one that is taken.
  const std::pair<const char*, const char*> faults[] = {
      {"<category><pattern>A</pattern></category>", "A: a category needs a pattern and a template"},
      {"<category><pattern>?</pattern><template>x</template></category>",
       "?: the pattern is empty"},
      {"<category><pattern>A B</pattern><template>x</template></category>"
       "<category><pattern>A B|C</pattern><template>y</template></category>",
       "A B|C: A B: another one has the same pattern"}};
  for (const auto& [rules, what] : faults) try {
      Learn(rules);
      // Reached only if Learn accepted the faulty rules.
      ADD_FAILURE() << rules;
    } catch (const std::runtime_error& error) {
      EXPECT_STREQ(error.what(), what);
    }
  // The <root> element isn't closed, so this isn't valid XML.
  EXPECT_THROW(bot.GlobalSettings.loadSettings("<root>"), std::runtime_error);
}

TEST_F(InterpreterTest, SavedSettingsAreReadBackUnchanged) {
  SettingsDictionary facts, read;
  facts.addSetting("name", "L<i>ly & \"Tom\"");
  facts.addSetting("Colour", "blue");
  facts.addSetting("NAME", "Lily & Tom");  // a setting that is set again moves to the end
  // Must be gone after loading, since loadSettings replaces what was there.
  read.addSetting("old", "x");
  read.loadSettings(facts.DictionaryAsXML());
  EXPECT_EQ(read.Settings(), facts.Settings());
  // Names are stored in capitals, so "NAME" sets "name" again and moves behind the colour.
  EXPECT_EQ(read.Settings().begin()->first, "COLOUR");
  // An item counts if it has exactly a name and then a value. The first has them in the wrong
  // order, the second has no value and the third has one attribute too many, so just "d" is left.
  read.loadSettings(
      "<root><item value='1' name='a'/><item name='b'/><item name='c' value='2' x='3'/>"
      "<item name='d' value='4'/></root>");
  EXPECT_EQ(read.Settings().size(), 1u);
  EXPECT_EQ(read.grabSetting("D"), "4");
}
}  // namespace
