// Tests what is undone when a world is left unsaved, restarted or deleted, and what stays.
#include <set>

#include "interactive/opened_chests.h"
#include "interactive/pickups.h"
#include "mobs/pets/pettable.h"
#include "player/player.h"
#include "ports/soft_currency.h"
#include "tests/worlds/play.h"
#include "worlds/screens/reset_world_popup_state.h"

namespace {
using namespace Play;

struct UnsavedWorlds : GameTest {
  const std::string first = Worlds().GetCurrentWorld().uniqueId;
  static std::size_t DroppedItems() { return engine::FindFirst<Pickups>()->Count(); }
  // Goes to a newly added world and back, so that the first world is loaded again from what is
  // stored.
  void LeaveUnsavedAndReturn() {
    Enter(Worlds().AddNewUserWorld("Other", "flat"), false);
    Enter(first, false);
  }
};

TEST_F(UnsavedWorlds, DroppedCoinsAreNeitherLostNorPaidTwice) {
  Do("go 0 80 0");
  // This block gives the coins something to lie on, one cell above it.
  Put(8, 75, 0, 5);
  const int coins = SoftCurrency::get().GetSoftCurrency();
  Pickups::Drop(CoinPickup(7), {8, 76, 0}, engine::vec3(0));
  Do("world save");
  Pickups::Drop(CoinPickup(20), {8, 76, 0}, engine::vec3(0));
  LeaveUnsavedAndReturn();
  EXPECT_EQ(DroppedItems(), 2u) << "the coins dropped after the save count, too";
  // The player arrives just above the coins and collects both drops within the two seconds: 7 + 20
  // = 27.
  Do("go 8 77 0");
  Pass(2);
  EXPECT_EQ(SoftCurrency::get().GetSoftCurrency(), coins + 27);
  // The last save still has the 7 coins lying there, but they have been paid out since. If they
  // came back, they could be collected a second time.
  LeaveUnsavedAndReturn();
  EXPECT_EQ(DroppedItems(), 0u);
}

TEST_F(UnsavedWorlds, CraftedBlocksStayAndOtherBlocksAreRestored) {
  constexpr int Air = 0, Stone = 5, Piano = 415, Lamp = 473;
  // If either the saved or the changed block is a crafted one (Piano or Lamp), the change stays;
  // otherwise the saved block returns. So Piano to Stone stays Stone, but Air to Stone becomes Air
  // again.
  const struct {
    int saved, changed, returned;
  } cases[] = {{Air, Piano, Piano}, {Piano, Air, Air},     {Air, Stone, Air},
               {Stone, Air, Stone}, {Stone, Piano, Piano}, {Piano, Stone, Stone},
               {Piano, Lamp, Lamp}};
  Do("go 0 80 0");
  for (int i = 0; i < int(std::size(cases)); ++i) Put(i, 75, 0, cases[i].saved);
  Put(0, 75, 2, Piano);
  Do("world save");
  for (int i = 0; i < int(std::size(cases)); ++i) Put(i, 75, 0, cases[i].changed);
  // The cell is looked up anew at each call, because the chunk it points to doesn't outlast a
  // change of world.
  auto rotatedCell = [] { return Dunmarl::Engine::PositionToVoxelInfo(0, 75, 2); };
  // The id is the same as in the save and only the rotation differs, which must be kept as well.
  rotatedCell().chunk->SetVoxel(rotatedCell().index, Piano, true, 2);
  int ground = 79;  // the ground in a chunk that was never stored
  while (Cell(20, ground, 20) == Air) --ground;
  // The neighbour shows that keeping one crafted block leaves the rest of the generated chunk as
  // it was.
  const int beside = Cell(20, ground, 21);
  Put(20, ground, 20, Piano);
  // The second visit shows that the kept blocks were themselves stored and not just carried over
  // once.
  for (int visit = 0; visit < 2; ++visit) {
    LeaveUnsavedAndReturn();
    for (int i = 0; i < int(std::size(cases)); ++i)
      EXPECT_EQ(Cell(i, 75, 0), cases[i].returned) << i;
    EXPECT_EQ(rotatedCell().GetVoxelRotation(), 2);
    EXPECT_EQ(Cell(20, ground, 20), Piano);
    EXPECT_EQ(Cell(20, ground, 21), beside);
  }
}

TEST_F(UnsavedWorlds, VehiclesAndPetsAreLiftedOutWhenTheirCaveIsFilledAgain) {
  Enter(Worlds().AddNewUserWorld("Flat", "flat"));
  const std::string flat = Worlds().GetLoadedWorld()->uniqueId;
  Do("go 0 20 0");
  int ground = 30;
  while (Cell(0, ground, 0) == 0) --ground;
  // The save holds solid ground. The cave is dug after it and so is filled again on the return,
  // while the vehicles and the pet inside have been stored in the meantime.
  Do("world save");
  for (int x : {-12, 11}) Cell(x, ground - 8, -4);  // waits until the chunk is loaded
  // The cave spans 24 cells in x, from -12 to 11, the same two ends that were waited for above.
  // The vehicles stand in it at x = -9, -3, 3 and 9.
  Do(engine::Join("dig -12 ", ground - 8, " -4 24 5 8"));
  const char* parked[] = {"Car", "Bus", "Helicopter", "Tank"};
  for (int i = 0; i < 4; ++i)
    Do(engine::Join("place ", i * 6 - 9, " ", ground - 6, " 0 vehicles/", parked[i], "/",
                    parked[i]));
  Do(engine::Join("creature Sheep 10 ", ground - 7, ".5 2"));
  // Other sheep may walk on the surface, so the one in the cave is told apart by its height.
  for (auto* sheep : engine::FindAll<Pettable>())
    if (sheep->Owner().Position().y < float(ground)) {
      sheep->ForceTamed();
      sheep->MoveModeChange();  // tells the sheep to stay where it is
    }
  Pass(2);
  // The pets are stored at once, as when a pet hatches.
  Manager::Get<STManager>().Module("pets")->SaveNow();
  Enter(first, false);
  Enter(flat, false);
  Do("go 0 20 0");
  Pass(6);
  for (const char* name : parked) {
    const engine::Object* vehicle = engine::FindObject(name);
    ASSERT_TRUE(vehicle) << name;
    // The two limits mean standing on the surface: neither stuck in the filled ground nor left
    // high in the air.
    EXPECT_GT(vehicle->Position().y, ground + 0.5f) << name;
    EXPECT_LT(vehicle->Position().y, ground + 3) << name;
  }
  const auto animals = engine::FindAll<Pettable>();
  const auto pet = std::ranges::find_if(animals, &Pettable::tamed);
  ASSERT_NE(pet, animals.end());
  EXPECT_GT((*pet)->Owner().Position().y, ground);
}

TEST_F(UnsavedWorlds, PetsWonSinceTheLastSaveStay) {
  Do("go 0 80 0");
  Pass(2);
  Do("world save");
  const engine::vec3 feet = Player::get()->Feet();
  for (const char* kind : {"Sheep", "Dragon"})  // the sheep is tamed, and the dragon hatches
    Do(engine::Join("creature ", kind, " ", feet.x + 2, " ", feet.y + 1, " ", feet.z));
  Pass(0.1);
  // One attempt may not tame a sheep, so up to nine are made, ending at the first success. The
  // dragon is skipped, as it needs no taming.
  for (auto* pet : engine::FindAll<Pettable>())
    for (int i = 0; i < 9 && pet->KindName() == "Sheep" && !pet->tamed(); ++i) pet->Tame();
  LeaveUnsavedAndReturn();
  Pass(3);
  std::set<std::string> kinds;
  for (const auto* pet : engine::FindAll<Pettable>())
    if (pet->tamed()) kinds.insert(pet->KindName());
  EXPECT_EQ(kinds, (std::set<std::string>{"Dragon", "Sheep"}));
}

TEST_F(UnsavedWorlds, RestartingAWorldRestoresItsChestsAndRemovesDroppedItems) {
  const std::string cell = "0,0,0|0,1,0|3,4,3";
  // The opened chest and the coins are both in place before the save, so restarting must undo even
  // what was saved.
  OpenedChests::get().AddOpening(cell);
  Pickups::Drop(CoinPickup(7), {8, 76, 0});
  Do("world save");
  Worlds().RestartCurrentWorld();
  WaitForWorld();
  EXPECT_TRUE(OpenedChests::get().CanPutChestThere(cell));
  EXPECT_EQ(DroppedItems(), 0u);
}

TEST_F(UnsavedWorlds, PeopleOfADeletedFirstWorldDontAppearInTheNextWorld) {
  // Without this check, the last one would also pass if the object had never existed.
  EXPECT_TRUE(engine::FindObject("first-world"));
  Enter(Worlds().AddNewUserWorld("Second", "flat"));
  Worlds().DeleteWorld(first);
  Worlds().ResetCurrentWorld(false);
  WaitForWorld();
  EXPECT_FALSE(engine::FindObject("first-world"));
}

TEST_F(UnsavedWorlds, TheResetPopupLoadsTheLastSave) {
  // The popup resets either at once or after its button is pressed. Both ways must drop the block,
  // which is put after the last save.
  for (bool instant : {false, true}) {
    Do("go 0 80 0");
    Put(2, 75, 0, 5);
    auto parameter = std::make_shared<States::ResetWorldPopUpStateStartParameter>();
    parameter->instantTestWorldReset = instant;
    Manager::Get<StateMachineManager>().PushState<States::ResetWorldPopUpState>(parameter);
    Pass(0.3);
    if (!instant) Do("press resetButton");
    WaitForWorld();
    Do("go 0 80 0");
    EXPECT_EQ(Cell(2, 75, 0), 0) << instant;
  }
  // The log is checked once at the end and so covers both rounds.
  EXPECT_EQ(log.find("error"), std::string::npos) << log;
}

}  // namespace
