// The place, dig and fill buttons near a plan (a placed, unfinished blueprint).
#include "tests/crafting/hands.h"
#include "framework/config/translations_manager.h"
#include "player/hover/voxel_hover_action.h"
#include "player/input/mouse_look_controller.h"
#include "player/inventory/tickets_manager.h"
#include "screens/popups/toast_manager.h"

namespace {
using namespace Play;
using Dunmarl::Index;
using engine::vec3;
constexpr int Stone = 5, Dirt = 1;

/// Places the plan of a stone wall from (0, 80, 10) to (4, 82, 10), with the player in front of it.
struct BlueprintControls : GameTest {
  BlueprintControls() {
    Do("go 2 81 5");
    Cell(2, 80, 10);
    // All 5 * 3 * 1 = 15 blocks of the plan are stone, while the player holds dirt. The kind of a
    // new block therefore tells whether it came from the plan or from his hand.
    std::ranges::fill(wall->voxelsArray, Stone);
    // The plan is put into the cache under the path that belongs to its name, so it needs no file.
    // This must come before it is registered.
    engine::Resources::AddToCache(typeid(Dunmarl::BlueprintData), "Blueprints/Wall", wall);
    PlacedBlueprintData data;
    data.dataName = "Wall";
    // The middle of the wall, which reaches two blocks to either side and one up and down.
    data.position = {2, 81, 10};
    plans.RegisterBlueprint(data);
    Dunmarl::ExampleInventory::HeldBlock = Dirt;
    Pass(0.1);
  }

  std::shared_ptr<Dunmarl::BlueprintData> wall = std::make_shared<Dunmarl::BlueprintData>(5, 3, 1);
  BlueprintManager& plans = Manager::Get<BlueprintManager>();
  engine::Ref<engine::Object> player = ThePlayer();
};

TEST_F(BlueprintControls, ThePlaceButtonBuildsThePlanWhateverBlockIsHeld) {
  LookAt({3, 80, 10});
  Press(View().addButton);
  EXPECT_EQ(Cell(3, 80, 10), Stone);
  LookAt({3, 80, 10});  // aiming at a built block builds the next one
  Press(View().addButton);
  EXPECT_EQ(plans.placedBlueprints()[0]->placedVoxels(), 2);

  auto* hands = player->Get<CameraEventsSender>()->GetHoverAction<VoxelHoverAction>();
  const vec3 ahead(3, 80, 8), aside(-2, 81, 8);  // ordinary blocks in front of the plan
  for (vec3 block : {ahead, aside}) Put(int(block.x), int(block.y), int(block.z), Stone);
  LookAt(ahead);
  Press(View().addButton);
  // The block lies two cells before the plan but in nearly the same direction, so the press still
  // builds the plan.
  EXPECT_EQ(plans.placedBlueprints()[0]->placedVoxels(), 3) << "the player has hardly turned";
  // The order matters: once the player has looked aside, even the block straight ahead, which
  // built the plan a moment ago, counts as an ordinary one.
  for (vec3 block : {aside, ahead}) {
    LookAt(block);
    EXPECT_FALSE(hands->customAddAction) << "the player has turned to something else";
    EXPECT_FALSE(hands->customDeleteAction);
  }

  player->SetPosition({2, 81, -20});
  // The controller is updated directly, so that it sees the new position at once and the player
  // has no time to fall.
  player->Get<BlueprintController>()->OnFrame();
  EXPECT_FALSE(hands->customAddAction);
  EXPECT_FALSE(View().Get(GameplayActionButton::FILL_BLUEPRINT_BUTTON).offered);
}

TEST_F(BlueprintControls, AimingJustPastTheHighlightedBlockStillBuildsIt) {
  // One block stands behind the unbuilt wall and one beside it. Both can be aimed at, but only the
  // first lies in nearly the same direction as the highlighted block.
  Put(2, 81, 12, Stone);
  Put(6, 81, 9, Stone);
  Frame();
  LookAt({6, 81, 9});
  auto* hands = player->Get<CameraEventsSender>()->GetHoverAction<VoxelHoverAction>();
  EXPECT_FALSE(hands->customAddAction)
      << "the view direction is too far from the highlighted block";
  LookAt({2, 81, 12});
  Press(View().addButton);
  // The highlighted block of the lowest row is built, and the cell in front of the block that he
  // aimed at stays empty.
  EXPECT_EQ(Cell(2, 80, 10), Stone);
  EXPECT_EQ(Cell(2, 81, 11), 0);
}

TEST_F(BlueprintControls, APlayerBelowThePlanIsSentToTheArrow) {
  const Toast& toast = *Manager::Get<ToastManager>().toasterInstance();
  // The player stands six blocks below the lowest row and looks up past the plan, so the press can
  // only give him a hint.
  player->SetPosition({-4, 74, 5});
  LookAt({-4, 90, 6});
  Press(View().addButton);
  EXPECT_EQ(toast.Owner().GetInChildren<engine::Text>()->text,
            Common::Managers::TranslationsManager::GetText("blueprint.go.to.arrow", ""));
}

TEST_F(BlueprintControls, HoldingThePlaceButtonBuildsOnlyThePlan) {
  // Counts in a box around the plan. It begins at z = 6, so the stone under the player at z = 5
  // isn't counted.
  auto count = [this](int block) {
    int found = 0;
    for (int x = -2; x <= 6; ++x)
      for (int y = 78; y <= 86; ++y)
        for (int z = 6; z <= 12; ++z) found += Cell(x, y, z) == block;
    return found;
  };
  Put(2, 79, 5, Stone);  // the player stands on it
  // Takes back the player's own turn, so that he faces the wall, and tilts the view.
  player->GetInChildren<GameUI::MouseLookController>()->Turn({-player->Angles().y, 15});
  Pass(0.5);
  // Eight seconds are longer than the 15 blocks need. The button is thus still held when the plan
  // is finished, and no dirt may follow.
  Do("hold MouseRight 8");
  EXPECT_TRUE(plans.placedBlueprints().empty());
  EXPECT_EQ(count(Stone), 15);
  EXPECT_EQ(count(Dirt), 0);
  Do("hold MouseRight 0.1");
  EXPECT_EQ(count(Dirt), 1) << "a new press places the held block";
}

TEST_F(BlueprintControls, HoldingThePlaceButtonInsideAPlanBuildsAllAroundThePlayer) {
  auto block = std::make_shared<Dunmarl::BlueprintData>(3, 2, 3);
  std::ranges::fill(block->voxelsArray, Stone);
  engine::Resources::AddToCache(typeid(Dunmarl::BlueprintData), "Blueprints/Block", block);
  // The wall goes away first, so that the new plan is the only one and has index 0.
  plans.DeleteBlueprint({2, 80, 10});
  PlacedBlueprintData data;
  data.dataName = "Block";
  data.position = {2, 81, 5};
  plans.RegisterBlueprint(data);
  Put(2, 79, 5, Stone);   // the player falls onto it, in the middle of the plan
  Put(2, 81, 10, Stone);  // what he looks at doesn't matter
  player->GetInChildren<GameUI::MouseLookController>()->Turn({-player->Angles().y, 0});
  Pass(0.5);
  Do("hold MouseRight 8");
  ASSERT_EQ(plans.placedBlueprints().size(), 1u);
  // The plan has 3 * 2 * 3 = 18 blocks. It stays in the list because one of them can't be built
  // while the player is there.
  EXPECT_EQ(plans.placedBlueprints()[0]->placedVoxels(), 17) << "all but the one that he stands in";
}

TEST_F(BlueprintControls, APlayerWhoStandsInABegunPlanCanBuildBesideIt) {
  // The data is copied before the plan is deleted, as it belongs to the plan.
  PlacedBlueprintData data = plans.placedBlueprints()[0]->placedBlueprintData();
  plans.DeleteBlueprint({2, 80, 10});
  // The stone is put there before the plan is registered again, so the plan finds one of its
  // blocks already built.
  Put(0, 80, 10, Stone);  // the land has one of the floor's blocks
  plans.RegisterBlueprint(data);
  const PlacedBlueprint& plan = *plans.placedBlueprints()[0];
  Put(2, 79, 10, Stone);
  player->SetPosition({2, 81, 10});
  Pass(0.5);
  const vec3 near(7, 81, 6), other(-2, 81, 6), far(2, 81, 2);  // the hands don't reach the last
  for (vec3 block : {near, other, far}) Put(int(block.x), int(block.y), int(block.z), Stone);
  auto lookAndPress = [this](vec3 block) {
    // Looking away first makes each press independent of the one before it, since a player who has
    // just built and hardly turned goes on building.
    LookAt({9, 81, 10});  // away from where he has just built
    LookAt(block);
    Press(View().addButton);
  };
  lookAndPress(other);
  // One block was found in the land and one is built by this press, which makes 2.
  EXPECT_EQ(plan.placedVoxels(), 2)
      << "it isn't begun, so the player may not know yet how to build";
  lookAndPress(near);
  EXPECT_EQ(plan.placedVoxels(), 2);
  // The plan is now begun, so aiming at another block within reach places the held dirt at the
  // side that faces the player.
  EXPECT_EQ(Cell(6, 81, 6), Dirt);
  lookAndPress(far);
  EXPECT_EQ(plan.placedVoxels(), 3) << "he can't mean to place a block there";
}

TEST_F(BlueprintControls, AFlowerBeforeAPlanIsNotInTheWay) {
  constexpr int Flower = 150;
  Put(3, 80, 9, Flower);
  LookAt({3, 80, 10});
  Press(View().addButton);
  EXPECT_EQ(Cell(3, 80, 10), Stone);
  // The view passes through the flower to the plan, and building must not replace it.
  EXPECT_EQ(Cell(3, 80, 9), Flower);

  Put(3, 80, 12, Stone);
  plans.DeleteBlueprint({3, 80, 10});
  // The cache shares this object, so plans named Wall now consist of flowers.
  std::ranges::fill(wall->voxelsArray, Flower);
  PlacedBlueprintData data;
  data.dataName = "Wall";
  data.position = {2, 81, 10};
  plans.RegisterBlueprint(data);
  // The second press aims at the flower that the first one built. It must build the next one
  // instead of the same one again.
  for (int i = 0; i < 2; ++i) {
    LookAt({3, 80, 10});
    Press(View().addButton);
  }
  EXPECT_EQ(Cell(3, 80, 10), Flower) << "the plan's own flower isn't built over";
  EXPECT_EQ(plans.placedBlueprints()[0]->placedVoxels(), 2);
}

TEST_F(BlueprintControls, PlansAreBuiltByHandInGamesWithMonsterNights) {
  auto& sender = *player->Get<CameraEventsSender>();
  // The allowed actions are changed before the controls are connected again, so that the new
  // connection uses them.
  sender.allowedActions = {HoverActionType::SURVIVAL_COMMON};
  sender.InitializeWithConnector(View(), *View().analog, *View().analogButton);
  LookAt({3, 80, 10});
  Press(View().addButton);
  EXPECT_EQ(Cell(3, 80, 10), Stone);
}

TEST_F(BlueprintControls, DiggingAPlanDeletesItAfterConfirmation) {
  // The first answer refuses and the second confirms. The check at the start of the second round
  // shows that the refusal kept the plan.
  for (const char* answer : {"leftButton", "rightButton"}) {
    ASSERT_EQ(plans.placedBlueprints().size(), 1u);
    LookAt({3, 80, 10});
    Press(View().digButton);
    Pass(0.2);
    Do(std::string("press ") + answer);
    Pass(0.2);
  }
  EXPECT_TRUE(plans.placedBlueprints().empty());
  EXPECT_EQ(Cell(3, 80, 10), 0);
}

TEST_F(BlueprintControls, APlanBuildsItselfForTickets) {
  auto& tickets = Manager::Get<TicketsManager>();
  // Adds only the difference, so the player has exactly 20 tickets whatever he had before.
  tickets.AddTickets(20 - tickets.ownedTickets());
  // The first round declines and keeps all 20 tickets. The second accepts and pays 15, one for
  // each block of the wall, which leaves 5.
  for (int left : {20, 5}) {
    LookAt({3, 80, 10});
    Press(View().fillBlueprintButton);
    Pass(0.2);
    Do(left == 20 ? "press leftButton" : "press rightButton");
    Pass(0.2);
    EXPECT_EQ(tickets.ownedTickets(), left);
  }
  LookAt({3, 80, 10});
  Press(View().digButton);
  Pass(0.2);
  EXPECT_TRUE(States::IsPlaying()) << "nobody asks whether to delete what was paid for";
  // The plan builds itself over time, so the test waits before it looks for the finished wall.
  Pass(4);
  EXPECT_TRUE(plans.placedBlueprints().empty());
  EXPECT_EQ(Cell(3, 82, 10), Stone);
}

TEST_F(BlueprintControls, AllMissingTicketsCanBeBoughtAtOnce) {
  auto& tickets = Manager::Get<TicketsManager>();
  // With 4 tickets the player can't pay the 15 that the wall costs, so the game offers to sell him
  // some.
  tickets.AddTickets(4 - tickets.ownedTickets());
  Do("coins 1000");
  const std::string before = Do("coins");
  LookAt({3, 80, 10});
  Press(View().fillBlueprintButton);
  Pass(0.2);
  Do("press rightButton");
  Pass(0.2);
  Do("press unlockButton");
  Pass(4);
  // The whole price of 15 is bought, at 10 coins each, and not just the 11 that are missing. His
  // own 4 tickets are therefore left.
  EXPECT_EQ(tickets.ownedTickets(), 4) << "15 bought for 150 coins, and spent";
  EXPECT_EQ(std::stoi(before) - std::stoi(Do("coins")), 150);
  EXPECT_TRUE(plans.placedBlueprints().empty());
}
}  // namespace
