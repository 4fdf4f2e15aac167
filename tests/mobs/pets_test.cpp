// Taming, pets that follow or wait, and the list of pets.

#include <random>

#include "common/core/fill_in.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/canvas/text.h"
#include "framework/config/translations_manager.h"
#include "interactive/interactive_object.h"
#include "interactive/pickups.h"
#include "mobs/following.h"
#include "mobs/mob_navigator.h"
#include "mobs/pets/pet_manager.h"
#include "mobs/pets/pet_unlocked_notification.h"
#include "mobs/pets/pets_list.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "ports/advertising.h"
#include "ports/quests.h"
#include "screens/popups/toast_manager.h"
#include "tests/engine/victim.h"
#include "tests/player/riding.h"
#include "tests/worlds/play.h"
#include "voxel/core/standing.h"

namespace {
using namespace Play;
using engine::vec3;

// Asks for the player at every call, so the result follows him after moves and restarts, and a
// test must store it to compare it later.
vec3 Feet() { return Player::get()->Feet(); }

// Dereferences the Pettable without a check, so the kind must have that component from its
// template. Tests call it as ::Spawn when they need an exact position, because the fixture's own
// Spawn hides it.
Pettable& Spawn(const char* kind, vec3 position) {
  return *MobsManager::get()
              ->Spawn({.kind = MobsContainer::GetMobByName(kind), .position = position})
              ->Owner()
              .Get<Pettable>();
}

// Sees just the pets that exist as objects at this moment; one that was left far away or in
// another world isn't counted. Tests therefore call it again after each restart or long way
// instead of keeping references.
std::vector<Pettable*> TamedPets() {
  auto all = engine::FindAll<Pettable>();
  std::erase_if(all, [](const Pettable* pet) { return !pet->tamed(); });
  return all;
}

// The limit of nine strokes lets a test go on when taming fails, so a caller that depends on the
// result must check tamed() itself. The pauses give the animal time to react between strokes.
void StrokeUntilTame(Pettable& pet) {
  for (int i = 0; i < 9 && !pet.tamed(); ++i) {
    pet.Tame();
    Pass(0.5);
  }
}

/// Holds the pet still before the player, away from all others, and presses E.
void StrokeByKey(Pettable& pet) {
  // With the other pets inactive, the key can't reach one of them instead. They stay inactive
  // afterwards, so this suits tests that need no other pet later.
  for (Pettable* other : engine::FindAll<Pettable>()) other->Owner().SetActive(other == &pet);
  // A mob whose behaviour is off doesn't walk out of reach during the wait before the key is
  // pressed.
  pet.Owner().Get<Mob>()->SetEnabled(false);
  pet.Owner().SetPosition(Feet() + 2.0f * Player::get()->Owner().Forward());
  // Time must pass between moving the pet and pressing the key, so that the game can notice what
  // stands before the player.
  Pass(0.6);
  Do("hold E 0.1");
}

/// The text of the pets' notice; empty while it isn't shown.
std::string Notice() {
  // The notification object is expected to exist even while it is hidden; showing() alone decides
  // whether its text counts.
  const auto* notice = engine::FindFirst<PetUnlockedNotification>();
  return notice->showing() ? notice->Owner().GetInChildren<engine::Text>()->text : "";
}

/// Puts the player onto the ground, the roof or the water there, looking east.
void Visit(float x, float z) {
  using enum Dunmarl::Standing::Matter;
  vec3 position(x, 60, z);
  // The first leg starts at height 60 and goes down until it meets something. If that is a cell
  // that isn't loaded, say at height 30, the second leg takes the player to 30, waits for the
  // terrain and goes on downwards from there.
  for (int leg = 0; leg < 2; ++leg) {  // low terrain isn't loaded while the player is high above
    Do(engine::Join("go ", x, " ", position.y, " ", z));
    Play::Pass(3);
    // Tree cells are passed like air, so the player lands on the ground below a tree and not in
    // its crown. Water and cells that aren't loaded end the descent too.
    while (Dunmarl::Standing::At(position) == Air || Dunmarl::Standing::At(position) == Tree)
      --position.y;
    if (Dunmarl::Standing::At(position) != NotLoaded) break;
  }
  // A block's centre is at its whole-numbered position, so half a unit more is its upper face,
  // where the feet belong.
  Player::get()->SetDown(position + 0.5f * engine::Up, 90);
}

struct PetsTest : GameTest {
  // Every test begins on the ground at the origin, so the distances in the tests are measured from
  // loaded terrain and not from wherever the game starts.
  PetsTest() { Visit(0, 0); }
  /// Spawns an animal near the player.
  Pettable& Spawn(const char* kind) { return ::Spawn(kind, Feet() + vec3(1.5f, 0.5f, 1.5f)); }
  Pettable& Sheep() { return Spawn("Sheep"); }
  /// Builds a level floor high above the terrain, and puts the player in its middle, which it
  /// returns.
  static vec3 MakeFloor() {
    // The floor reaches from -12 to 12 both ways, which makes 25 x 25 blocks. Their centres are at
    // height 60, so the feet stand at 60.5.
    constexpr int Height = 60, Stone = 5, Edge = 12;
    const vec3 middle{0, Height + 0.5f, 0};
    Player::get()->SetDown(middle);
    for (int x = -Edge; x <= Edge; ++x)
      for (int z = -Edge; z <= Edge; ++z) Put(x, Height, z, Stone);
    return middle;
  }
};

TEST_F(PetsTest, ATamedFishStaysInItsPond) {
  // The pond begins two cells beside the player and spans seven, from 3 cells before him to 3
  // behind along z, so he stands next to the water and not in it.
  const auto corner = Dunmarl::Index(glm::round(Feet())) + Dunmarl::Index(2, 0, -3);
  // Four layers below the corner's height are filled and eight above it are cleared, so that
  // neither a slope nor a tree reaches into the pond.
  for (int x = 0; x < 7; ++x)
    for (int z = 0; z < 7; ++z)
      for (int y = -4; y < 8; ++y) Put(corner.x + x, corner.y + y, corner.z + z, y < 0 ? 12 : 0);
  // This is about 7.7 units from the player's feet, so the check for less than 5 passes only if
  // the fish swims towards him.
  Pettable& fish = ::Spawn("Fish", corner.ToVector3() + vec3(5, -2.4f, 5));
  Pass(8);
  EXPECT_LT(glm::distance(fish.Owner().Position(), Feet()), 5)
      << "the fish didn't come to the player";
  StrokeUntilTame(fish);
  EXPECT_TRUE(fish.tamed());
  // A tamed fish neither follows nor becomes the chosen pet, although it is the first one tamed
  // here. A sheep in the same place gets both.
  EXPECT_FALSE(fish.following());
  EXPECT_FALSE(fish.isSpecialPet());
  // An animal that follows would be brought along over these 30 units; the fish must still be in
  // the water after ten seconds.
  Do("go 30 60 0");
  Pass(10);
  const vec3 position = fish.Owner().Position();
  EXPECT_EQ(Dunmarl::Standing::At(position + 0.2f * engine::Up), Dunmarl::Standing::Matter::Water);
  // The far bottom cell of the pond is about 9.4 units from the corner, so 12 covers the whole
  // pond but not a fish that was taken along.
  EXPECT_LT(glm::distance(position, corner.ToVector3()), 12);
}

TEST_F(PetsTest, AHenLaysAgainAfterTheClockWasSetBack) {
  Sheep().ForceTamed();  // else the hen would be the chosen pet, which has no stroke button
  Pettable& hen = Spawn("Chicken");
  StrokeUntilTame(hen);
  // Adds the eggs the player has to those lying in the world, so the sum is the same whether or
  // not he has already picked one up.
  auto eggs = [] {
    int count = std::stoi(Do("have Egg"));
    engine::FindFirst<Pickups>()->ForEach([&](const Pickup& pickup, vec3) {
      count += pickup.kind == PickupKind::Resource && pickup.id == 10;
    });
    return count;
  };
  // The strokes that tamed the hen have produced the first egg, and with it the cooldown has
  // begun.
  ASSERT_EQ(eggs(), 1);
  StrokeByKey(hen);
  EXPECT_EQ(eggs(), 1) << "the cooldown is running";
  // Sets the clock back by 86400 seconds, one day. The moment of the last egg now lies in the
  // future, and a cooldown that merely waited for it to pass would block the hen for more than a
  // day.
  engine::Clock::UseSteppedTime(engine::Clock::UtcNow() - 86400);
  StrokeByKey(hen);
  EXPECT_EQ(eggs(), 2);
}

TEST_F(PetsTest, FiveStrokesTameASheepWhichThenFollows) {
  Pettable& sheep = Sheep();
  Pass(1);
  int strokes = 0;
  // Counts the strokes itself instead of calling StrokeUntilTame, because the number matters here
  // and the distance is checked after each one.
  while (!sheep.tamed() && strokes < 9) {
    sheep.Tame();
    ++strokes;
    Pass(0.5);
    EXPECT_LT(glm::distance(sheep.Owner().Position(), Feet()), 5) << "the sheep ran out of reach";
  }
  EXPECT_GE(strokes, 4);
  EXPECT_LE(strokes, 5);
  EXPECT_TRUE(sheep.isSpecialPet());
  EXPECT_TRUE(sheep.following());

  for (const char* far :
       {"go 40 60 0", "go 400 60 0", "go 0 200 0"}) {  // a short and a long way, and into the sky
    Do(far);
    Pass(8);
  }
  // Followers stay on the ground while the player is in the sky, so he must land before the
  // distance to his pet means anything.
  Visit(-300, 5);
  Pass(8);
  // Looks the pet up again, since it may be a new object after such distances. A count of one also
  // rules out a copy left at an earlier stop.
  ASSERT_EQ(TamedPets().size(), 1u);
  EXPECT_LT(glm::distance(TamedPets()[0]->Owner().Position(), Feet()), 30);
}

TEST_F(PetsTest, AShyAnimalRunsAwayAfterAStroke) {
  // On the bare floor no slope, tree or water can stop the animal, so the distance it gains
  // depends on its flight alone.
  const vec3 floor = MakeFloor();
  for (const char* kind : {"Chicken", "Horse", "Goose"}) {
    Pettable& animal = ::Spawn(kind, floor + vec3(2, 0, 0));
    Pass(0.5);
    animal.Tame();
    Pass(2.5);
    EXPECT_GT(glm::distance(animal.Owner().Position(), Feet()), 5) << kind;
    // Removes the animal before the next kind is spawned, so that each one is tested alone.
    engine::Destroy(&animal.Owner());
  }
}

TEST_F(PetsTest, OnlyStrokesOfWildAnimalsCountForQuests) {
  // Nothing here hands the counter to the game: creating a Quests object is enough for strokes to
  // be reported to it, and it must live as long as they are given.
  struct Counter : Quests {
    void IncreaseQuestOfType(QuestType type, int by) override {
      if (type == QuestType::PetXTimes) strokes += by;
    }
    int strokes = 0;
  } counter;
  Pettable& sheep = Sheep();
  for (int i = 0; i < 9; ++i) sheep.Tame();
  // The sheep is tame after four strokes, so the other five of the nine aren't reported.
  EXPECT_EQ(counter.strokes, 4);
}

TEST_F(PetsTest, FollowersStayOnTheGroundWhileThePlayerFliesHigh) {
  Sheep().ForceTamed();
  // The recruit counts as tamed as well, so the loop below checks both kinds of follower: a pet
  // and a soldier.
  MobsManager::get()->Spawn({.kind = MobsContainer::GetMobByName("Soldier"), .position = Feet()});
  for (const char* command : {"go 0 75 0", "go 30 75 0", "go 30 200 0"}) {
    Do(command);
    // Looks at the height 20 times within 8 seconds after each command, because a follower might
    // be lifted to the player and fall back between two checks.
    for (int i = 0; i < 20; ++i) {
      Pass(0.4);
      for (const Mob* mob : engine::FindAll<Mob>())
        ASSERT_FALSE(mob->IsTamed() && mob->groundPosition().y > 55)
            << mob->KindName() << " after " << command;
    }
  }
  Visit(30, 0);
  Pass(5);
  // Counts animals alone, so the soldier isn't expected in this number.
  ASSERT_EQ(TamedPets().size(), 1u);
  EXPECT_LT(glm::distance(TamedPets()[0]->Owner().Position(), Feet()), 23);
}

/// The camera is behind the player, so followers must not stand there.
TEST_F(PetsTest, FollowersStandBesideThePlayerAndNotInHisView) {
  // The horse is tamed first and becomes the chosen pet. The two sheep are tamed by strokes, which
  // adds them without replacing it, so three pets follow.
  const vec3 floor = MakeFloor();
  ::Spawn("Horse", floor + vec3(4, 0, 0)).ForceTamed();
  StrokeUntilTame(::Spawn("Sheep", floor + vec3(4, 0, 1)));
  StrokeUntilTame(::Spawn("Sheep", floor + vec3(4, 0, -1)));
  // The first call comes right after the pets were placed and asks for more distance; the second
  // allows for pets that have walked there by themselves.
  auto expectBeside = [&](float minOffset) {
    const auto pets = TamedPets();
    ASSERT_EQ(pets.size(), 3u);
    const engine::Object& player = Player::get()->Owner();
    for (const Pettable* pet : pets) {
      const vec3 offset = player.ToLocal(pet->Owner().Position());
      // In the player's own axes x points sideways and z forwards. With a minimum of 2.5, a pet at
      // x = 1, z = -3 stands behind him and fails, while x = -3, z = -3 is far enough to the side.
      EXPECT_TRUE(std::abs(offset.x) > minOffset || offset.z > 0) << offset.x << " " << offset.z;
      EXPECT_LT(glm::length(offset), 9);
      for (const Pettable* other : pets) {
        const float spacing = glm::distance(pet->Owner().Position(), other->Owner().Position());
        // The inner loop also meets the pet itself, at distance 0, which must not count as
        // crowding.
        EXPECT_TRUE(other == pet || spacing > 1) << spacing;
      }
    }
  };
  // Moves the player 9 units back, away from the pets, so that BringToPlayer really has to choose
  // new places for them.
  Player::get()->SetDown(floor + vec3(0, 0, -9), 0.0f);
  for (Pettable* pet : TamedPets()) BringToPlayer(*pet->Owner().Get<Mob>(), *Player::get());
  expectBeside(2.5f);
  Do("hold W 2.5");
  Pass(6);
  expectBeside(1.2f);
}

TEST_F(PetsTest, AWaitingPetIsStoredWhereItWaits) {
  Pettable& first = Sheep();
  StrokeUntilTame(first);
  Pettable& second = Sheep();
  StrokeUntilTame(second);
  // The first tamed sheep keeps its rank as the chosen pet; a later one tamed by strokes just
  // joins.
  EXPECT_FALSE(second.isSpecialPet());
  second.MoveModeChange();
  const vec3 position = second.Owner().Position();
  ASSERT_TRUE(Worlds().SaveWorldAndData());
  // From here on the references first and second belong to a game that has ended, so the pets are
  // looked up again.
  CloseAndStart();
  Pass(4);
  auto pets = TamedPets();
  ASSERT_EQ(pets.size(), 2u);
  // Ids rise in the order of taming, so sorting puts the chosen sheep first, whatever order the
  // search returns.
  std::ranges::sort(pets, {}, &Pettable::id);
  EXPECT_TRUE(pets[0]->isSpecialPet());
  EXPECT_TRUE(pets[0]->following());
  EXPECT_FALSE(pets[1]->isSpecialPet());
  EXPECT_FALSE(pets[1]->following());
  EXPECT_LT(glm::distance(pets[1]->Owner().Position(), position), 12);

  Pettable& third = Sheep();
  third.ForceTamed();
  // Numbering goes on after a restart. If it began anew, the third sheep could get the id of a
  // stored one.
  EXPECT_EQ(third.id(), 3);
  // The former chosen pet needs a moment to disappear. The waiting sheep and the new one are left,
  // which makes two.
  Pass(0.1);
  EXPECT_EQ(TamedPets().size(), 2u) << "the new chosen pet replaces the former one";
}

TEST_F(PetsTest, OnlyTheChosenPetNeverGoesWild) {
  Pettable &chosen = Sheep(), &other = Sheep();
  StrokeUntilTame(chosen);
  StrokeUntilTame(other);
  EXPECT_EQ(Notice(), "") << "sheep are unlocked from the start";
  // Builds the expected notice from the same translation and title as the game, so the test
  // doesn't depend on the wording.
  auto aboutSheep = [](const char* key) {
    return Common::Utils::FillIn(Common::Managers::TranslationsManager::GetText(key, "?"),
                                 PetsList::TitleOf("Sheep"));
  };
  // Both get the same limit of 40 seconds, so that the rank of the chosen pet is the one thing
  // that can save it.
  chosen.goWildAfter = other.goWildAfter = 40;
  // After 35 seconds the warning is due but the limit isn't reached; 6 more make 41, which is past
  // it.
  Pass(35);
  EXPECT_EQ(Notice(), aboutSheep("pets.lonely"));
  Pass(6);
  EXPECT_EQ(Notice(), aboutSheep("pets.gone.wild"));
  EXPECT_TRUE(chosen.tamed());
  EXPECT_FALSE(other.tamed());
  // After a restart just the chosen sheep may return, or the other one would have been stored as
  // tame.
  ASSERT_TRUE(Worlds().SaveWorldAndData());
  CloseAndStart();
  Pass(4);
  EXPECT_EQ(TamedPets().size(), 1u);
}

TEST_F(PetsTest, APetMarksAResourceAndRunsThere) {
  Pettable& sheep = Sheep();
  StrokeUntilTame(sheep);
  // When a pet finds something isn't fixed, so this waits for up to a minute and stops at the
  // first mark.
  for (int i = 0; i < 60 && !sheep.resourceCell(); ++i) Pass(1);
  // One more moment lets the navigator take over the destination after the mark was set.
  Pass(0.1);
  ASSERT_TRUE(sheep.resourceCell());
  const auto cell = sheep.resourceCell();
  const Mob& mob = *sheep.Owner().Get<Mob>();
  EXPECT_LT(glm::distance(mob.navigator()->destination(), cell.Position()), 2)
      << "the sheep doesn't run to its mark";
  // After about six seconds at its mark the sheep follows again, although the mark itself stays
  // until the block is gone.
  Pass(6.1);
  EXPECT_EQ(sheep.Owner().Get<AnimalMob>()->logic, AnimalMob::AnimalLogic::FOLLOW_PLAYER);
  Dunmarl::Voxel::DestroyBlock(cell);
  // No time passes after the block is destroyed, so resourceCell must check the world when it is
  // asked.
  EXPECT_FALSE(sheep.resourceCell());
}

TEST_F(PetsTest, AHorseCanBeRiddenAgainAfterThePlayerQuitWhileRidingIt) {
  Mob& horse = *MobsManager::get()->Spawn(
      {.kind = MobsContainer::GetMobByName("Horse"), .position = Feet() + vec3(1, 0.5f, 1)});
  horse.Owner().Get<Pettable>()->ForceTamed();
  Pass(0.5);
  // The height of the feet before mounting serves as ground level, since both stand on nearly the
  // same spot.
  const float height = Feet().y;
  Ride(horse.Owner());
  EXPECT_TRUE(horse.IsRidden());
  Pass(1);
  EXPECT_NEAR(horse.groundPosition().y, height, 0.3f) << "the horse floats or sinks";
  const vec3 begin = Feet();
  Do("hold W 1.5");
  EXPECT_GT(glm::distance(begin, Feet()), 1);
  // While riding, the player's feet and the horse's ground position move together; a gap would
  // mean that one of them was left behind.
  EXPECT_LT(glm::distance(Feet(), horse.groundPosition()), 0.5f);

  ASSERT_TRUE(Worlds().SaveWorldAndData());  // saves while the player is riding
  CloseAndStart();
  Pass(4);
  ASSERT_EQ(TamedPets().size(), 1u);
  EXPECT_FALSE(Player::get()->Movement().IsMounted());
  constexpr float Touch = 0.75f;  // half the width of the player and of the horse
  // Height is left out, because a player standing above the horse's middle would still be inside
  // it.
  const vec3 offset = TamedPets()[0]->Owner().Position() - Feet();
  EXPECT_GT(std::hypot(offset.x, offset.z), Touch) << "the player stands inside the horse";
  Ride(TamedPets()[0]->Owner());
  Pass(0.5);
  Do("hold G 0.1");
  Pass(0.5);
  EXPECT_FALSE(Player::get()->Movement().IsMounted());
  EXPECT_TRUE(TamedPets()[0]->Owner().Get<Mob>()->Enabled()) << "its behaviour tree stays off";
}

TEST_F(PetsTest, MountsShowTheirKeys) {
  for (const char* kind : {"Horse", "Dragon"}) {
    Pettable& mount = Spawn(kind);
    mount.ForceTamed();
    Pass(8);  // until other notices are gone
    Toast& toast = *Manager::Get<ToastManager>().toasterInstance();
    // No toast may be visible beforehand, or the one seen below might not come from mounting.
    EXPECT_FALSE(toast.showing());
    Ride(mount.Owner());
    bool isShown = false;
    // Watches for 4 seconds and remembers any sighting, because the toast may appear late and be
    // gone again at the end.
    for (int i = 0; i < 40; ++i, Pass(0.1)) isShown = isShown || toast.showing();
    EXPECT_TRUE(isShown) << kind;
    Player::get()->Movement().Unmount();
  }
}

// The list of pets

using PetsList::Pets;
using enum Pets::Status;

// Returns a copy of the entry as it is now, so call it again after each unlocking. A name that
// isn't in the list gives a default entry instead of an error.
Pets OfKind(const std::string& name) {
  const auto all = PetsList::All();
  const auto found = std::ranges::find(all, name, &Pets::KindName);
  return found == all.end() ? Pets() : *found;
}
// Throws if the button can't be pressed, which the test of the one-minute limit makes use of. The
// pause lets the screen react before the next click.
void Click(const char* button) {
  Do(engine::Join("press ", button));
  Pass(0.2);
}

TEST_F(PetsTest, APetChosenInTheMenuComesEvenIfTheGameIsClosedThere) {
  Pettable& horse = Spawn("Horse");
  horse.ForceTamed();
  Pass(0.5);
  Ride(horse.Owner());
  Pass(0.5);
  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Sheep");
  // A click just records the choice; the pets are exchanged when the player leaves the list. Here
  // the game closes first, so the choice must outlast that.
  EXPECT_TRUE(horse.isSpecialPet()) << "a click in the list already replaced the horse";
  CloseAndStart();  // the list of pets is still open
  Pass(4);
  ASSERT_EQ(TamedPets().size(), 1u);
  EXPECT_EQ(TamedPets()[0]->KindName(), "Sheep");
  EXPECT_TRUE(TamedPets()[0]->isSpecialPet());
  EXPECT_LT(glm::distance(TamedPets()[0]->Owner().Position(), Feet()), 10);
  EXPECT_FALSE(Player::get()->Movement().IsMounted());

  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Dog");
  // The second way out: back to the title screen and into the world again, without closing the
  // list in the usual manner.
  Click("titleButton");
  Pass(1);
  Click("startButton");
  Click("playButton");
  WaitForWorld();
  Pass(4);
  EXPECT_TRUE(std::ranges::any_of(TamedPets(), [](const Pettable* pet) {
    return pet->KindName() == "Dog" && pet->isSpecialPet();
  })) << "leaving the game from the menu dropped the choice";
}

TEST_F(PetsTest, APetChosenInTheMenuComesToTheWorldEnteredFromThere) {
  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Dog");
  // Enters another world while the list is still open, so the dog must appear there and not in the
  // world left behind.
  Enter(Worlds().AddNewUserWorld("Elsewhere"));
  Pass(5);
  ASSERT_EQ(TamedPets().size(), 1u);
  EXPECT_EQ(TamedPets()[0]->KindName(), "Dog");
  EXPECT_TRUE(TamedPets()[0]->isSpecialPet());
}

TEST_F(PetsTest, ConfirmingThePetScreenCallsThePetThatIsMarkedThere) {
  // Returns an empty name unless exactly one tamed pet is there, so a missing pet and a surplus
  // one both fail the comparison.
  auto confirm = [this] {
    Do("open States.ChangePetState");
    Pass(0.3);
    Click("applyButton");
    Pass(1);
    return TamedPets().size() == 1 ? TamedPets()[0]->KindName() : "";
  };
  // No pet has been tamed yet, and the screen then has the sheep marked.
  EXPECT_EQ(confirm(), "Sheep");
  Manager::Get<PetManager>().Call("Dog");
  Manager::Get<PetManager>().currentPet()->MoveModeChange();
  Visit(400, 0);
  EXPECT_EQ(confirm(), "Dog") << "the sheep doesn't replace a pet that waits far away";
}

TEST_F(PetsTest, ChoosingATamedPetBringsItFromAfar) {
  // The sheep becomes the chosen pet, so that the rabbit is an ordinary one that can be told to
  // wait and be left behind.
  StrokeUntilTame(Sheep());
  Pettable& rabbit = Spawn("Rabbit");
  StrokeUntilTame(rabbit);
  rabbit.MoveModeChange();  // now it waits here
  // The rabbit's object may be gone once the player is far away, so its id is kept to recognise
  // it.
  const int id = rabbit.id();
  Visit(400, 0);
  Pass(4);
  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Rabbit");
  Click("returnButton");
  Pass(1);
  // The rabbit has taken the sheep's place as the chosen pet, so one pet is left, not two.
  ASSERT_EQ(TamedPets().size(), 1u);
  EXPECT_EQ(TamedPets()[0]->id(), id);
  EXPECT_TRUE(TamedPets()[0]->isSpecialPet() && TamedPets()[0]->following());
  Visit(0, 0);
  Pass(4);
  EXPECT_EQ(TamedPets().size(), 1u) << "a copy of the rabbit stayed behind";
}

TEST_F(PetsTest, AFriendComesWhenChosenInTheListOfPets) {
  StrokeUntilTame(Sheep());
  Mob& person = *MobsManager::get()->Spawn(
      {.kind = MobsContainer::GetMobByName("Person"), .position = Feet() + vec3(1.5f, 0.5f, 1.5f)});
  // A person needn't have a Pettable of its own, so one is added if it is missing.
  Pettable& friendly = person.Owner().GetOrAdd<Pettable>();
  Pass(0.5);
  for (int i = 0; i < 20 && !friendly.tamed(); ++i) {
    friendly.Tame();
    Pass(0.5);
    // A stroke can open a dialog, which halts the game; pressing its button lets the taming go on.
    if (!States::IsPlaying()) Click("rightButton");
  }
  ASSERT_TRUE(friendly.tamed());
  EXPECT_TRUE(person.Owner().Find("flower"));
  // A stroke after taming makes the person give away the flower: the object vanishes and particles
  // appear instead.
  friendly.Tame();
  Pass(0.1);
  EXPECT_FALSE(person.Owner().Find("flower"));
  EXPECT_TRUE(person.Owner().Find("FlowerParticles"));
  friendly.MoveModeChange();
  Visit(40, 0);
  States::OpenMenu("Pets");
  Pass(0.3);
  // Friends are listed by id and not by kind, so the button for id 2 is content/friend2.
  Click(engine::Join("content/friend", friendly.id()).c_str());
  Click("returnButton");
  Pass(1);
  EXPECT_TRUE(friendly.following());
  EXPECT_LT(glm::distance(person.groundPosition(), Feet()), 8);
  // Unlike an animal, a friend doesn't take the place of the chosen pet, so both are there.
  EXPECT_EQ(TamedPets().size(), 2u) << "the sheep is gone";
}

TEST_F(PetsTest, AHatchedPetIsStoredAtOnce) {
  constexpr std::uint16_t Dragon = 617;
  const vec3 before = Feet() + vec3(2, 1.5f, 0);
  EXPECT_TRUE(Dunmarl::Voxel::PlaceBlock(Dunmarl::Engine::PositionToVoxelInfo(before), Dragon));
  // Closes the game a twentieth of a second after hatching, while the dragon is still growing and
  // without an explicit save.
  Pass(0.05);
  CloseAndStart();
  Pass(3);
  ASSERT_EQ(TamedPets().size(), 1);
  EXPECT_EQ(TamedPets()[0]->KindName(), "Dragon");
  EXPECT_EQ(TamedPets()[0]->Owner().Scale(), vec3(1)) << "the pet was stored while it grew";
}

TEST_F(PetsTest, APetToldToWaitAfterThePlayerTurnedBackAtTheGateStaysBehind) {
  auto& pets = Common::Managers::Manager::Get<PetManager>();
  pets.Call("Dog");
  Pass(1);
  // Prepares the pet to go with the player into another world. That must lapse when he stays, or
  // the dog would come along although it was told to wait.
  pets.ComeAlong();
  Pass(5);                              // the player closed the list of worlds at the gate
  pets.currentPet()->MoveModeChange();  // the pet waits
  Worlds().ChangeWorld(Worlds().AddNewUserWorld("Elsewhere"), true);
  Pass(8);
  EXPECT_TRUE(TamedPets().empty());
}

// While an object of this class exists, the game believes that videos can be shown. Tests without
// one get pets for a mere click.
struct Ads : Advertising {
  bool IsThere() override { return true; }
};

TEST_F(PetsTest, VideosUnlockPetsOncePerMinute) {
  const Ads ads;
  States::OpenMenu("Pets");
  Pass(0.3);
  // Clicks the button twice without time passing in between. The second click must not count as
  // another video: Panda needs two and still needs one afterwards.
  auto watch = [this](const char* kind) {
    Click(kind);
    auto& button = *engine::FindObject("unlockButton")->Get<engine::Button>();
    button.Click();
    button.Click();
    Pass(0.5);
  };
  for (const char* kind : {"Dog", "Cat"}) EXPECT_EQ(OfKind(kind).status, UNLOCKED) << kind;
  EXPECT_EQ(OfKind("Panda").videosNeeded, 2);
  watch("content/Panda");
  EXPECT_EQ(OfKind("Penguin").status, UNLOCKED) << "the next pet in the list isn't unlocked";
  EXPECT_EQ(OfKind("Panda").videosNeeded, 1);
  EXPECT_THROW(Click("content/Panda"), std::exception) << "a second video within a minute";
  // One second more than the minute during which no further video is offered.
  Pass(61);
  watch("content/Panda");
  EXPECT_EQ(OfKind("Panda").status, UNLOCKED);
  engine::Store::Set("overridepetsadsnumber", 1);
  EXPECT_EQ(OfKind("Cow").status, UNLOCKED) << "the pack unlocks all pets";
  EXPECT_EQ(OfKind("Dragon").status, HIDDEN);
}

TEST_F(PetsTest, WithoutAdsThePlayerGetsThePetThatHePressed) {
  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Panda");
  EXPECT_EQ(
      engine::FindFirst<States::WatchXAdsPopUpStateConnector>()->popupDescription->defaultText,
      "Shall this pet come along?");
  Click("unlockButton");
  Pass(0.5);
  EXPECT_EQ(OfKind("Panda").status, UNLOCKED);
  // Without videos the pressed pet alone is unlocked; with them the next one in the list would
  // come as well.
  EXPECT_EQ(OfKind("Penguin").status, LOCKED);
  Manager::Get<StateMachineManager>().PopState();
  Pass(1);
  ASSERT_EQ(TamedPets().size(), 1);
  EXPECT_EQ(TamedPets()[0]->KindName(), "Panda");
}

TEST_F(PetsTest, GiftsUnlockPetsOneAfterTheOther) {
  EXPECT_EQ(OfKind("Sheep").status, UNLOCKED);
  EXPECT_EQ(OfKind("Fox").status, HIDDEN);
  std::set<std::string> given;
  // UnlockNext returns an empty name when nothing is left to give, which ends the loop.
  for (std::string kind; !(kind = PetsList::UnlockNext()).empty();) {
    EXPECT_TRUE(given.insert(kind).second) << kind << " was given twice";
    EXPECT_EQ(OfKind(kind).status, UNLOCKED);
  }
  EXPECT_TRUE(given.contains("Fox"));
  EXPECT_EQ(OfKind("Dragon").status, HIDDEN) << "gifts don't unlock hatched pets";
  EXPECT_TRUE(engine::FindFirst<PetUnlockedNotification>()->showing());
  CloseAndStart();
  EXPECT_EQ(OfKind("Fox").status, UNLOCKED);
  // The key contains the pet's index in the list, so moving the fox within it would make players
  // lose it or get another pet.
  EXPECT_EQ(engine::Store::GetInt("petsList.9"), 1) << "the fox is stored under another index";
}

// Killing the game

constexpr std::size_t Flock = 20;

// abort doesn't flush the output, so the reason would be lost without fflush.
[[noreturn]] void Fail(const char* reason) {
  std::puts(reason);
  std::fflush(stdout);
  std::abort();
}

// Not a test by itself: the disabled name keeps it out of normal runs, and KilledWithPets starts
// it as a process of its own and kills it. Each life checks what the former ones have stored.
TEST(PetsVictim, DISABLED_LivesWithItsPetsUntilKilled) {
  engine::Device::SetDataFolder(std::getenv("PETS_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!engine::Store::Open()) Fail("Another game runs");
  Start();
  std::mt19937 random(NextSeed());
  if (engine::Store::GetInt("test.flock") == 0) {
    Visit(0, 0);
    for (std::size_t i = 0; i < Flock; ++i) {
      // Four rows of five: sheep 7 gets x = 0 and z = 2 from the player. All stand within reach of
      // the same place.
      Pettable& sheep = Spawn("Sheep", Feet() + vec3(float(i % 5) - 2, 1, float(i / 5) + 1));
      for (int stroke = 0; stroke < 6; ++stroke) sheep.Tame();
      // Every second sheep waits, so both followers and waiting pets are at stake when the process
      // is killed.
      if (i % 2) sheep.MoveModeChange();
    }
    engine::Store::Set("test.flock", 1);
    if (!Worlds().SaveWorldAndData()) Fail("Saving failed");
  }
  while (true) {
    Visit(0, 0);
    Pass(4);
    std::set<int> ids;
    const auto pets = TamedPets();
    for (const Pettable* pet : pets) ids.insert(pet->id());
    // Both numbers are needed. If one pet is lost and another doubled, 20 pets are still there,
    // but with 19 different ids.
    if (pets.size() != Flock || ids.size() != Flock)
      Fail(engine::Join(pets.size(), " pets are there, of which ", ids.size(), " differ").c_str());
    const char ready = 1;
    // Reports through the pipe that all pets were found in this round. It comes after the check,
    // so a kill can't hide a loss that was already visible.
    if (write(3, &ready, 1) != 1) Fail("The test no longer reads the pipe");
    // A random place and a random wait make the kills hit different moments of storing and
    // loading.
    Do(engine::Join("go ", int(random() % 400), " 60 ", int(random() % 400)));
    Pass(double(random() % 8));
  }
}

struct KilledWithPets : StoreTest {};

TEST_F(KilledWithPets, EveryPetIsStoredExactlyOnce) {
  // The other process opens the same store and gives up if it is in use, so this one must let go
  // of it first.
  engine::Store::Close();
  setenv("PETS_FOLDER", folder.c_str(), 1);
  // All lives share one folder, so damage done by one kill is found in the next life.
  for (int life = 0; life < Kills(); ++life)
    ASSERT_TRUE(LiveUntilKilled("PetsVictim.*", 300'000)) << "a pet was lost or duplicated";
}

TEST_F(PetsTest, ADigSpotStaysUntilThePlayerHasLeftItBehind) {
  ResourceSearch search;
  auto watch = [&] {
    // Searches for 30 seconds, one try every half second, and doesn't stop at a find, so that a
    // later change of the spot would be noticed.
    for (int i = 0; i < 60; ++i, Pass(0.5)) search.TryToSearch(Player::get()->Owner());
    return search.position();
  };
  const vec3 spot = watch();
  ASSERT_TRUE(search.cell());
  EXPECT_EQ(watch(), spot);
  Player::get()->SetDown(spot + vec3(24, 2, 0));
  // Either a new spot or none is fine. The position may keep its old value when the search has no
  // cell, so it isn't compared alone.
  EXPECT_FALSE(watch() == spot && search.cell());
}

TEST_F(PetsTest, NoDigSpotLiesAtTheFootOfAGate) {
  const Player& player = *Player::get();
  engine::Object& gate = *engine::Instantiate("adventure/gate/gate");
  gate.SetPosition(Feet() + 10.0f * player.Owner().Forward());
  int found = 0;
  for (int i = 0; i < 10; ++i) {
    ResourceSearch search;
    for (int second = 0; second < 40 && !search.cell(); ++second, Pass(1))
      search.TryToSearch(player.Owner());
    // A search may end without a spot. Counting the finds keeps the test from passing when nothing
    // was ever found near the gate.
    found += bool(search.cell());
    EXPECT_FALSE(gate.Get<InteractiveObject>()->Contains(search.position() + engine::Up));
  }
  EXPECT_GT(found, 0);
}
}  // namespace
