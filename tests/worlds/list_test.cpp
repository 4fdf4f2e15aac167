// Tests of the list of worlds, and of packages that are unpacked into their folders.
#include <zlib.h>

#include <set>

#include "common/core/conversions.h"
#include "common/core/json.h"
#include "engine/store/store.h"
#include "framework/managers/connection_info_manager.h"
#include "tests/framework/services.h"
#include "voxel/store/region.h"
#include "voxel/terrain/landscape.h"
#include "worlds/storage/player_worlds.h"
#include "worlds/storage/save_transforms_manager.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/storage/world_package.h"
#include "worlds/vfs/file_webgl.h"

namespace {
using namespace Common::Managers;
using namespace Harrowfs;
namespace Store = engine::Store;
// Checks which worlds the player has and what the store holds for them, with just the managers
// that StartWith adds. A test that needs an earlier saved state writes it to the store before it
// calls StartWith, so that the list is read from that state. The later tests build packages by
// hand: File makes one entry with base64 content, and Packed turns the whole JSON text into base64
// of a gzip stream. WorldPackage unpacks it into a folder, and FilesLoader or FileWebGL reads the
// result back.
const std::string Base = SavedWorldManager::BASE_WORLD_ID;

struct WorldsTest : ServicesTest {
  // The count and positions are set before Start, so that the managers find them when they start.
  // There are two positions, so of three worlds the last has none.
  SavedWorldManager& StartWith(int worldCount) {
    Add<ConnectionInfoManager>().gameName = "test";
    Add<GameCallbacksManager>();
    Add<SaveTransformsManager>();
    auto& worlds = Add<SavedWorldManager>();
    worlds.worldCount = worldCount;
    worlds.StartingPositions = {{1, 2, 3}, {4, 5, 6}};
    Start();
    return worlds;
  }
  // Puts a space after each id, the last one too, so expected texts must also end with a space.
  static std::string Ids(const std::vector<WorldDataPtr>& worlds) {
    std::string ids;
    for (const auto& world : worlds) ids += world->uniqueId + " ";
    return ids;
  }
};

TEST_F(WorldsTest, ANewPlayerHasTheGamesOwnWorld) {
  auto& world = StartWith(1).GetCurrentWorld();
  EXPECT_EQ(world.uniqueId, Base);
  EXPECT_EQ(world.name, "My World");
  // The end of this path is the gameName from StartWith.
  EXPECT_EQ(world.GetResourcesPath(), "PregeneratedWorld_test");
  EXPECT_TRUE(world.resources && world.startingWorld);
  EXPECT_TRUE(PlayerWorlds::IsWorldBought(Base));
}

TEST_F(WorldsTest, AnEditionCanShipSeveralWorlds) {
  auto& worlds = StartWith(3);
  // A single shipped world has the bare base id; several have their index from 0 appended to it.
  EXPECT_EQ(Ids(worlds.worlds()), Base + "0 " + Base + "1 " + Base + "2 ");
  EXPECT_EQ(worlds.worlds()[2]->GetResourcesPath(), "PregeneratedWorld_test/world.2");
  EXPECT_EQ(worlds.worlds()[1]->startPosition, engine::vec3(4, 5, 6));
  EXPECT_FALSE(worlds.worlds()[2]->startPosition);
  worlds.SetCurrentWorldDataIndex(2);
  // Valid indexes are 0 to 2. Those below, just past and far past the end are ignored, so world 2
  // stays chosen.
  for (int nowhere : {-1, 3, 6}) worlds.SetCurrentWorldDataIndex(nowhere);
  EXPECT_EQ(worlds.currentWorldDataIndex(), 2);
}

TEST_F(WorldsTest, WorldsCanBeCreatedChosenRenamedAndDeleted) {
  auto& worlds = StartWith(1);
  // Underscores also separate the parts of an id, so the counter must still be found when the name
  // itself has one.
  std::string a = worlds.AddNewUserWorld("under_score"), b = worlds.AddNewUserWorld("b");
  EXPECT_EQ(SavedWorldManager::GetWorldCounterFromId(a), 1);
  EXPECT_EQ(SavedWorldManager::GetWorldCounterFromId(b), 2);
  EXPECT_EQ(SavedWorldManager::GetWorldCounterFromId(Base), 0);
  EXPECT_EQ(worlds.GetNumberOfUsedSlots(), 2);
  EXPECT_TRUE(worlds.TryToSelectWorldById(b));
  // A failed choice must leave b current, which the renaming and the check of the current name
  // below rely on.
  EXPECT_FALSE(worlds.TryToSelectWorldById("nobody"));
  worlds.RenameWorld(b, "\"B\"");
  worlds.DeleteWorld(Base);
  EXPECT_EQ(worlds.GetCurrentWorld().name, "\"B\"") << "although its index in the list changed";
  EXPECT_EQ(Ids(worlds.GetAllWorlds()), a + " " + b + " ") << "a new one comes first";
  EXPECT_EQ(worlds.GetNumberOfUsedSlots(), 2) << "the first world was none of the player's own";

  // Deletes the current world each time: first the remaining world takes its place, and after the
  // last one the game's own world returns, which uses no slot.
  worlds.DeleteWorld(b);
  EXPECT_EQ(worlds.GetCurrentWorld().uniqueId, a);
  worlds.DeleteWorld(a);
  EXPECT_EQ(Ids(worlds.worlds()), Base + " ") << "the list is never empty";
  EXPECT_EQ(worlds.GetNumberOfUsedSlots(), 0);
}

TEST_F(WorldsTest, ANewWorldStoresItsChosenOrRandomLandscape) {
  engine::Resources::MountContent();
  auto& worlds = StartWith(1);
  EXPECT_EQ(worlds.GetCurrentWorld().landscape, "") << "the first world is as it was";
  auto chosen = worlds.GetWorldById(worlds.AddNewUserWorld("a", "flat"));
  EXPECT_EQ(chosen->landscape, "flat");
  std::set<std::string> drawn, offered;
  for (const auto& land : Dunmarl::Landscape::All()) offered.insert(land.key);
  // Forty worlds give each random landscape a good chance to turn up at least once, and the set
  // drops repeats. With many more landscapes, forty draws could be too few.
  for (int i = 0; i < 40; ++i) {
    auto world = worlds.GetWorldById(worlds.AddNewUserWorld("b"));
    // The landscape must follow from the stored seed: drawing again with that seed gives the same
    // one. The seed must therefore be stored as soon as the world is added, since it is read here
    // without a check.
    EXPECT_EQ(world->landscape, Dunmarl::Landscape::Draw(*worlds.LoadSeed(world->GetPath())));
    drawn.insert(world->landscape);
  }
  offered.erase("flat");
  EXPECT_EQ(drawn, offered) << "the flat landscape is never picked at random";
}

TEST_F(WorldsTest, TheStoredListKeepsItsFormat) {
  WorldData world;
  world.name = "a \"quoted\" name";
  world.uniqueId = "id";
  world.timestamp = 5;
  // Too large for 32 bits, so a narrower number on the way to the text or back would show.
  world.serverTime = 1'000'000'000'000;
  world.recepies = {{7, 8}};
  world.landscape = "snow";
  using namespace Common::Utils::JSONHelper;
  std::string text = ToCompactJSON(WorldsList{{std::make_shared<WorldData>(world)}});
  // Compares the exact text, so a renamed, moved or added field fails here, as does a changed
  // default such as the questLimit of 40.
  EXPECT_EQ(text, R"({"data":[{"name":"a \"quoted\" name","uniqueId":"id","lastUsed":false,)"
                  R"("selected":false,"savedAtStart":false,"screenWasMade":false,"timestamp":5,)"
                  R"("titleId":"","descriptionId":"","resources":false,"resourcesPath":"",)"
                  R"("resourcesSubfolderPath":"","tilesetName":"","isDownloadFinished":false,)"
                  R"("isDownloaded":false,"isPaymentNeeded":false,"serverTime":1000000000000,)"
                  R"("recepies":[{"id":7,"quest_needed":8}],"cost":0,"startingWorld":false,)"
                  R"("terrainName":"","questLimit":40,"sortOrder":0,"landscape":"snow"}]})");
  // The same text now goes the other way: loaded as the player's list and written again, it must
  // not lose or change a field.
  Store::Set("worlds.data", text);
  EXPECT_EQ(ToCompactJSON(WorldsList{StartWith(1).worlds()}), text);
}

TEST_F(WorldsTest, DeletingAWorldDeletesOnlyItsOwnKeys) {
  auto& worlds = StartWith(1);
  std::string a = worlds.AddNewUserWorld("a"), path = worlds.GetWorldById(a)->GetPath();
  // The name of b contains the whole path of a, so deleting each key that merely contains this
  // path would hit b's data too.
  std::string b = worlds.AddNewUserWorld("b" + path + "/c"),
              other = worlds.GetWorldById(b)->GetPath();
  // A world's keys come in three shapes: its path at the start, its id at the end, or its path
  // between dots. Among the others, one goes on with "1" right after the path, and one has text
  // before it. Both must stay.
  const std::vector<std::string> own{path + "/seed.txt", "quest.list." + a,
                                     "oneTimeSpawn." + path + ".1,2,3"},
      others{other + "/seed.txt", "quest.list." + b, path + "1/seed.txt", "notes" + path + "/x"};
  for (const auto& key : own) Store::Set(key, "1");
  for (const auto& key : others) Store::Set(key, "1");
  worlds.DeleteWorld(a);
  for (const auto& key : own) EXPECT_FALSE(Store::Has(key)) << key;
  for (const auto& key : others) EXPECT_TRUE(Store::Has(key)) << key;
}

TEST_F(WorldsTest, ALostListIsRebuiltFromTheFoldersOfWorlds) {
  // The JSON breaks off in the middle of a key, so no entry of the list can be read.
  Store::Set("worlds.data", "{\"data\":[{\"timest");
  // The last three parts are counter, machine and time. What stands before them is the name, so
  // "my_ / world" keeps its own underscore, spaces and slash.
  FilesLoader().SaveSeed("/player/Worlds/my_ / world_7_machine_1700000000", 5);
  FilesLoader().SaveSeed("/player/Worlds/" + Base, 6);
  auto& worlds = StartWith(1);
  ASSERT_EQ(worlds.worlds().size(), 2u);
  EXPECT_EQ(worlds.worlds()[0]->name, "my_ / world");
  EXPECT_EQ(worlds.worlds()[1]->uniqueId, Base);
  EXPECT_EQ(worlds.LoadSeed(worlds.worlds()[1]->GetPath()), 6);
}

TEST_F(WorldsTest, ARebuiltListHasNamesLandscapesAndUnvisitedWorlds) {
  engine::Resources::MountContent();
  auto& before = StartWith(3);
  before.CheckSavingPath();
  // Storing a seed gives the first shipped world a folder of its own, which marks it as visited;
  // the other two have none.
  before.SaveSeed(before.GetCurrentPath(), 5);
  const std::string own = before.AddNewUserWorld("a", "snow");
  before.RenameWorld(own, "Renamed");
  // The list is broken after the renaming, so the new name and the landscape must be found outside
  // of it. The id was made with the old name "a".
  Store::Set("worlds.data", "{\"data\":[{\"timest");

  // A second manager stands for the next run: it shares the store but not the list in memory. Its
  // worldCount must be set before worlds() is first used.
  auto& after = engine::CreateObject("next run").Add<SavedWorldManager>();
  after.worldCount = 3;
  EXPECT_EQ(Ids(after.worlds()), own + " " + Base + "0 " + Base + "1 " + Base + "2 ");
  EXPECT_EQ(after.GetCurrentWorld().name, "Renamed");
  EXPECT_EQ(after.GetCurrentWorld().landscape, "snow");
  EXPECT_FALSE(after.worlds()[1]->resources) << "it was visited, and keeps what was built";
  EXPECT_TRUE(after.worlds()[2]->resources);
  EXPECT_EQ(after.worlds()[2]->ShippedNumber(), 1);
  EXPECT_FALSE(after.GetCurrentWorld().ShippedNumber());
}

TEST_F(WorldsTest, ADamagedListIsBackedUp) {
  // This is valid JSON, but the timestamp is a text instead of a number, so it fails later than a
  // list that was cut off. The damaged text is kept under another key.
  Store::Set("worlds.data", "{\"data\":[{\"timestamp\":\"?\"}]}");
  EXPECT_EQ(Ids(StartWith(1).worlds()), Base + " ");
  EXPECT_TRUE(Store::Has("worlds.data.damaged"));
}

TEST_F(WorldsTest, TheWorldOfAVersionWithoutAListIsImported) {
  // There is a folder but no "worlds.data". Its files must be reachable through the path of the
  // imported world.
  FileWebGL::WriteAllText("/player/Worlds/TestWorld/seed.txt", "77");
  FileWebGL::WriteAllText("/player/Worlds/TestWorld/a.png", "picture");
  auto& worlds = StartWith(1);
  EXPECT_EQ(worlds.GetCurrentWorld().name, "The World");
  EXPECT_EQ(worlds.LoadSeed(worlds.GetCurrentPath()), 77);
  EXPECT_EQ(FileWebGL::ReadAllText(worlds.GetCurrentPath() + "/a.png"), "picture");
}

// ---- Packages -----------------------------------------------------------------------------------

std::string Packed(const std::string& json) {
  // compressBound counts on the smaller zlib wrapper, so 32 more bytes leave room for the gzip
  // header and trailer. One call of deflate can then finish.
  std::string packed(compressBound(json.size()) + 32, '\0');
  z_stream stream{};
  // 15 is the largest window, and adding 16 asks zlib for a gzip wrapper.
  deflateInit2(&stream, 9, Z_DEFLATED, 15 + 16, 9, Z_DEFAULT_STRATEGY);
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(json.data()));
  stream.avail_in = static_cast<uInt>(json.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  deflate(&stream, Z_FINISH);
  // Without this, the unused zeros at the end would be encoded too.
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return ToBase64(packed);
}
// The name isn't escaped, so callers must pass it as it stands in JSON. File("a", "p") gives
// "a":"cA==".
std::string File(const std::string& name, const std::string& bytes) {
  return "\"" + name + "\":\"" + ToBase64(bytes) + "\"";
}

struct WorldPackages : EngineTest {
  const std::string folder = "/player/Worlds/new";
  FilesLoader loader;
};

TEST_F(WorldPackages, APackageIsUnpackedIntoAWorldsFolder) {
  Dunmarl::Region region;
  region.slots[3] = "chunk";
  // ToText gives base64, so decoding it yields the raw bytes of the region. The package holds one
  // region in each form, and both must load as the same text. The worldName is no base64 and must
  // not be unpacked as a file.
  std::string plain = *FromBase64(region.ToText());
  WorldPackage::Unzip(
      Packed("{" + File("seed.txt", "77") + "," + File("0,0,-1,.region.txt", region.ToText()) +
             "," + File("1,0,0,.region", plain) + "," + File("in/tiles.png", "p") +
             ",\"worldName\":\"a name\"}"),
      folder);
  EXPECT_EQ(loader.LoadSeed(folder), 77);
  EXPECT_EQ(loader.LoadRegion(folder, "0,0,-1"), region.ToText());
  EXPECT_EQ(loader.LoadRegion(folder, "1,0,0"), region.ToText());
  EXPECT_EQ(FileWebGL::ReadAllText(folder + "/in/tiles.png"), "p");
}

TEST_F(WorldPackages, ADamagedOrUnsafePackageChangesNothing) {
  // Each package built on this starts with a valid seed, so unpacking file by file would leave
  // that seed in the store before the error is found.
  const std::string good = "{" + File("seed", "77") + ",";
  std::string deepName, manyFiles;
  for (int i = 0; i < 70'000; ++i) deepName += "a/";
  for (int i = 0; i < 2'000; ++i) manyFiles += File(std::to_string(i), "") + ",";
  // The backslashes are escaped for C++ and again for JSON, so the name arrives as a\..\..\b. In
  // the last case the letters alone reach MaxBytes and the JSON around them exceeds it, although
  // they would decode to three quarters of that size.
  const std::string cases[] = {
      Packed(good + File(deepName + "b", "1") + "}"),
      Packed(good + manyFiles + File("b", "1") + "}"),
      "?",
      ToBase64("no gzip"),
      Packed("no json"),
      Packed("[1]"),
      Packed(good + File("../seed", "1") + "}"),
      Packed(good + File("a\\\\..\\\\..\\\\b", "1") + "}"),
      Packed(good + File("/player/Worlds/other/seed", "1") + "}"),
      Packed(good + File("", "1") + "}"),
      Packed(good + "\"a\":7}"),
      Packed(good + "\"a\":\"" + std::string(WorldPackage::MaxBytes, 'A') + "\"}"),
  };
  for (const auto& package : cases) {
    EXPECT_THROW(WorldPackage::Unzip(package, folder), std::runtime_error) << package.substr(0, 40);
    EXPECT_TRUE(Store::Keys("").empty());
  }
  // Cuts at about half, but at a multiple of four letters: 100 would become 48. The base64 stays
  // valid, so it is the gzip stream that ends too early.
  std::string cut = Packed(good + File("a", std::string(1000, 'x')) + "}");
  EXPECT_THROW(WorldPackage::Unzip(cut.substr(0, cut.size() / 8 * 4), folder), std::runtime_error);
}

TEST_F(WorldPackages, APackageHoldsTheSeedRegionsAndFilesOfAWorld) {
  const std::string copy = "/player/Worlds/copy";
  Dunmarl::Region region;
  region.slots[3] = "chunk";
  loader.SaveSeed(folder, 77);
  loader.SaveRegions(folder, {{"0,0,-1", region.ToText()}});
  // The player's settings lie with the world's data but must stay out of the package, as the last
  // check shows.
  Store::Set(FilesLoader::SettingsKey(folder), "what the player did");
  FileWebGL::WriteAllText(folder + "/in/tiles.png", "p");
  // Unpacking into another folder shows that the names in a package don't depend on the folder
  // they came from.
  WorldPackage::Unzip(WorldPackage::Zip(WorldPackage::FilesOf(folder)), copy);
  EXPECT_EQ(loader.LoadSeed(copy), 77);
  EXPECT_EQ(loader.LoadRegion(copy, "0,0,-1"), region.ToText());
  EXPECT_EQ(FileWebGL::ReadAllText(copy + "/in/tiles.png"), "p");
  EXPECT_FALSE(Store::Has(FilesLoader::SettingsKey(copy)));
}

}  // namespace
