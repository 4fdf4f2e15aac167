// Tests of placing, digging, rotating and using blocks.
#include "engine/bodies/capsule_mover.h"
#include "engine/canvas/button.h"
#include "engine/graphics/camera.h"
#include "play/gameplay_state.h"
#include "player/hover/camera_events_sender.h"
#include "player/hover/doors_hover_action.h"
#include "player/hover/voxel_hover_action.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "ports/quests.h"
#include "ports/survival.h"
#include "tests/worlds/play.h"
#include "voxel/behaviours/one_time_spawner_events.h"
#include "voxel/behaviours/spawn_template.h"
#include "voxel/behaviours/voxel_events.h"

namespace {
using namespace Dunmarl;
using engine::vec2, engine::vec3;
using enum GameplayActionButton;

// Keeps the ids in the order of the calls, so that a test can check both which blocks were
// reported and when. The tests just declare it as a member of the fixture and don't hand it to
// anything.
struct CountingQuests : Quests {
  std::vector<int> put, destroyed;
  void OnBlockPut(std::uint16_t block) override { put.push_back(block); }
  void OnBlockDestroyed(std::uint16_t block) override { destroyed.push_back(block); }
};

// Stands for an object that isn't a voxel but can be dug and turned. OnDig only counts and doesn't
// destroy the object, so one cart can be dug and then turned in the same test.
struct TestCart : engine::Component, Removable {
  int dug = 0, turned = 0;
  DESCRIBE(TestCart, engine::Component, dug, turned)
  void OnDig() override { ++dug; }
  bool CanBeTurned() const override { return true; }
  void OnTurn() override { ++turned; }
};
REGISTER_COMPONENT(TestCart)

/// An object with an action that counts its calls.
struct Bell : engine::Referable {
  int rung = 0;
  void Ring() { ++rung; }
};

// As a base class it starts the game before the members of Building, such as `quests`, are
// constructed.
struct StartedGame : EngineTest {
  StartedGame() { Play::Start(); }
};

/// The player stands on a stone floor at the height 40. Positions in these tests are relative to
/// the floor's centre.
struct Building : StartedGame {
  static constexpr int Dirt = 1, Stone = 5, Algae = 167, Stairs = 300, Door = 370;

  // The floor reaches further along positive z because the player looks that way and most targets
  // are at z 2 or 3. HeldBlock is static, so it is set here for each test; otherwise the block
  // held by the previous test would remain.
  Building() {
    player = engine::FindTagged("Player");
    player->SetPosition({0, 60, 0});
    player->SetAngles({0, 0, 0});
    for (int x = -4; x <= 4; ++x)
      for (int z = -4; z <= 8; ++z) Play::Put(x, 40, z, Stone);
    camera = player->GetInChildren<engine::Camera>()->Owner();
    sender = player->Get<CameraEventsSender>();
    Stand({0, 0, 0});
    Play::Pass(1.5);  // the player is frozen until the ground is loaded
    ExampleInventory::HeldBlock = Dirt;
  }

  // The floor's cells are centred at y 40, so their top is at 40.5; the extra 0.01 keeps the
  // capsule from starting inside the floor. Half the height leads from the feet to the capsule's
  // centre, and subtracting `center` leads from there to the object's own position.
  void Stand(vec3 feet) {
    auto* body = player->Get<engine::CapsuleMover>();
    player->SetPosition(feet + vec3(0, 40.51f + body->height / 2, 0) - body->center);
  }
  /// Puts the camera at `from`, looking at `at`. Both are relative to the feet of a player who
  /// stands at the floor's centre.
  void Look(vec3 from, vec3 at) {
    // Here y 0 is the floor's surface at 40.5, while in Cell and At y 0 is the layer of cells
    // centred at 41. The middle of the cell (0, 0, 3) is therefore the point {0, 0.5, 3} in Look.
    camera->SetPosition(from + vec3(0, 40.5f, 0));
    camera->LookAt(at + vec3(0, 40.5f, 0));
    // Updates the aim at once, so a button pressed next acts on the new target without a frame in
    // between.
    sender->OnFrame();
  }
  // Puts the camera one unit above the player's position. Look adds 40.5 again, so it is
  // subtracted first: a player at y 41.5 gives 2 here and a camera at 42.5.
  void LookAt(vec3 at) { Look(player->Position() + vec3(0, 1 - 40.5f, 0), at); }

  static States::GameplayStateConnector& View() {
    return *engine::FindFirst<States::GameplayStateConnector>();
  }
  /// Clicks a button, and shows it before, as it may be hidden until the next frame.
  void Press(engine::Object* button) {
    button->SetActive(true);
    button->Get<engine::Button>()->Click();
  }
  void Add() { Press(View().addButton); }
  void Dig() { Press(View().digButton); }
  void Turn() { Press(View().rotateBlockButton); }
  static int At(int x, int y, int z) { return Cell(x, y, z).GetVoxel(); }
  // Play::Put takes world coordinates, but this takes a height above the floor: the block put at
  // (0, 41, 3) is read with At(0, 0, 3), and y -1 is the floor itself.
  static VoxelInfo Cell(int x, int y, int z) {
    return Engine::PositionToVoxelInfo(vec3(x, y + 41, z));
  }

  CountingQuests quests;
  engine::Ref<engine::Object> player, camera;
  engine::Ref<CameraEventsSender> sender;
};

TEST_F(Building, AHeldTorchLightsUp) {
  constexpr int Torch = 380;
  engine::Object& light = *player->Find("torch");
  // Dirt comes first to show that the light starts off, and stone comes last to show that it goes
  // off again after the torch.
  for (int held : {Dirt, Torch, Stone}) {
    ExampleInventory::HeldBlock = held;
    Frame();
    EXPECT_EQ(light.Active(), held == Torch) << held;
  }
  // Stone is still held here, so the message alone must switch the light on.
  player->Send("TorchOn");
  EXPECT_TRUE(light.Active());
}

TEST_F(Building, PlacesDigsAndRotatesBlocks) {
  LookAt({0, 0, 3});
  Add();
  EXPECT_EQ(At(0, 0, 3), Dirt);
  ExampleInventory::HeldBlock = Stairs;
  // The dirt fills z 2.5 to 3.5, so this point is on the face towards the player and the stairs
  // must go to z 2, not on top of the dirt.
  LookAt({0, 0.5f, 2.5f});  // the side of the dirt
  Add();
  ASSERT_EQ(At(0, 0, 2), Stairs);
  Frame();  // the stairs get their collider
  LookAt({0, 0.2f, 1.5f});
  EXPECT_TRUE(View().IsButtonShown(ROTATE_BUTTON));
  Turn();
  EXPECT_EQ(Cell(0, 0, 2).GetVoxelRotation(), 1);
  Dig();
  EXPECT_EQ(At(0, 0, 2), 0);
  // Comparing the whole lists also shows that turning the stairs was reported neither as placing
  // nor as destroying.
  EXPECT_EQ(quests.put, (std::vector{Dirt, Stairs}));
  EXPECT_EQ(quests.destroyed, std::vector{Stairs});
}

/// A catalogue in which algae are crafted. They can only be placed in water.
struct TestCatalogue : CraftingCatalogue {
  // The 7 must be the id that the test adds to the player's items. Other blocks get -1, which is
  // no craftable's id here.
  int GetCraftableIdFromBlock(std::uint16_t block) override {
    return block == Building::Algae ? 7 : -1;
  }
};

// Tries the same placement three times: on dry ground, where the count must stay 1; in water,
// where it drops to 0; and with nothing left.
TEST_F(Building, ACraftedBlockIsUsedUpOnlyWhenItWasPlaced) {
  TestCatalogue catalogue;
  PlayerItems& items = PlayerData::get().playerItems;
  items.AddCraftable(7, 1);
  ExampleInventory::HeldBlock = Algae;
  LookAt({0, 0, 3});
  Add();
  EXPECT_EQ(At(0, 0, 3), 0);
  EXPECT_EQ(items.GetCraftableCount(7), 1);
  EXPECT_TRUE(quests.put.empty());

  Play::Put(0, 41, 3, Engine::usefulIDs.waterBlockID);
  // Aims again because the target has changed from the floor to the water that now fills the cell.
  LookAt({0, 0, 3});
  Add();
  EXPECT_EQ(At(0, 0, 3), Algae);
  EXPECT_EQ(items.GetCraftableCount(7), 0);
  EXPECT_EQ(quests.put, std::vector{Algae});

  Add();  // none are left, so this opens the crafting panel
  Play::Pass(0.2);
  EXPECT_EQ(Play::Do("screen"), "States.PauseState");
}

TEST_F(Building, ABlockCantBePlacedInsideThePlayer) {
  Look({0, 5, -3}, {0, 0, 0});  // from behind the player, at the ground below the feet
  Add();
  EXPECT_EQ(At(0, 0, 0), 0);
  // The feet are now at 40.51 + 1.1 = 41.61, just above the top of the cell at 41.5, so the same
  // block fits below the player.
  Stand({0, 1.1f, 0});  // in the middle of a jump
  Look({0, 6, -3}, {0, 0, 0});
  Add();
  EXPECT_EQ(At(0, 0, 0), Dirt);
}

// The player stands in a one-cell shaft and must get a block overhead at cell height 2. With two
// layers of walls the ray leaves through the top: it is at height 3.45 when it reaches the wall's
// face at z 0.5. With three layers it hits the third one at height 2.3.
TEST_F(Building, ARoofCanBePlacedFromInsideAShaft) {
  struct {
    int walls;
    vec3 at;                    // the point that the player looks at
  } cases[] = {{2, {0, 9, 2}},  // the sky
               {3, {0, 3, 1}}};
  for (auto [walls, at] : cases) {
    for (int y = 41; y < 41 + walls; ++y)
      for (auto [x, z] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) Play::Put(x, y, z, Stone);
    Look({0, 1.6f, 0}, at);
    Add();
    EXPECT_EQ(At(0, 2, 0), Dirt) << walls;
    Dig();
    EXPECT_EQ(At(0, 0, 1), Stone) << "the walls stay";
    // Clears the roof's cell whatever Dig has done, so that the next case can't pass with the
    // block of this one.
    Play::Put(0, 43, 0, 0);
  }
  // The walls are three layers high by now, and 3.45 is above them too, so the ray still hits
  // nothing. The gap in the second layer is what makes the difference from the first case.
  Play::Put(1, 42, 0, 0);  // with a window, the player looks at the sky and places nothing
  Look({0, 1.6f, 0}, {0, 9, 2});
  Add();
  EXPECT_EQ(At(0, 2, 0), 0);
}

// The camera is 3.4 behind the player and the ray runs level at height 1.7, through both blocks.
// The first one it meets is at z -2, behind the player, and must be skipped in favour of the one
// at z 3.
TEST_F(Building, TheAimRayIgnoresBlocksBehindThePlayer) {
  Play::Put(0, 42, -2, Stone);
  Play::Put(0, 42, 3, Stone);
  Look({0, 1.7f, -3.4f}, {0, 1.7f, 9});
  EXPECT_EQ(sender->raycastHitInfo().voxelHit, Cell(0, 1, 3));
}

TEST_F(Building, ABlockCantBePlacedTooCloseToTheCamera) {
  auto* action = sender->GetHoverAction<VoxelHoverAction>();
  ASSERT_TRUE(action);
  // The distance is from the camera to the middle of the aimed block. A level view is tested on
  // both sides of 1.3, a view straight down needs more room: 2 is too close and 2.5 is enough.
  struct {
    float distance;
    bool steep, canAdd;
  } cases[] = {{1.29f, false, false}, {1.31f, false, true}, {2, true, false}, {2.5f, true, true}};
  for (auto [distance, steep, canAdd] : cases) {
    Play::Put(0, 42, 2, Stone);
    const vec3 cell = Cell(0, 1, 2).Position(), look = steep ? -engine::Up : engine::Forward;
    camera->SetPosition(cell - look * distance);
    // The second argument must not be parallel to the view, so a camera that looks straight down
    // takes Forward as its upper side.
    camera->SetRotation(engine::LookRotation(look, steep ? engine::Forward : engine::Up));
    // The aim is built by hand from the hit cell and the free one before it. The result then
    // depends on the camera's place and not on what a ray would hit.
    VoxelInfo aimed(Cell(0, 1, 2).index, Cell(0, 1, 1).index, *Cell(0, 1, 2).chunk);
    EXPECT_EQ(action->CanAddBlock(aimed), canAdd) << distance;
  }
}

TEST_F(Building, TheUseAndPlaceButtonsOpenAndCloseDoors) {
  PlayerData::get().playerItems.AddToBlocks(Door, 1);
  ExampleInventory::HeldBlock = Door;
  LookAt({0, 0, 3});
  Add();
  ASSERT_EQ(At(0, 0, 3), Door);
  Frame();  // the door gets its collider
  // The place button acts on the door instead of placing another block: the first press opens it
  // to rotation 1, the second closes it to 0. The frame after each press lets the collider follow
  // before the next aim.
  for (int rotation : {1, 0}) {
    LookAt({0, 1, 3});
    Add();
    EXPECT_EQ(Cell(0, 0, 3).GetVoxelRotation(), rotation);
    Frame();
  }
  LookAt({0, 1, 3});
  Press(View().useButton);
  EXPECT_EQ(Cell(0, 0, 3).GetVoxelRotation(), 1);
  Frame();
  // The door is open when the guard appears, so a press that got through would turn it back to 0.
  // The guard must stop both buttons but not digging.
  struct : DoorGuard {
    bool MayOpen(vec3) override { return false; }
  } guard;
  LookAt({0, 1, 3});
  Press(View().useButton);
  Add();
  EXPECT_EQ(Cell(0, 0, 3).GetVoxelRotation(), 1);
  Dig();
  EXPECT_EQ(At(0, 0, 3), 0);
}

TEST_F(Building, AnObjectInFrontOfThePlayerCanBeUsedInThirdPerson) {
  Play::Put(0, 41, 2, 1278);  // a changing room
  Play::Pass(0.2);
  for (float side : {0.0f, 180.0f}) {
    player->SetAngles({0, side, 0});
    // This `camera` is a point that hides the fixture's member of that name; Look still moves the
    // member. The line of sight runs 0.7 to the right and 2.2 above the floor, so it passes beside
    // the cell of the changing room. The button must depend on what is in front of the player:
    // after the turn by 180 degrees the room is behind.
    const vec3 ahead = player->Forward(), camera = player->Right() * 0.7f + vec3(0, 2.2f, 0);
    Look(camera - ahead * 2.0f, camera + ahead * 9.0f);
    EXPECT_EQ(View().IsButtonShown(USE_BUTTON), side == 0);
  }
}

TEST_F(Building, TheUseButtonSwitchesALampOn) {
  // World height 42 is cell height 1, whose middle is at 1.5 for LookAt. Using the lamp replaces
  // the block by another id.
  Play::Put(0, 42, 3, 1279);
  LookAt({0, 1.5f, 3});
  Press(View().useButton);
  EXPECT_EQ(At(0, 1, 3), 1280);
  LookAt({0, 0, 3});
  EXPECT_FALSE(View().IsButtonShown(USE_BUTTON));
}

TEST_F(Building, RemovableObjectsCanBeDugAndRotated) {
  auto& cart = engine::CreateObject("cart").Add<TestCart>();
  // The collider is on a child, so the ray hits the wheel and the cart has to be found through its
  // parent.
  engine::CreateObject("wheel", &cart.Owner()).Add<engine::BoxCollider>();
  cart.Owner().SetPosition({0, 42, 3});
  LookAt({0, 1.5f, 3});
  Add();
  Dig();
  Turn();
  EXPECT_EQ(std::pair(cart.dug, cart.turned), std::pair(1, 1));
  // The held dirt must not be placed against the cart, and digging the cart must not count as
  // destroying a block.
  EXPECT_EQ(quests.put.size() + quests.destroyed.size(), 0u);
}

TEST_F(Building, AWideObjectCanBeDugFromAnyPointOfIt) {
  constexpr int DuckGallery = 570, Swing = 1283;  // the gallery is nearly two cells wide
  // At 0.8 to the side the aimed point is already in the neighbouring cell, which starts at 0.5,
  // yet the gallery's own cell must be cleared.
  for (auto [thing, beside] :
       {std::pair{DuckGallery, 0.0f}, {DuckGallery, 0.8f}, {DuckGallery, -0.8f}, {Swing, 0.0f}}) {
    Play::Put(0, 41, 3, thing);
    Play::Pass(0.2);
    LookAt({beside, 0.2f, 3});
    Dig();
    EXPECT_EQ(At(0, 0, 3), 0) << thing << " " << beside;
    // A ray that missed the thing would go on to the floor and dig there.
    for (int x : {-1, 1}) EXPECT_EQ(At(x, -1, 3), Stone) << "the ground beside it";
  }
}

/// Aims at many points of each block, because some blocks are thin or have holes.
TEST_F(Building, EveryBlockCanBeAimedAtAndDug) {
  for (const Voxel* block : Engine::Blocks) {
    // The null check must come first, as the later conditions read the block. Water and blocks
    // that carry a spawner are left out of the test.
    if (!block || block->blockCategory == Category::none || block->editorOnly ||
        block->index == Engine::usefulIDs.waterBlockID || block->Owner().Get<SpawnTemplate>() ||
        block->Owner().Get<OneTimeSpawnerEvents>())
      continue;
    const int id = block->index;
    Play::Put(0, 41, 3, id);
    Play::Pass(0.1);
    // Tries 17 heights from 0.01 to 0.97, each at four places, and stops as soon as the block is
    // gone.
    for (float high = 0.01f; high < 1 && At(0, 0, 3) == id; high += 0.06f)
      for (vec2 place : {vec2(0, 3), {-0.42f, 3}, {0.42f, 3}, {0, 3.45f}}) {
        LookAt({place.x, high, place.y});
        const VoxelInfo& aimed = sender->raycastHitInfo().voxelHit;
        // Without this check a ray through a hole would dig the floor, which the following blocks
        // need.
        if (aimed && aimed.Position() == Cell(0, 0, 3).Position()) Dig();
      }
    EXPECT_EQ(At(0, 0, 3), 0) << block->VName;
    // Removes a block that couldn't be dug, so that one failure doesn't spread to the next block.
    Play::Put(0, 41, 3, 0);
  }
}

TEST_F(Building, RailsCantBeDugBelowATrain) {
  Play::Put(0, 41, 3, 350);
  auto& cart = engine::CreateObject("cart").Add<TestCart>();
  cart.Owner().Add<engine::BoxCollider>();
  // The case with the cart above the rails comes first because it must leave them in place for the
  // second, in which the cart is two cells away and the rails can be dug.
  for (float beside : {0.0f, 2.0f}) {
    cart.Owner().SetPosition({beside, 42, 3});
    Play::Pass(0.1);
    LookAt({0, 0.05f, 3});
    Dig();
    EXPECT_EQ(At(0, 0, 3), beside == 0 ? 350 : 0);
  }
  EXPECT_EQ(cart.dug, 0);
}

TEST_F(Building, TheAimedBlockHasAnOutline) {
  auto& frame = *engine::FindFirst<SelectedBlock>()->Owner().Get<engine::Model>();
  Play::Put(0, 41, 3, 320);  // a slab
  LookAt({0, 0.5f, 3});
  EXPECT_TRUE(frame.visible);
  // The slab fills 40.5 to 41, so the outline is 0.5 high plus a small margin, and its centre is
  // at 40.75.
  EXPECT_NEAR(frame.WorldBounds().size.y, 0.52f, 0.04f);  // half a cell and the outline's width
  EXPECT_NEAR(frame.WorldBounds().center.y, 40.75f, 0.001f);
  LookAt({0, 9, 3});
  EXPECT_FALSE(frame.visible);
}

struct TestSurvival : Survival {
  bool night = true;
  bool nightActivated() override { return night; }
};

TEST_F(Building, BuildingIsDisabledDuringMonsterNights) {
  // The allowed actions are set before the sender is initialized again, so that it sets itself up
  // with them.
  sender->allowedActions = {HoverActionType::SURVIVAL_COMMON};
  TestSurvival survival;
  sender->InitializeWithConnector(View(), *View().analog, *View().analogButton);
  EXPECT_TRUE(sender->GetHoverAction<VoxelHoverAction>());
  LookAt({0, 0, 3});
  Add();
  EXPECT_FALSE(View().IsButtonShown(ADD_BUTTON));
  EXPECT_EQ(At(0, 0, 3), 0);
  // Only the flag changes and the sender isn't initialized again, so the night must be asked for
  // anew at each aim.
  survival.night = false;
  LookAt({0, 0, 3});
  Add();
  EXPECT_EQ(At(0, 0, 3), Dirt);
}

TEST_F(Building, TheUseButtonPrefersAnAimedTargetToANearOne) {
  using enum Attention::Rank;
  // The rank decides first, even against a smaller number: Aimed at 2 beats Ahead at 1. Within one
  // rank the smaller number wins, as in the last pair. Together the pairs give the order Occupied,
  // Aimed, Ahead, AimedBeyond, Near.
  const std::pair<Attention, Attention> winnerAndLoser[] = {{{Aimed, 2}, {Ahead, 1}},
                                                            {{Ahead, 2}, {AimedBeyond, 3}},
                                                            {{AimedBeyond, 3}, {Near, 1}},
                                                            {{Occupied}, {Aimed}},
                                                            {{Near, 1}, {Near, 2}}};
  HoverActionsConnector offers(View(), *player->Get<PlayerMovement>(), {});
  auto ring = [](Bell& bell) { return ButtonAction::Of<&Bell::Ring>(bell); };
  for (const auto& [more, less] : winnerAndLoser)
    for (bool winnerFirst : {true, false}) {
      // New bells in each round start at zero, so the expected pair means exactly one ring of the
      // winner and none of the loser.
      Bell winner, loser;
      offers.OnBeforeActionsUpdate();
      if (winnerFirst) offers.EnableUseAction(ring(winner), more);
      offers.EnableUseAction(ring(loser), less);
      if (!winnerFirst) offers.EnableUseAction(ring(winner), more);
      offers.OnAfterActionsUpdate();
      Press(View().useButton);
      EXPECT_EQ(std::pair(winner.rung, loser.rung), std::pair(1, 0));

      offers.OnBeforeActionsUpdate();
      offers.OnAfterActionsUpdate();
      EXPECT_FALSE(View().IsButtonShown(USE_BUTTON)) << "an offer lasts for one frame";
    }
}
}  // namespace
