/*
 * Checks the lookup of translated texts, the labels that show them, the joining of JSON files, and
 * that the keys used in the sources and content have a Chinese text. The language comes from the
 * environment variable LC_ALL, so a test that wants another one sets it before it adds and starts
 * the TranslationsManager. Where a translation is missing, the English text given by the caller is
 * shown. The last test scans the project's own folders, so it can fail after a change far away
 * from here.
 */
#include <filesystem>
#include <fstream>
#include <regex>

#include "engine/core/resources.h"
#include "framework/config/model_downloaders.h"
#include "framework/config/translate_text.h"
#include "framework/config/translations_manager.h"
#include "tests/folder.h"
#include "tests/framework/services.h"

namespace {
using Common::Managers::TranslationsManager;
struct Translations : ServicesTest {
  Translations() { engine::Resources::MountContent(); }
  // The environment belongs to the whole process, so a test that chose German would otherwise
  // change the language of the tests after it.
  ~Translations() override { setenv("LC_ALL", "zh_CN.UTF-8", true); }
};

TEST_F(Translations, TheFallbackIsUsedForAMissingTranslation) {
  EXPECT_EQ(TranslationsManager::GetText("shop.tag.new", "New"), "New") << "before they are read";
  Add<TranslationsManager>();
  Start();
  EXPECT_EQ(TranslationsManager::GetText("shop.tag.new", "New"), "新");
  EXPECT_EQ(TranslationsManager::GetText("no.such.key", "Fallback"), "Fallback");
  // The function is given indexes from 0 while the keys count from 1, so 0 to 7 yield the keys
  // that end in .1 to .8.
  auto tags = TranslationHelper::GetAllTranslationsWithKey(
      [](int i) { return "fishing.tutorial.popup." + std::to_string(i + 1); });
  EXPECT_EQ(tags.size(), 8u);
}

TEST_F(Translations, PlayersWithAnotherLanguageGetTheEnglishTexts) {
  setenv("LC_ALL", "de_DE.UTF-8", true);
  Add<TranslationsManager>();
  Start();
  EXPECT_EQ(TranslationsManager::GetText("shop.tag.new", "New"), "New");
}

TEST_F(Translations, ALabelShowsItsTranslationInTheChosenLetterCase) {
  Add<TranslationsManager>();
  Start();
  auto& object = engine::CreateObject("label");
  // The object stays inactive until key and default text are set, so the label is right as soon as
  // it wakes up.
  object.SetActive(false);
  auto& label = object.Add<engine::Text>();
  auto& translated = object.Add<TranslateText>();
  translated.translationKey = "shop.tag.new";
  translated.defaultText = "hello world. bye! OK";
  object.SetActive(true);
  EXPECT_EQ(label.text, "新");

  // A visitor changes the text before it is shown. Adding or removing one refreshes the label at
  // once, and the returned number is needed to remove it.
  int loud = translated.AddVisitor([](const std::string& text) { return text + "!"; });
  EXPECT_EQ(label.text, "新!");
  translated.RemoveVisitor(loud);
  EXPECT_EQ(label.text, "新");

  using Mode = TranslateText::TransformationMode;
  // No translation has this key, so the default text is shown, whose letters have cases to change.
  translated.translationKey = "no.such.key";
  // Title case leaves "OK" alone, while FIRST_LETTER_UPPER also lowers the rest of each sentence
  // and makes it "Ok".
  for (auto [mode, shown] : {std::pair(Mode::UNTOUCHED, "hello world. bye! OK"),
                             {Mode::TO_UPPER, "HELLO WORLD. BYE! OK"},
                             {Mode::TO_LOWER, "hello world. bye! ok"},
                             {Mode::TO_TITLE_CASE, "Hello World. Bye! OK"},
                             {Mode::FIRST_LETTER_UPPER, "Hello world. Bye! Ok"}}) {
    translated.transformation = mode;
    translated.ForceRefresh();
    EXPECT_EQ(label.text, shown);
  }
  // An apostrophe doesn't begin a new word, and letters outside ASCII are raised, too.
  EXPECT_EQ(ToTitleCase("das ist bob's ÄRGER, élan"), "Das Ist Bob's ÄRGER, Élan");
  // Only a single space after the end of a sentence counts: the "b" after two spaces stays small,
  // the "c" after one is raised.
  EXPECT_EQ(FirstLetterUpper("a.  b? c. "), "A.  b? C. ");
}

TEST_F(Translations, AllWellFormedFilesOfAFolderAreJoined) {
  auto folder = std::filesystem::temp_directory_path() / "pebblewick-translated";
  std::filesystem::create_directories(folder / "translated");
  // Each stream is a temporary that closes at the end of its statement, so the files are complete
  // before they are read.
  std::ofstream(folder / "translated/a.json") << R"({"one": 1})";
  std::ofstream(folder / "translated/b.json") << R"({"damaged": )";
  std::ofstream(folder / "translated/c.json") << R"({"three": 3})";
  engine::Resources::Mount(folder.string());
  auto translated = Common::Connection::LoadModelText("translated");
  // The folder is removed before the checks, since a failed ASSERT leaves the test at once.
  std::filesystem::remove_all(folder);
  ASSERT_TRUE(translated.IsObject());
  EXPECT_TRUE(translated.HasMember("one") && translated.HasMember("three"));
  // The damaged file is skipped, but the log names it.
  EXPECT_NE(log.find("b.json"), std::string::npos);
  EXPECT_TRUE(Common::Connection::LoadModelText("no-translated").IsNull());
}

TEST_F(Translations, EveryKeyInTheCodeAndContentIsTranslated) {
  auto translated = Common::Connection::LoadModelText("cn");
  // The first group of the second pattern takes keys from GetText calls, the second from fields. A
  // call such as Store::GetText("x", is passed over, because a colon is allowed before GetText
  // only as part of TranslationsManager::.
  const std::regex comment("//[^\n]*"),
      // GetText("key", "English"), and fields such as translationKey="key" or "titleId": "key".
      // A key may be composed: GetText("family." + name, name), engine::Join("family.", name).
      use(R"re((?:[^:]|TranslationsManager::)\bGetText\(\s*(?:engine::Join\()?"([^"]+)"\s*[,+])re"
          R"re(|(?:[tT]ranslationKey|titleKey|"titleId)"?\s*[=:]\s*(?:engine::Join\()?"([^"]+)")re");
  int found = 0;
  for (const char* folder : {"/../src", "/../content", "/../editions"})
    for (const auto& entry : std::filesystem::recursive_directory_iterator(TestFolder + folder)) {
      std::string kind = entry.path().extension();
      if (kind != ".cpp" && kind != ".h" && kind != ".xml" && kind != ".json") continue;
      std::string text = engine::Resources::ReadFile(entry.path());
      // Comments are cut from code, so that the keys in examples, like those above, aren't looked
      // up.
      if (kind == ".cpp" || kind == ".h") text = std::regex_replace(text, comment, "");
      for (std::sregex_iterator match(text.begin(), text.end(), use), end; match != end; ++match) {
        std::string key = (*match)[1].matched ? (*match)[1] : (*match)[2];
        // A key that ends in a dot is the common beginning of several keys.
        const bool known =
            key.back() == '.'
                ? std::ranges::any_of(
                      translated.GetObject(),
                      [&](auto& word) {
                        return std::string_view(word.name.GetString()).starts_with(key);
                      })
                : translated.HasMember(key.c_str());
        // EXPECT lets the scan go on, so one run lists all the missing keys.
        EXPECT_TRUE(known) << "no Chinese for \"" << key << "\" in " << entry.path();
        ++found;
      }
    }
  // Guards against a scan that finds nothing, for example after a change of the pattern, and would
  // pass without checking a key.
  EXPECT_GT(found, 5);
}

}  // namespace
