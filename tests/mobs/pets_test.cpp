// Animals that are the player's.

#include <random>

#include "common/core/fill_in.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/canvas/text.h"
#include "framework/config/translations_manager.h"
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

vec3 Feet() { return Player::get()->Feet(); }

Pettable& Spawn(const char* kind, vec3 place) {
  return *MobsManager::get()
              ->Spawn({.kind = MobsContainer::GetMobByName(kind), .place = place})
              ->Owner()
              .Get<Pettable>();
}

std::vector<Pettable*> TamedOnes() {
  auto all = engine::FindAll<Pettable>();
  std::erase_if(all, [](const Pettable* pet) { return !pet->tamed(); });
  return all;
}

void StrokeUntilTame(Pettable& pet) {
  for (int i = 0; i < 9 && !pet.tamed(); ++i) {
    pet.Tame();
    Pass(0.5);
  }
}

/// Holds the pet still before the player, away from all others, and presses E.
void StrokeByKey(Pettable& pet) {
  for (Pettable* other : engine::FindAll<Pettable>()) other->Owner().SetActive(other == &pet);
  pet.Owner().Get<Mob>()->SetEnabled(false);
  pet.Owner().SetPosition(Feet() + 2.0f * Player::get()->Owner().Forward());
  Pass(0.6);
  Do("hold E 0.1");
}

/// The text of the pets' notice; empty while it isn't shown.
std::string Notice() {
  const auto* notice = engine::FindFirst<PetUnlockedNotification>();
  return notice->showing() ? notice->Owner().GetInChildren<engine::Text>()->text : "";
}

/// Puts the player onto the ground, the roof or the water there, looking east.
void Visit(float x, float z) {
  using enum Dunmarl::Standing::Matter;
  vec3 place(x, 60, z);
  for (int leg = 0; leg < 2; ++leg) {  // low land isn't loaded from high above
    Do(engine::Join("go ", x, " ", place.y, " ", z));
    Play::Pass(3);
    while (Dunmarl::Standing::At(place) == Air || Dunmarl::Standing::At(place) == Tree) --place.y;
    if (Dunmarl::Standing::At(place) != NotLoaded) break;
  }
  Player::get()->SetDown(place + 0.5f * engine::Up, 90);
}

struct PetsTest : GameTest {
  PetsTest() { Visit(0, 0); }
  /// On the ground near the player.
  Pettable& Spawn(const char* kind) { return ::Spawn(kind, Feet() + vec3(1.5f, 0.5f, 1.5f)); }
  Pettable& Sheep() { return Spawn("Sheep"); }
  /// Puts the player in the middle of a level floor high above the land. Returns that place.
  static vec3 MakeFloor() {
    constexpr int Height = 60, Stone = 5, Edge = 12;
    const vec3 middle{0, Height + 0.5f, 0};
    Player::get()->SetDown(middle);
    for (int x = -Edge; x <= Edge; ++x)
      for (int z = -Edge; z <= Edge; ++z) Put(x, Height, z, Stone);
    return middle;
  }
};

/// It would look sad on land.
TEST_F(PetsTest, AFishComesToTheShoreAndStaysInItsPond) {
  const auto corner = Dunmarl::Index(glm::round(Feet())) + Dunmarl::Index(2, 0, -3);
  for (int x = 0; x < 7; ++x)
    for (int z = 0; z < 7; ++z)
      for (int y = -4; y < 8; ++y) Put(corner.x + x, corner.y + y, corner.z + z, y < 0 ? 12 : 0);
  Pettable& fish = ::Spawn("Fish", corner.ToVector3() + vec3(5, -2.4f, 5));
  Pass(8);
  EXPECT_LT(glm::distance(fish.Owner().Position(), Feet()), 5) << "curious";
  StrokeUntilTame(fish);
  EXPECT_TRUE(fish.tamed());
  EXPECT_FALSE(fish.following());
  EXPECT_FALSE(fish.isSpecialPet());
  Do("go 30 60 0");
  Pass(10);
  const vec3 place = fish.Owner().Position();
  EXPECT_EQ(Dunmarl::Standing::At(place + 0.2f * engine::Up), Dunmarl::Standing::Matter::Water);
  EXPECT_LT(glm::distance(place, corner.ToVector3()), 12);
}

TEST_F(PetsTest, AHenLaysAgainAlsoAfterTheClockWasSetBack) {
  Sheep().ForceTamed();  // else the hen would be the chosen pet, which has no stroke button
  Pettable& hen = Spawn("Chicken");
  StrokeUntilTame(hen);
  auto eggs = [] {
    int count = std::stoi(Do("have Egg"));
    engine::FindFirst<Pickups>()->ForEach([&](const Pickup& one, vec3) {
      count += one.kind == PickupKind::Resource && one.id == 10;
    });
    return count;
  };
  ASSERT_EQ(eggs(), 1);
  StrokeByKey(hen);
  EXPECT_EQ(eggs(), 1) << "not at once";
  engine::Clock::UseSteppedTime(engine::Clock::UtcNow() - 86400);
  StrokeByKey(hen);
  EXPECT_EQ(eggs(), 2);
}

TEST_F(PetsTest, FiveStrokesMakeAFriendWhoStaysNear) {
  Pettable& sheep = Sheep();
  Pass(1);
  int strokes = 0;
  while (!sheep.tamed() && strokes < 9) {
    sheep.Tame();
    ++strokes;
    Pass(0.5);
    EXPECT_LT(glm::distance(sheep.Owner().Position(), Feet()), 5) << "he can go on";
  }
  EXPECT_GE(strokes, 4);
  EXPECT_LE(strokes, 5);
  EXPECT_TRUE(sheep.isSpecialPet());
  EXPECT_TRUE(sheep.following());

  for (const char* far : {"go 40 60 0", "go 400 60 0", "go 0 200 0"}) {  // also by a leap, and high
    Do(far);
    Pass(8);
  }
  Visit(-300, 5);
  Pass(8);
  ASSERT_EQ(TamedOnes().size(), 1u);
  EXPECT_LT(glm::distance(TamedOnes()[0]->Owner().Position(), Feet()), 30);
}

TEST_F(PetsTest, AShyAnimalRunsOffAfterAStroke) {
  const vec3 floor = MakeFloor();
  for (const char* kind : {"Chicken", "Horse", "Goose"}) {
    Pettable& animal = ::Spawn(kind, floor + vec3(2, 0, 0));
    Pass(0.5);
    animal.Tame();
    Pass(2.5);
    EXPECT_GT(glm::distance(animal.Owner().Position(), Feet()), 5) << kind;
    engine::Destroy(&animal.Owner());
  }
}

TEST_F(PetsTest, OnlyStrokesOfWildAnimalsCountForQuests) {
  struct Counter : Quests {
    void IncreaseQuestOfType(QuestType type, int by) override {
      if (type == QuestType::PetXTimes) strokes += by;
    }
    int strokes = 0;
  } counter;
  Pettable& sheep = Sheep();
  for (int i = 0; i < 9; ++i) sheep.Tame();
  EXPECT_EQ(counter.strokes, 4);
}

TEST_F(PetsTest, FollowersStayOnTheGroundWhileThePlayerFliesHigh) {
  Sheep().ForceTamed();
  MobsManager::get()->Spawn({.kind = MobsContainer::GetMobByName("Soldier"), .place = Feet()});
  for (const char* place : {"go 0 75 0", "go 30 75 0", "go 30 200 0"}) {
    Do(place);
    for (int i = 0; i < 20; ++i) {
      Pass(0.4);
      for (const Mob* mob : engine::FindAll<Mob>())
        ASSERT_FALSE(mob->IsTamed() && mob->groundPosition().y > 55)
            << mob->KindName() << " after " << place;
    }
  }
  Visit(30, 0);
  Pass(5);
  ASSERT_EQ(TamedOnes().size(), 1u);
  EXPECT_LT(glm::distance(TamedOnes()[0]->Owner().Position(), Feet()), 23);
}

/// The camera looks from behind the player.
TEST_F(PetsTest, EachFollowerHasAPlaceBesideThePlayer) {
  const vec3 floor = MakeFloor();
  ::Spawn("Horse", floor + vec3(4, 0, 0)).ForceTamed();
  StrokeUntilTame(::Spawn("Sheep", floor + vec3(4, 0, 1)));
  StrokeUntilTame(::Spawn("Sheep", floor + vec3(4, 0, -1)));
  auto expectBeside = [&](float fromView) {
    const auto pets = TamedOnes();
    ASSERT_EQ(pets.size(), 3u);
    const engine::Object& player = Player::get()->Owner();
    for (const Pettable* pet : pets) {
      const vec3 place = player.ToLocal(pet->Owner().Position());
      EXPECT_TRUE(std::abs(place.x) > fromView || place.z > 0) << place.x << " " << place.z;
      EXPECT_LT(glm::length(place), 9);
      for (const Pettable* other : pets) {
        const float apart = glm::distance(pet->Owner().Position(), other->Owner().Position());
        EXPECT_TRUE(other == pet || apart > 1) << apart;
      }
    }
  };
  Player::get()->SetDown(floor + vec3(0, 0, -9), 0.0f);
  for (Pettable* pet : TamedOnes()) BringToPlayer(*pet->Owner().Get<Mob>(), *Player::get());
  expectBeside(2.5f);
  Do("hold W 2.5");
  Pass(6);
  expectBeside(1.2f);
}

TEST_F(PetsTest, WhoWaitsIsThereTomorrow) {
  Pettable& first = Sheep();
  StrokeUntilTame(first);
  Pettable& second = Sheep();
  StrokeUntilTame(second);
  EXPECT_FALSE(second.isSpecialPet());
  second.MoveModeChange();
  const vec3 place = second.Owner().Position();
  ASSERT_TRUE(Worlds().SaveWorldAndData());
  CloseAndStart();
  Pass(4);
  auto pets = TamedOnes();
  ASSERT_EQ(pets.size(), 2u);
  std::ranges::sort(pets, {}, &Pettable::id);
  EXPECT_TRUE(pets[0]->isSpecialPet());
  EXPECT_TRUE(pets[0]->following());
  EXPECT_FALSE(pets[1]->isSpecialPet());
  EXPECT_FALSE(pets[1]->following());
  EXPECT_LT(glm::distance(pets[1]->Owner().Position(), place), 12);

  Pettable& third = Sheep();
  third.ForceTamed();
  EXPECT_EQ(third.id(), 3);
  Pass(0.1);
  EXPECT_EQ(TamedOnes().size(), 2u) << "the chosen one takes the place of the former";
}

TEST_F(PetsTest, OnlyTheChosenOneNeverGoesWild) {
  Pettable &chosen = Sheep(), &other = Sheep();
  StrokeUntilTame(chosen);
  StrokeUntilTame(other);
  EXPECT_EQ(Notice(), "") << "a sheep could be chosen before";
  auto aboutSheep = [](const char* key) {
    return Common::Utils::FillIn(Common::Managers::TranslationsManager::GetText(key, "?"),
                                 PetsList::TitleOf("Sheep"));
  };
  chosen.goWildAfter = other.goWildAfter = 40;
  Pass(35);
  EXPECT_EQ(Notice(), aboutSheep("pets.lonely"));
  Pass(6);
  EXPECT_EQ(Notice(), aboutSheep("pets.gone.wild"));
  EXPECT_TRUE(chosen.tamed());
  EXPECT_FALSE(other.tamed());
  ASSERT_TRUE(Worlds().SaveWorldAndData());
  CloseAndStart();
  Pass(4);
  EXPECT_EQ(TamedOnes().size(), 1u);
}

TEST_F(PetsTest, TheyFindSomethingToDigFor) {
  Pettable& sheep = Sheep();
  StrokeUntilTame(sheep);
  for (int i = 0; i < 60 && !sheep.resourceCell(); ++i) Pass(1);
  Pass(0.1);
  ASSERT_TRUE(sheep.resourceCell());
  const auto cell = sheep.resourceCell();
  const Mob& mob = *sheep.Owner().Get<Mob>();
  EXPECT_LT(glm::distance(mob.navigator()->destination(), cell.Position()), 2) << "it runs there";
  Pass(6.1);
  EXPECT_EQ(sheep.Owner().Get<AnimalMob>()->logic, AnimalMob::AnimalLogic::FOLLOW_PLAYER);
  Dunmarl::Voxel::DestroyBlock(cell);
  EXPECT_FALSE(sheep.resourceCell());
}

TEST_F(PetsTest, AHorseCarriesItsFriendAlone) {
  Mob& horse = *MobsManager::get()->Spawn(
      {.kind = MobsContainer::GetMobByName("Horse"), .place = Feet() + vec3(1, 0.5f, 1)});
  horse.Owner().Get<Pettable>()->ForceTamed();
  Pass(0.5);
  const float height = Feet().y;
  Ride(horse.Owner());
  EXPECT_TRUE(horse.IsRidden());
  Pass(1);
  EXPECT_NEAR(horse.groundPosition().y, height, 0.3f) << "its feet are on the ground";
  const vec3 begin = Feet();
  Do("hold W 1.5");
  EXPECT_GT(glm::distance(begin, Feet()), 1);
  EXPECT_LT(glm::distance(Feet(), horse.groundPosition()), 0.5f);

  ASSERT_TRUE(Worlds().SaveWorldAndData());  // in the saddle
  CloseAndStart();
  Pass(4);
  ASSERT_EQ(TamedOnes().size(), 1u);
  EXPECT_FALSE(Player::get()->Movement().IsMounted());
  Ride(TamedOnes()[0]->Owner());
  Pass(0.5);
  Do("hold G 0.1");
  Pass(0.5);
  EXPECT_FALSE(Player::get()->Movement().IsMounted());
  EXPECT_TRUE(TamedOnes()[0]->Owner().Get<Mob>()->Enabled()) << "it thinks again";
}

TEST_F(PetsTest, OnlyAFlyingMountTellsHowItRises) {
  for (const char* kind : {"Horse", "Dragon"}) {
    Pettable& mount = Spawn(kind);
    mount.ForceTamed();
    Pass(0.5);
    Ride(mount.Owner());
    bool tells = false;
    for (int i = 0; i < 40; ++i) {  // other notices come first
      Pass(0.1);
      tells = tells || Manager::Get<ToastManager>().toasterInstance()->showing();
    }
    EXPECT_EQ(tells, kind == std::string("Dragon"));
    Player::get()->Movement().Unmount();
  }
}

// How one comes to them

using PetsList::Pets;
using enum Pets::Status;

Pets OfKind(const std::string& name) {
  const auto all = PetsList::All();
  const auto found = std::ranges::find(all, name, &Pets::KindName);
  return found == all.end() ? Pets() : *found;
}
void Click(const char* button) {
  Do(engine::Join("press ", button));
  Pass(0.2);
}

TEST_F(PetsTest, TheChosenOneComesWhenTheListIsClosed) {
  Pettable& horse = Spawn("Horse");
  horse.ForceTamed();
  Pass(0.5);
  Ride(horse.Owner());
  Pass(0.5);
  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Sheep");
  EXPECT_TRUE(horse.isSpecialPet()) << "looking costs nothing";
  CloseAndStart();  // with the list open
  Pass(4);
  ASSERT_EQ(TamedOnes().size(), 1u);
  EXPECT_EQ(TamedOnes()[0]->KindName(), "Sheep");
  EXPECT_TRUE(TamedOnes()[0]->isSpecialPet());
  EXPECT_LT(glm::distance(TamedOnes()[0]->Owner().Position(), Feet()), 10);
  EXPECT_FALSE(Player::get()->Movement().IsMounted());

  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Dog");
  Click("titleButton");
  Pass(1);
  Click("startButton");
  Click("playButton");
  WaitForWorld();
  Pass(4);
  EXPECT_TRUE(std::ranges::any_of(TamedOnes(), [](const Pettable* pet) {
    return pet->KindName() == "Dog" && pet->isSpecialPet();
  })) << "also when the player leaves from there";
}

TEST_F(PetsTest, OneChosenInTheMenuComesInTheWorldThatIsEnteredFromThere) {
  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Dog");
  Enter(Worlds().AddNewUserWorld("Elsewhere"));
  Pass(5);
  ASSERT_EQ(TamedOnes().size(), 1u);
  EXPECT_EQ(TamedOnes()[0]->KindName(), "Dog");
  EXPECT_TRUE(TamedOnes()[0]->isSpecialPet());
}

TEST_F(PetsTest, TheMarkedOneComesAlong) {
  auto pass = [this] {
    Do("open States.ChangePetState");
    Pass(0.3);
    Click("applyButton");
    Pass(1);
    return TamedOnes().size() == 1 ? TamedOnes()[0]->KindName() : "";
  };
  EXPECT_EQ(pass(), "Sheep");
  Manager::Get<PetManager>().Call("Dog");
  Manager::Get<PetManager>().currentPet()->MoveModeChange();
  Visit(400, 0);
  EXPECT_EQ(pass(), "Dog") << "the sheep doesn't replace a pet that waits far away";
}

TEST_F(PetsTest, WhoIsHisAlreadyIsCalledFromAfar) {
  StrokeUntilTame(Sheep());
  Pettable& rabbit = Spawn("Rabbit");
  StrokeUntilTame(rabbit);
  rabbit.MoveModeChange();  // it waits here
  const int id = rabbit.id();
  Visit(400, 0);
  Pass(4);
  States::OpenMenu("Pets");
  Pass(0.3);
  Click("content/Rabbit");
  Click("returnButton");
  Pass(1);
  ASSERT_EQ(TamedOnes().size(), 1u);
  EXPECT_EQ(TamedOnes()[0]->id(), id);
  EXPECT_TRUE(TamedOnes()[0]->isSpecialPet() && TamedOnes()[0]->following());
  Visit(0, 0);
  Pass(4);
  EXPECT_EQ(TamedOnes().size(), 1u) << "nobody stayed where it was";
}

TEST_F(PetsTest, AFriendComesWhenHeIsCalled) {
  StrokeUntilTame(Sheep());
  Mob& person = *MobsManager::get()->Spawn(
      {.kind = MobsContainer::GetMobByName("Person"), .place = Feet() + vec3(1.5f, 0.5f, 1.5f)});
  Pettable& somebody = person.Owner().GetOrAdd<Pettable>();
  Pass(0.5);
  for (int i = 0; i < 20 && !somebody.tamed(); ++i) {
    somebody.Tame();
    Pass(0.5);
    if (!States::IsPlaying()) Click("rightButton");
  }
  ASSERT_TRUE(somebody.tamed());
  EXPECT_TRUE(person.Owner().Find("flower"));
  somebody.Tame();
  Pass(0.1);
  EXPECT_FALSE(person.Owner().Find("flower"));
  EXPECT_TRUE(person.Owner().Find("FlowerParticles"));
  somebody.MoveModeChange();
  Visit(40, 0);
  States::OpenMenu("Pets");
  Pass(0.3);
  Click(engine::Join("content/friend", somebody.id()).c_str());
  Click("returnButton");
  Pass(1);
  EXPECT_TRUE(somebody.following());
  EXPECT_LT(glm::distance(person.groundPosition(), Feet()), 8);
  EXPECT_EQ(TamedOnes().size(), 2u) << "the sheep is still his, too";
}

TEST_F(PetsTest, AHatchedOneIsNotLostIfTheGameEndsAtOnce) {
  constexpr std::uint16_t Dragon = 617;
  const vec3 before = Feet() + vec3(2, 1.5f, 0);
  EXPECT_TRUE(Dunmarl::Voxel::PlaceBlock(Dunmarl::Engine::PositionToVoxelInfo(before), Dragon));
  Pass(0.05);
  CloseAndStart();
  Pass(3);
  ASSERT_EQ(TamedOnes().size(), 1);
  EXPECT_EQ(TamedOnes()[0]->KindName(), "Dragon");
  EXPECT_EQ(TamedOnes()[0]->Owner().Scale(), vec3(1)) << "it was still growing";
}

TEST_F(PetsTest, WhoStaysAfterAllTakesNobodyAlongLater) {
  auto& pets = Common::Managers::Manager::Get<PetManager>();
  pets.Call("Dog");
  Pass(1);
  pets.ComeAlong();
  Pass(5);                              // he closes the list of worlds
  pets.currentPet()->MoveModeChange();  // it waits
  Worlds().ChangeWorld(Worlds().AddNewUserWorld("Elsewhere"), true);
  Pass(8);
  EXPECT_TRUE(TamedOnes().empty());
}

TEST_F(PetsTest, AreOpenedByVideosOneAMinute) {
  States::OpenMenu("Pets");
  Pass(0.3);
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
  EXPECT_EQ(OfKind("Penguin").status, UNLOCKED) << "the next one in the list";
  EXPECT_EQ(OfKind("Panda").videosNeeded, 1);
  EXPECT_THROW(Click("content/Panda"), std::exception) << "so soon";
  Pass(61);
  watch("content/Panda");
  EXPECT_EQ(OfKind("Panda").status, UNLOCKED);
  engine::Store::Set("overridepetsadsnumber", 1);
  EXPECT_EQ(OfKind("Cow").status, UNLOCKED) << "a pack brought all";
  EXPECT_EQ(OfKind("Dragon").status, HIDDEN);
}

TEST_F(PetsTest, OnlyAGameWithAdsAsksToWatchThem) {
  struct Ads : Advertising {
    bool IsThere() override { return true; }
  };
  for (const bool hasAds : {false, true}) {
    std::optional<Ads> ads;
    if (hasAds) ads.emplace();
    States::OpenMenu("Pets");
    Pass(0.3);
    Click("content/Panda");
    const auto* offer = engine::FindFirst<States::WatchXAdsPopUpStateConnector>();
    EXPECT_EQ(offer->popupDescription->translationKey,
              hasAds ? "pets.popup.locked.message" : "pets.popup.order.message");
    for (int screen = 0; screen < 2; ++screen) {
      Manager::Get<StateMachineManager>().PopState();
      Pass(0.3);
    }
  }
}

TEST_F(PetsTest, GiftsBringOneAfterTheOther) {
  EXPECT_EQ(OfKind("Sheep").status, UNLOCKED);
  EXPECT_EQ(OfKind("Fox").status, HIDDEN);
  std::set<std::string> given;
  for (std::string kind; !(kind = PetsList::UnlockNext()).empty();) {
    EXPECT_TRUE(given.insert(kind).second) << kind << " came twice";
    EXPECT_EQ(OfKind(kind).status, UNLOCKED);
  }
  EXPECT_TRUE(given.contains("Fox"));
  EXPECT_EQ(OfKind("Dragon").status, HIDDEN) << "he must be earned";
  EXPECT_TRUE(engine::FindFirst<PetUnlockedNotification>()->showing());
  CloseAndStart();
  EXPECT_EQ(OfKind("Fox").status, UNLOCKED);
  EXPECT_EQ(engine::Store::GetInt("petsList.9"), 1) << "the fox is the tenth";
}

// The game is killed again and again.

constexpr std::size_t Flock = 20;

[[noreturn]] void Fail(const char* why) {
  std::puts(why);
  std::fflush(stdout);
  std::abort();
}

TEST(PetsVictim, DISABLED_LivesWithItsPetsUntilKilled) {
  engine::Device::SetDataFolder(std::getenv("PETS_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!engine::Store::Open()) Fail("Another game runs");
  Start();
  std::mt19937 random(NextSeed());
  if (engine::Store::GetInt("test.flock") == 0) {
    Visit(0, 0);
    for (std::size_t i = 0; i < Flock; ++i) {
      Pettable& sheep = Spawn("Sheep", Feet() + vec3(float(i % 5) - 2, 1, float(i / 5) + 1));
      for (int stroke = 0; stroke < 6; ++stroke) sheep.Tame();
      if (i % 2) sheep.MoveModeChange();
    }
    engine::Store::Set("test.flock", 1);
    if (!Worlds().SaveWorldAndData()) Fail("The disk refuses");
  }
  while (true) {
    Visit(0, 0);
    Pass(4);
    std::set<int> ids;
    const auto pets = TamedOnes();
    for (const Pettable* pet : pets) ids.insert(pet->id());
    if (pets.size() != Flock || ids.size() != Flock)
      Fail(engine::Join(pets.size(), " pets are there, of which ", ids.size(), " differ").c_str());
    const char there = 1;
    if (write(3, &there, 1) != 1) Fail("Nobody listens");
    Do(engine::Join("go ", int(random() % 400), " 60 ", int(random() % 400)));
    Pass(double(random() % 8));
  }
}

struct KilledWithPets : StoreTest {};

TEST_F(KilledWithPets, FindsEachOfThemOnce) {
  engine::Store::Close();
  setenv("PETS_FOLDER", folder.c_str(), 1);
  for (int life = 0; life < Kills(); ++life)
    ASSERT_TRUE(LiveUntilKilled("PetsVictim.*", 300'000)) << "a pet was lost, or came twice";
}

}  // namespace
