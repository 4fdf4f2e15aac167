// Tests of chests, pickups, seats, rides and other things that the player uses.
#include <set>

#include "engine/bodies/body.h"
#include "engine/bodies/capsule_mover.h"
#include "engine/canvas/button.h"
#include "engine/graphics/camera.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/chest_settings_module.h"
#include "interactive/game_play_objects.h"
#include "interactive/interactive_object.h"
#include "interactive/opened_chests.h"
#include "interactive/pickups.h"
#include "interactive/seat.h"
#include "player/hover/camera_events_sender.h"
#include "player/inventory/player_data.h"
#include "player/progress/progress_counter.h"
#include "ports/chests.h"
#include "ports/quests.h"
#include "ports/soft_currency.h"
#include "tests/worlds/play.h"
#include "voxel/store/chunk_data_files.h"
#include "worlds/vfs/file_webgl.h"

namespace {
using namespace Dunmarl;
using engine::vec3;
using enum GameplayActionButton;

// Adds up the changes instead of keeping a balance. It is a member of the fixture, so each test
// counts from 0.
struct Purse : SoftCurrency {
  int coins = 0;
  void OnSoftCurrencyChange(int change) override { coins += change; }
};
// A quest type that was never reported reads as 0, because the map creates its entry on the first
// access.
struct CountingQuests : Quests {
  std::map<QuestType, int> counts;
  void IncreaseQuestOfType(QuestType type, int amount) override { counts[type] += amount; }
};

/// An object that counts how often it is used.
struct TestBooth : InteractiveObject {
  int used = 0;
  DESCRIBE(TestBooth, InteractiveObject, used)
  void OnUse() override { ++used; }
};
REGISTER_COMPONENT(TestBooth)

/// The player stands on a stone floor at the height 40. The tests put things into the cell in front
/// of him.
struct Things : Play::GameTest {
  static constexpr int Chest = 1277, Trampoline = 1281, Bench = 403;

  // The player waits at the height 60 while the floor is laid at 40, and is set down on it only
  // when it is complete. The last half second lets him settle before a test begins.
  Things() {
    // The pickups that the world begins with would change the counts.
    engine::DestroyNow(engine::FindObject("Pickups"));
    engine::CreateObject("Pickups").Add<Pickups>();
    player = engine::FindTagged("Player");
    player->SetPosition({0, 60, 0});
    // The floor ends at x = -4 and 4 and at z = -4 and 8. A test that places the player or lets
    // things fall beyond these edges needs blocks of its own.
    for (int x = -4; x <= 4; ++x)
      for (int z = -4; z <= 8; ++z) Play::Put(x, 40, z, 5);
    movement = player->Get<PlayerMovement>();
    camera = player->GetInChildren<engine::Camera>()->Owner();
    player->SetPosition(Standing);
    Play::Pass(0.5);
  }

  // The wait between the two steps gives the chunk time to create the block's object. Without it,
  // Look() could find nothing to use.
  void PutAndLook(int block) {
    Play::Put(0, 41, 4, block);
    Play::Pass(0.2);
    Look();
  }
  // Aims from 1 above the player's position at a point slightly below the middle height of the
  // cell (0, 41, 4). The sender's frame is run by hand, so that CanUse() gives the answer for this
  // view without time passing.
  void Look() {
    camera->SetPosition(player->Position() + vec3(0, 1, 0));
    camera->LookAt({0, 40.9f, 4});
    player->Get<CameraEventsSender>()->OnFrame();
  }
  static States::GameplayStateConnector& View() {
    return *engine::FindFirst<States::GameplayStateConnector>();
  }
  static bool CanUse() { return View().IsButtonShown(USE_BUTTON); }
  // Switches the button on before the click, so that a test can click even when the game doesn't
  // offer the button, as in a second use right after the first. Check CanUse() beforehand where
  // the offer itself matters.
  static void Use() {
    View().useButton->SetActive(true);
    View().useButton->Get<engine::Button>()->Click();
  }
  static VoxelInfo Cell(int x, int y, int z) { return Engine::PositionToVoxelInfo(vec3(x, y, z)); }
  static std::size_t PickupCount() { return engine::FindFirst<Pickups>()->Count(); }

  static constexpr vec3 Standing{0, 41.3f, 0};
  engine::Ref<engine::Object> player, camera;
  engine::Ref<PlayerMovement> movement;
  Purse purse;
  CountingQuests quests;
};

// Uses the chest twice in a row, before the treasure drops. The second use must neither drop a
// second treasure nor count as another quest step.
TEST_F(Things, AChestOpensOnceAndDropsItsTreasure) {
  PutAndLook(Chest);
  ASSERT_TRUE(CanUse());
  Use();
  Use();
  const std::string cell = Cell(0, 41, 4).GetGlobalIndex();
  EXPECT_FALSE(
      OpenedChests::get().Has(cell));  // the chest counts as opened only when the treasure drops
  Play::Pass(0.4);
  // Ten resources and three to five coins make 13 to 15 pickups. A treasure dropped twice would
  // give at least 26.
  EXPECT_TRUE(PickupCount() >= 13 && PickupCount() <= 15)
      << PickupCount() << ": three to five coins, ten resources";
  EXPECT_EQ(quests.counts[QuestType::FindTreasureXTimes], 1);
  EXPECT_EQ(engine::Store::GetText(ChunkDataFiles::WorldFolder + "/opened.chests"),
            R"({"setItems":[")" + cell + R"("]})");
  // The pickups scatter, so the player visits all four sides of the chest and waits a second at
  // each to collect them.
  for (vec3 place :
       {vec3(0, 41.3f, 2.5f), vec3(2, 41.3f, 4), vec3(0, 41.3f, 5.5f), vec3(-2, 41.3f, 4)}) {
    player->SetPosition(place);
    Play::Pass(1);
  }
  EXPECT_EQ(PickupCount(), 0u);
  // The sum is 10 whether three, four or five coins were dropped: the number of coins varies, not
  // their total value.
  EXPECT_EQ(purse.coins, 10);

  Cell(0, 41, 4).chunk->FlagToUpdate();  // the chest's object is created again
  player->SetPosition(Standing);
  Play::Pass(0.2);
  Look();
  EXPECT_FALSE(CanUse());
  // The treasure is gone already, so breaking the opened chest yields one pickup and not another
  // 14 or more.
  Voxel::DestroyBlock(Cell(0, 41, 4));
  EXPECT_EQ(PickupCount(), 1u) << "only the chest itself";
}

// The first chest is never used, so breaking it must release the treasure: at least 3 coins, 10
// resources and the chest itself make 14. The second comes from PlaceBlock() instead of
// Play::Put() and must hold nothing, or players could gain treasure by placing a chest again and
// again.
TEST_F(Things, ADestroyedChestDropsItsTreasureAndAPlacedOneIsEmpty) {
  Play::Put(0, 41, 4, Chest);
  Voxel::DestroyBlock(Cell(0, 41, 4));
  const std::size_t before = PickupCount();
  EXPECT_GE(before, 14u) << "coins, resources and the chest";
  ASSERT_TRUE(Voxel::PlaceBlock(Cell(3, 41, 4), Chest));
  Voxel::DestroyBlock(Cell(3, 41, 4));
  EXPECT_EQ(PickupCount(), before + 1) << "only the chest";
}

// Each case names the number of resources, whether coins are forced, and the kinds that must drop.
// The second case shows the fallback: with no resources the chest gives coins although they aren't
// forced.
TEST_F(Things, TheSettingsDecideWhatAChestHolds) {
  struct {
    int resources;
    bool alwaysCoins;
    std::set<PickupKind> dropped;
  } cases[] = {{1, false, {PickupKind::Resource}},
               {0, false, {PickupKind::Coin}},
               {1, true, {PickupKind::Coin, PickupKind::Resource}}};
  static Common::Model::Settings settings;  // the module outlives this test body
  settings.SetInt("chest.currency.count", 10);
  Gameplay::ModelManager::Of<Common::Managers::ChestSettingsModule>().AssignSettings(settings);
  int x = 0;
  for (const auto& [resources, alwaysCoins, dropped] : cases) {
    // The settings are assigned to the module once, before the loop. These changes must reach it
    // through the same object.
    settings.SetInt("chest.spawns.resources", resources);
    settings.SetBool("chest.always.coins", alwaysCoins);
    // A new and empty Pickups for each case keeps the kinds dropped in the case before out of this
    // one's set.
    engine::DestroyNow(engine::FindObject("Pickups"));
    auto& pickups = engine::CreateObject("Pickups").Add<Pickups>();
    // Each case has its own cell, x = 1, 2 and 3, because opened chests are remembered by their
    // cell.
    Play::Put(++x, 41, 4, Chest);
    Voxel::DestroyBlock(Cell(x, 41, 4));
    std::set<PickupKind> kinds;
    pickups.ForEach([&](const Pickup& pickup, vec3) { kinds.insert(pickup.kind); });
    kinds.erase(PickupKind::Craftable);  // the chest itself
    EXPECT_EQ(kinds, dropped) << "case " << x;
  }
}

// The gift is created twice but may add its 3 resources only once, so the count grows by 3 and not
// by 6.
TEST_F(Things, AStartingGiftIsGivenOnce) {
  const auto& items = PlayerData::get().playerItems;
  const int before = items.GetResourcesCount(8);
  for (int i = 0; i < 2; ++i) engine::Instantiate("starting-gift");
  EXPECT_EQ(items.GetResourcesCount(8), before + 3);
}

// The raft hangs below the dock and not below the spawner, so it doesn't vanish merely as a child
// of the destroyed object. The spawner has to take it along.
TEST_F(Things, ASpawnedTemplateIsDestroyedWithItsSpawner) {
  engine::Object& holder = *engine::Instantiate("raft-spawner");
  ASSERT_TRUE(holder.Find("dock/Raft"));
  engine::Destroy(holder.Find("spawner"));
  Play::Pass(0.2);
  EXPECT_FALSE(holder.Find("dock/Raft"));
}

// The crate enters the trigger first. If any body could open the screen, the check for play would
// fail before the player arrives there.
TEST_F(Things, OnlyThePlayerOpensTheWorldsScreenByEnteringItsTrigger) {
  engine::Instantiate("way-to-worlds")->SetPosition({0, 41.5f, 5});
  auto& crate = engine::CreateObject("crate");
  crate.SetPosition({0, 42, 5});
  crate.Add<engine::Body>();
  crate.Add<engine::BoxCollider>();
  Play::Pass(0.5);
  EXPECT_TRUE(States::IsPlaying());
  player->SetPosition({0, 41.3f, 5});
  Play::Pass(0.5);
  EXPECT_EQ(Play::Do("screen"), "States.ChooseWorldState");
}

// All four pickups are dropped where the player stands, so only the delay before collecting keeps
// them there after 0.3 seconds. The craftable one must not count for the resource quest, hence 3
// and not 4.
TEST_F(Things, CollectedPickupsGoIntoTheInventory) {
  auto& items = PlayerData::get().playerItems;
  const int before = items.GetResourcesCount(8);
  for (int i = 0; i < 3; ++i) Pickups::Drop(ResourcePickup(8), Standing);
  Pickups::Drop(CraftablePickup(7), Standing);
  Play::Pass(0.3);
  EXPECT_EQ(PickupCount(), 4u);  // they can't be collected at once
  Play::Pass(1.5);
  EXPECT_EQ(items.GetResourcesCount(8), before + 3);
  EXPECT_EQ(items.GetCraftableCount(7), 1);
  EXPECT_EQ(quests.counts[QuestType::CollectResourcesAny], 3);
}

// Covers three starts: inside a block, in the air above the floor, and in a place without ground.
// The first must come up to where the player can reach it, the second must land, and the third
// must hang in the air.
TEST_F(Things, PickupsFallToTheGroundAndWaitUntilItIsLoaded) {
  int gathered = 0;
  const Pickup pickup{.picture = {}, .gather = [&] { ++gathered; }};
  Pickups::Drop(pickup, {3.6f, 40, 4}, vec3(0));           // inside the floor
  Pickups::Drop(pickup, {-3, 45, 6}, vec3(0));             // above the floor
  Pickups::Drop(pickup, {9000, 45, 9000}, vec3(0, 5, 0));  // where no chunk is loaded
  Play::Pass(3);
  EXPECT_EQ(PickupCount(), 3u);
  for (vec3 place : {vec3(3.6f, 41.3f, 4), vec3(-3, 41.3f, 6)}) {
    player->SetPosition(place);
    Play::Pass(0.5);
  }
  EXPECT_EQ(gathered, 2);
  // One pickup is left, so the bounds are those of the far one. It began at the height 45 and must
  // not have fallen through the unloaded land.
  EXPECT_GT(engine::FindFirst<Pickups>()->WorldBounds().center.y, 44);
}

// Leaves the bench in two ways, by walking and by the removal of the block. The player is put back
// to Standing in between, so that the second half begins like the first.
TEST_F(Things, ThePlayerSitsOnABenchUntilHeMovesOrItIsRemoved) {
  PutAndLook(Bench);
  ASSERT_TRUE(CanUse());
  const vec3 stood = player->Position();
  Use();
  ASSERT_TRUE(movement->IsSitting());
  // Sitting moves the player from z = 0 to the bench at z = 4.
  EXPECT_NEAR(player->Position().z, 4, 0.2f);
  Play::Pass(1);
  EXPECT_TRUE(movement->IsSitting());
  Play::Do("hold W 0.2");
  EXPECT_FALSE(movement->IsSitting());
  // Getting up must bring him back near the place where he stood before, not leave him inside the
  // bench.
  EXPECT_LT(glm::distance(player->Position(), stood), 1.5f);
  Play::Pass(0.2);
  EXPECT_FALSE(engine::FindFirst<Seat>());

  player->SetPosition(Standing);
  Look();
  Use();
  ASSERT_TRUE(movement->IsSitting());
  Play::Put(0, 41, 4, 0);
  Play::Pass(0.2);
  EXPECT_FALSE(movement->IsSitting());
}

// The count is compared with a bool, which reads as 0 or 1: the ride of 0.5 seconds must leave it
// at 0, and the ride of 6 seconds must raise it to 1.
TEST_F(Things, ARideCountsAsAMinigameAfterFiveSeconds) {
  auto played = [] { return ProgressCounter::get()->GetCountFor(Countables::MINIGAMES_PLAYED); };
  auto* swing = engine::Instantiate("swing/swing")->Get<InteractiveObject>();
  swing->Owner().SetPosition({0, 41, 4});
  for (double seconds : {0.5, 6.0}) {
    swing->OnUse();
    Play::Pass(seconds);
    ASSERT_TRUE(movement->IsSitting());
    Seat::Taken()->GetUp();
    Play::Pass(0.2);
    EXPECT_EQ(played(), seconds > 5) << seconds;
  }
}

// The thing is 1.2 in front of the player. It must be offered when he is turned by 45 or 0
// degrees, but not when he turns his back at 180. The angle 0 comes last, so that Use() follows a
// view in which the thing is offered.
TEST_F(Things, AThingInFrontOfThePlayerCanBeUsedWithoutAiming) {
  // The chest comes first because the bench leaves the player seated, which the last check relies
  // on. The bench then replaces the chest in the same cell.
  for (int thing : {Chest, Bench}) {
    Play::Put(0, 41, 2, thing);
    player->SetPosition({0, 41.3f, 0.8f});
    for (float turned : {180.0f, 45.0f, 0.0f}) {
      player->SetAngles({0, turned, 0});
      Play::Pass(0.2);
      camera->SetPosition(player->Position() + vec3(0, 1.5f, 0));
      camera->SetRotation(player->Rotation());  // the camera aims at nothing
      player->Get<CameraEventsSender>()->OnFrame();
      EXPECT_EQ(CanUse(), turned < 90) << thing << " at " << turned;
    }
    Use();
    Play::Pass(0.5);
  }
  EXPECT_EQ(quests.counts[QuestType::FindTreasureXTimes], 1);
  EXPECT_TRUE(movement->IsSitting());
}

// The second use comes during the flight and must not start another one. The player is above 44
// after 2.7 seconds, and after 4.3 seconds in all he is back within 0.5 of his start, with the
// container of the cut-scene gone.
TEST_F(Things, ATrampolineThrowsThePlayerUpAndSetsHimDownAgain) {
  PutAndLook(Trampoline);
  ASSERT_TRUE(CanUse());
  const vec3 stood = player->Position();
  Use();
  ASSERT_TRUE(movement->inCutscene());
  Use();
  Play::Pass(2.7);
  EXPECT_GT(player->Position().y, 44);
  Play::Pass(1.6);
  EXPECT_FALSE(movement->inCutscene());
  EXPECT_LT(glm::distance(player->Position(), stood), 0.5f);
  EXPECT_FALSE(engine::FindObject("CutsceneContainer"));
}

// The camera looks straight up, so aiming can't find the booth. Only the player's place decides:
// at the distance 0 he is inside the box of size 2, at 20 he is far outside.
TEST_F(Things, ABoothCanBeUsedFromInside) {
  auto& booth = engine::CreateObject("booth").Add<TestBooth>();
  auto& space = booth.Owner().Add<engine::BoxCollider>();
  space.trigger = true;
  space.size = vec3(2);
  // Comes after both fields are written, so that the collider takes over the final values.
  space.Changed();
  booth.usableInside = true;
  for (float distance : {0.0f, 20.0f}) {
    booth.Owner().SetPosition(player->Position() + vec3(distance, 0, 0));
    camera->SetPosition(player->Position());
    camera->LookAt(player->Position() + engine::Up);
    player->Get<CameraEventsSender>()->OnFrame();
    EXPECT_EQ(CanUse(), distance == 0);
    if (distance == 0) Use();
  }
  EXPECT_EQ(booth.used, 1);
}

// Begins the same world twice. The resource gathered in the first round must stay away in the
// second, while the one at x = 90, out of the player's reach, appears both times.
TEST_F(Things, GatheredResourcesDontAppearAgain) {
  const std::string file = ChunkDataFiles::WorldFolder + "/gameplayObjects";
  // Records of gathered objects from before would hide resources that this test expects, so they
  // go first. The file must also be written before begin(), whose new controller reads it.
  engine::Store::DeleteAll("gatheredObjects.");
  Harrowfs::FileWebGL::WriteAllText(file, R"({"resources":[
      {"id":5,"position":{"x":0,"y":41,"z":0}}, {"id":6,"position":{"x":90,"y":50,"z":0}}],
      "doors":[{"position":{"x":1,"y":41,"z":2},"itemToUnlockId":5}]})");
  auto begin = [] {
    engine::DestroyNow(engine::FindObject("Pickups"));
    engine::Object& object = engine::CreateObject("Pickups");
    object.Add<Pickups>();
    object.Add<GamePlayObjectsController>();
    Play::Pass(0.1);
  };
  begin();
  EXPECT_EQ(PickupCount(), 2u);
  EXPECT_FALSE(DoorGuard::get().MayOpen({1, 41, 2}));
  EXPECT_TRUE(DoorGuard::get().MayOpen({3, 41, 2}));
  player->SetPosition(Standing);
  Play::Pass(1);
  // This resource is the very item that the door at (1, 41, 2) asks for, so gathering it also
  // unlocks the door.
  EXPECT_EQ(PlayerData::get().playerItems.GetResourcesCount(5), 1);
  EXPECT_TRUE(DoorGuard::get().MayOpen({1, 41, 2}));
  begin();
  EXPECT_EQ(PickupCount(), 1u);
  EXPECT_TRUE(engine::Store::Has("gatheredObjects." + Play::Worlds().GetCurrentWorld().uniqueId));
}

// The lock commands act on the door in the camera's view. The camera therefore first looks away
// from the door at z = 3, where locking must fail, and then towards it.
TEST_F(Things, TheObjectsCommandStoresResourcesAndDoorLocksInTheWorldsFile) {
  constexpr int Door = 370;
  engine::FindObject("Pickups")->Add<GamePlayObjectsController>();
  Play::Put(0, 41, 3, Door);
  Play::Pass(0.3);
  Play::Do("objects put 3 45 7 5");
  EXPECT_EQ(PickupCount(), 1u);
  camera->SetPosition({0, 41, 1});
  camera->LookAt({0, 41, -5});
  EXPECT_THROW(Play::Do("objects lock 5"), std::runtime_error) << "no door is in sight";
  camera->LookAt({0, 41, 3});
  Play::Do("objects lock 5");
  EXPECT_FALSE(DoorGuard::get().MayOpen({0, 41, 3}));
  // Reads the file back instead of asking the controller, which proves that both commands saved
  // their changes.
  const auto written = *Common::Utils::JSONHelper::Deserialize<WorldObjectsData>(
      Harrowfs::FileWebGL::ReadAllText(ChunkDataFiles::WorldFolder + "/gameplayObjects"));
  EXPECT_EQ(written.resources.at(0).position, vec3(3, 45, 7));
  EXPECT_EQ(written.doors.at(0).itemToUnlockId, 5);
  Play::Do("objects unlock");
  EXPECT_TRUE(DoorGuard::get().MayOpen({0, 41, 3}));
}
}  // namespace
