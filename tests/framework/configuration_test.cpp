/*
 * Follows the configuration from its JSON text to the modules that use it. A ModelDescription
 * declares keys with their types and defaults, by which JSON is read into Settings. A SafeModel
 * combines a download with the defaults and keeps the values in the Store, so making another
 * SafeModel imitates a new start of the game. The last tests run the manager with its modules and
 * compare their declarations with the files.
 */
#include "framework/config/model_manager.h"

#include <set>

#include "common/core/json.h"
#include "crafting/craftable_list.h"
#include "engine/core/resources.h"
#include "engine/device.h"
#include "engine/store/store.h"
#include "framework/config/model_downloaders.h"
#include "framework/config/model_reading.h"
#include "framework/config/modules/blocks_unlocking_module.h"
#include "framework/game_setup.h"
#include "ports/crafting.h"
#include "tests/framework/services.h"

namespace {
using namespace Common::Model;
using Common::Managers::BlocksUnlockingModule;
using Common::Utils::JSONHelper::Parse;
namespace Store = engine::Store;

// ---- Settings -----------------------------------------------------------------------------------

TEST(Settings, OneKeyCanHoldAValueOfEachType) {
  Settings settings;
  settings.SetString("size", "big");
  EXPECT_TRUE(settings.HasKey("size"));
  // HasKey looks at every type, but GetInt at integers alone. The text isn't converted: the
  // default 5 comes back, and without a default the call throws.
  EXPECT_EQ(settings.GetInt("size", 5), 5);
  EXPECT_THROW(settings.GetInt("size"), std::out_of_range);

  Settings addition;
  addition.SetInt("size", 7);
  addition.SetString("colour", "red");
  // Overriding replaces a value just where the same key exists with the same type. Neither
  // addition has such a partner, so nothing changes, and it takes AppendSettingsFrom to add them.
  settings.OverrideWithSettingsFrom(addition);
  EXPECT_FALSE(settings.HasInt("size") || settings.HasKey("colour"));
  settings.AppendSettingsFrom(addition);
  EXPECT_EQ(settings.GetInt("size"), 7);
  EXPECT_EQ(settings.GetString("size"), "big");
  EXPECT_EQ(settings.ToString(), "size : big\ncolour : red\nsize : 7\n");
  // Parts of keys are compared without regard to case: colour is dropped and both values of size
  // stay. In this form the last line has no newline.
  EXPECT_EQ(settings.ToString({"COL"}, {"Size"}), "size : big\nsize : 7");

  settings.DeleteKey("size");
  EXPECT_FALSE(settings.HasKey("size"));
}

TEST(Settings, TextsWithQuotesAndUnicodeSurviveAJsonRoundTrip) {
  Settings settings;
  // Each text is its own key, so that keys pass through the escaping as well.
  for (std::string text : {R"(say "hi")", R"(\"")", "\\", "雪\n", ""})
    settings.SetString(text, text);
  settings.SetFloat("pi", 3.25f);
  settings.SetBool("on", true);
  auto text = Common::Utils::JSONHelper::ToJSON(settings.ToSerializableSettings());
  auto read = Settings::FromSerializableSettings(
      *Common::Utils::JSONHelper::Deserialize<Settings::SerializableSettings>(text));
  EXPECT_EQ(read.ToString(), settings.ToString());
}

// ---- Reading texts ------------------------------------------------------------------------------

TEST(JSONToSettings, GivesEachKeyItsDeclaredType) {
  // An empty expectation means that the key isn't set, because the value doesn't fit the declared
  // type. 3000000000 is above the largest int, 2147483647, and is accepted as a float alone.
  struct {
    const char *value, *asInt, *asFloat, *asBool;
  } cases[] = {
      {"30", "30", "30", "True"},
      {"30.5", "", "30.5", ""},
      {"\" -7 \"", "-7", "-7", "True"},
      {"\"1,000.5\"", "", "1000.5", ""},
      {"0", "0", "0", "False"},
      {"true", "", "", "True"},
      {"\"FALSE\"", "", "", "False"},
      {"\"yes\"", "", "", ""},
      {"null", "", "", ""},
      {"3000000000", "", "3e+09", ""},
      {"1E-05", "", "1e-05", ""},
      {"{}", "", "", ""},
  };
  auto parsed = [](const char* value, auto defaultValue) -> std::string {
    ModelDescription description("test");
    description.AddDescription("key", defaultValue);
    std::string json = engine::Join("{\"key\": ", value, "}");
    auto text = JSONToSettings::ParseTwoStepsTranslations(Parse(json), description)->ToString();
    // Cuts the value out of a line such as "key : 30": 6 characters stand before it and a newline
    // after it, so 9 - 7 = 2 characters remain.
    return text.empty() ? "" : text.substr(6, text.size() - 7);
  };
  for (const auto& [value, asInt, asFloat, asBool] : cases) {
    EXPECT_EQ(parsed(value, 1), asInt) << value;
    EXPECT_EQ(parsed(value, 1.0f), asFloat) << value;
    EXPECT_EQ(parsed(value, false), asBool) << value;
  }
}

struct Models : EngineTest {
  ModelDescription description{"test"};
  Models() {
    description.AddDescription("speed", 3);
    description.AddDescription("name", "Ann");
  }
  // Each call makes a new model from the description as it is at that moment, but over the same
  // Store.
  SafeModel Start(SafeModel::Mode mode = SafeModel::Mode::TWO_STEPS_SETTINGS) {
    return SafeModel("", description, mode);
  }
};

TEST_F(Models, StartWithStoredValuesAndDefaultsForNewKeys) {
  {
    SafeModel model = Start();
    EXPECT_EQ(model.settings().GetInt("speed"), 3);
    model.OnModelDownloaded(Parse(R"({"speed": 5, "extra": 1.5})"));
    // The description doesn't declare this key, so its number is kept as a text. The next start
    // doesn't bring it back.
    EXPECT_EQ(model.settings().GetString("extra"), "1.5");
  }
  description.AddDescription("later", true);  // a key that a later version of the game adds
  EXPECT_EQ(Start().settings().ToString(), "name : Ann\nspeed : 5\nlater : True\n");
  // Puts a text where the integer was stored. The next start can't use it and takes the default 3,
  // not the 5 from before.
  Store::Set("int.prefix.speed", "damaged");
  EXPECT_EQ(Start().settings().GetInt("speed"), 3);
}

TEST_F(Models, MalformedJsonLeavesTheSettingsUnchanged) {
  SafeModel model = Start();
  for (const char* text : {"[1, [2]]", "", "{\"speed\"", "7"}) model.OnModelDownloaded(Parse(text));
  EXPECT_EQ(model.settings().ToString(), "name : Ann\nspeed : 3\n");
  EXPECT_NE(log.find(" it's a list with length: 2"), std::string::npos);
}

TEST_F(Models, AKeyThatIsRemovedFromTheFilesReturnsToItsDefault) {
  Start().OnModelDownloaded(Parse(R"({"speed": 5, "name": "Bob"})"));
  // This model finds the stored speed 5. The download below lacks the key, which must bring back
  // the default 3 instead of leaving the stored value.
  SafeModel model = Start();  // as in a later version of the game
  model.OnModelDownloaded(Parse(R"({"name": "Cid"})"));
  EXPECT_EQ(model.settings().ToString(), "name : Cid\nspeed : 3\n");
}

TEST_F(Models, AValueOfTheWrongTypeIsSkippedAndTheOthersAreUsed) {
  engine::Resources::MountContent();
  description.AddDescription("worlds.newname", 7);  // its value in content/cn/worlds.json is a text
  SafeModel model = Start(SafeModel::Mode::TWO_STEPS_TRANSLATIONS);
  model.OnModelDownloaded(Parse(R"({"name": "Bob", "worlds.newname": "New", "speed": 4})"));
  EXPECT_EQ(model.settings().ToString(), "name : Bob\nspeed : 4\nworlds.newname : 7\n");
  EXPECT_NE(log.find("\"worlds.newname\" can't be used"), log.npos) << log;
  EXPECT_NE(log.find("cn/worlds.json"), log.npos) << log;
}

TEST_F(Models, ADownloadedModelChangesOnlyDeclaredKeys) {
  SafeModel model = Start(SafeModel::Mode::GET_CONTENT);
  // An undeclared key is dropped in this mode, whereas TWO_STEPS_SETTINGS keeps it as a text.
  model.OnModelDownloaded(Parse(R"({"speed": 5, "extra": 1})"));
  EXPECT_EQ(model.settings().ToString(), "name : Ann\nspeed : 5\n");
}

// ---- The game's configuration -------------------------------------------------------------------

struct Configuration : ServicesTest {
  Configuration() {
    engine::Resources::MountContent();
    engine::Device::SetApplication(
        "", GameSetup("").version);  // some settings' keys contain the version
  }
  Gameplay::ModelManager& Start() {
    auto& manager = Add<Gameplay::ModelManager>();
    // The call needs the name of the base class, or this method would call itself without end. The
    // manager is added before it, so that it is there when the services start.
    ServicesTest::Start();
    return manager;
  }
};

TEST_F(Configuration, EachModuleIsNotifiedOnceWhenTheConfigurationIsFinal) {
  auto& manager = Start();
  const int all = static_cast<int>(manager.modules().size());
  EXPECT_GT(all, 30);
  int notified = 0;
  for (const auto& module : manager.modules()) module->onModelDownloaded.Add([&] { ++notified; });
  // Game time stands still, and the notification has to come nevertheless.
  engine::Clock::SetScale(0);
  Pass(13.9);
  EXPECT_EQ(notified, 0);
  Pass(30);
  EXPECT_EQ(notified, all);
  EXPECT_TRUE(manager.modelDownloaded());
}

/// Provides the ids of all resources, because some settings exist for each resource.
struct Gathered : CraftingCatalogue {
  std::vector<int> ResourceIds() override {
    const CraftableList catalogue;
    std::vector<int> ids;
    for (const ResourceSpawn* resource : catalogue.resourcesList()) ids.push_back(resource->id);
    return ids;
  }
};

TEST_F(Configuration, AModuleDeclaresEverySettingInTheFiles) {
  Gathered gathered;
  auto& manager = Start();
  EXPECT_EQ(log.find("Couldn't"), std::string::npos) << log;
  ModelDescription description("");
  // One description collects the keys of all modules, so it is enough if one of them declares a
  // key.
  for (const auto& module : manager.modules()) module->FillModelDescription(description);
  for (const char* text : {"setting", "cn"}) {
    auto members = Common::Connection::LoadModelText(text);
    ASSERT_TRUE(members.IsObject());
    // A parsed object keeps both members of a repeated key, which is why going through them can
    // find duplicates.
    std::set<std::string> seen;
    for (const auto& member : members.GetObject()) {
      std::string key = member.name.GetString();
      EXPECT_TRUE(seen.insert(key).second) << key << " is there twice";
      // One side is made a string because two pointers would be compared by address. A translation
      // needs no declaration and is checked for duplicates alone.
      bool isTranslation = std::string("cn") == text;
      EXPECT_TRUE(isTranslation || description.GetTypeFor(key)) << key;
    }
  }
}

TEST_F(Configuration, WithoutAdsAllBlocksAreFree) {
  auto& manager = Start();
  using Category = Dunmarl::Category;
  const auto& blocks = manager.GetModule<BlocksUnlockingModule>();
  EXPECT_EQ(blocks.GetNoOfBlocksToUnlockPerAd(Category::basic), 5);
  EXPECT_EQ(blocks.GetNoOfBlocksToUnlockPerAd(Category::furniture), 1);
  EXPECT_EQ(blocks.GetNoOfBlocksToUnlockPerAd(Category::craftable), 9999);
  EXPECT_EQ(blocks.GetBlockCost(5), 10);
  // The module looks at this flag when it is asked, so the same reference gives new answers
  // without another start.
  manager.modulesContext.isAdsFree = true;
  EXPECT_EQ(blocks.GetNoOfBlocksToUnlockPerAd(Category::furniture), 9999);
  EXPECT_EQ(blocks.GetBlockCost(5), 0);
}

}  // namespace
