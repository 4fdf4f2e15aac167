// How mobs move among blocks, and the nodes of behaviour trees.
#include "combat/loot.h"
#include "mobs/animal_mob.h"
#include "mobs/mob_navigator.h"
#include "mobs/nodes.h"
#include "mobs/spawning/mobs_manager.h"
#include "tests/voxel/world.h"
#include "voxel/core/standing.h"

namespace {
using namespace Common::BehaviourTrees;
using engine::vec3;

/// A world of stone up to y = -1, so mobs stand at y = -0.5.
struct CreaturesTest : VoxelTest {
  // Blocks are centred on whole coordinates: the one at y = -1 ends at -0.5, and one placed at y =
  // 0 raises the ground to `Top + 1`.
  static constexpr float Top = -0.5f;
  // The last three numbers have to match the indices in `fences` below.
  static constexpr int Stone = 5, Water = 12, Fence = 31, Stairs = 32, Flower = 33;

  CreaturesTest() {
    // `fences` is declared further down, but member initializers run before the constructor's
    // body, so the callback can use it.
    StartWorld([this](Dunmarl::Engine& world) {
      for (Dunmarl::Voxel* block : fences->Blocks()) world.lVoxels.push_back({*block, nullptr, 0});
    });
    Enter({0, 0, 0});
  }
  Mob& Sheep(vec3 feet) { return Make(*kind, feet); }
  // Puts the object's origin at `feet`, which works because the colliders of these templates start
  // at height 0. The engine owns the mob, so the reference is invalid once the mob is destroyed.
  static Mob& Make(const engine::Template& kind, vec3 feet) {
    engine::Object& object = engine::Instantiate(kind);
    object.SetPosition(feet);
    return *object.Get<Mob>();
  }
  // Builds an animal that differs only in its navigator. It stays in place by itself, so its
  // journeys come from the destinations that a test sets.
  static std::shared_ptr<engine::Template> KindWith(const std::string& navigator) {
    return engine::Template::FromText(
        "<object name='Animal'> <Body kinematic='true'/> <BoxCollider center='0 0.25 0' size='0.5 "
        "0.5 0.5'/> <" +
            navigator + "/> <AnimalMob logic='STAY_IN_PLACE'/> </object>",
        "animal of the test");
  }

  std::shared_ptr<Dunmarl::BlockFile> fences = Dunmarl::BlockFile::FromText(
      "<blocks> <group VTransparency='transparent'> <Voxel index='31' VColliderType='mesh'/>"
      "<Voxel index='32' VColliderType='mesh' isStairs='true'/>"
      "<Voxel index='33' VCustomMesh='true' VMesh='blocks/models/plant' VColliderHeight='0.15'/> "
      "</group> </blocks>",
      "fence, stairs and flower of the test");
  // The collider's centre of 0.55 is half its height of 1.1, so its bottom is at the origin. The
  // short waits make a sheep wander often.
  std::shared_ptr<engine::Template> kind = engine::Template::FromText(
      R"(<object name="Sheep" layer="Mobs"> <Body kinematic="true"/>
           <BoxCollider center="0 0.55 0" size="0.75 1.1 0.75"/> <Health maxHp="3"/> <MobNavigator/>
           <AnimalMob wanderWaitFrom="0.2" wanderWaitTo="0.5" wanderSpeed="2"/> </object>)",
      "sheep of the test");
};

TEST_F(CreaturesTest, NearlyAllMobsClimbStepsToTheirDestination) {
  // Lays strips three blocks wide: z = 9 to 11 is raised, 12 to 14 is not, 15 to 17 is again. On
  // the way from z = 2 to 12 a sheep has to climb up and down.
  for (int x = -15; x < 31; ++x)
    for (int z = 6; z < 31; ++z)
      if ((z / 3) % 2) Put(x, 0, z, Stone);
  std::vector<Mob*> flock;
  for (int i = 0; i < 100; ++i) {
    Mob& sheep = Sheep({i % 25 * 1.2f - 10, Top, 2.0f + float(i / 25)});
    // Keeps the sheep's own behaviour from choosing other destinations during the walk.
    sheep.DisableBehaviourTree(100);
    flock.push_back(&sheep);
  }
  Pass(0.2);
  // A walk of 10 units at speed 2 takes 5 of the 6.1 seconds. The second round gives sheep that
  // got stuck another chance.
  for (int walk = 0; walk < 2; ++walk) {
    for (int i = 0; i < 100; ++i) {
      flock[i]->navigator()->speed = 2;
      flock[i]->navigator()->SetDestination({i % 25 * 1.2f - 10, Top, 12.0f + float(i / 25)});
    }
    Pass(6.1);
  }
  int arrived = 0;
  // Counts a sheep whose z is at most 1.3 short of its destination, which lies one further for
  // each row of 25.
  for (int i = 0; i < 100; ++i) arrived += flock[i]->groundPosition().z > 10.7f + float(i / 25);
  EXPECT_GE(arrived, 95) << flock[30]->groundPosition().x << " " << flock[30]->groundPosition().y
                         << " " << flock[30]->groundPosition().z;
}

TEST_F(CreaturesTest, MobsWalkThroughFlowersAndUpStairs) {
  for (int x = 0; x < 9; ++x)
    for (int z = 4; z < 12; ++z) {
      if (z < 7) Put(x, 0, z, Flower);
      // Each stair is one higher than the last and rests on stone. At z = 10, for example, the
      // stair is at y = 2 above stones at 0 and 1.
      if (z >= 8) Put(x, z - 8, z, Stairs);  // up to a height of 4
      for (int y = 0; y < z - 8; ++y) Put(x, y, z, Stone);
    }
  for (int x = 0; x < 9; ++x)
    for (int z = 12; z < 16; ++z)
      for (int y = 0; y < 4; ++y) Put(x, y, z, Stone);
  Mob& sheep = Sheep({4, Top, 2});
  sheep.DisableBehaviourTree(100);
  Pass(0.2);
  float highest = Top;
  for (int walk = 0; walk < 2; ++walk) {
    sheep.navigator()->speed = 2.4f;
    // The destination has the height of the meadow although the platform there is four blocks
    // higher, so the sheep has to find its height from the ground.
    sheep.navigator()->SetDestination({4, Top, 15});
    for (int i = 0; i < 60; ++i) {
      Pass(0.1);
      const float height = sheep.groundPosition().y;
      // Compares with the greatest height so far: a rise of half a block between two samples
      // passes, a whole block at once does not.
      EXPECT_LT(height, highest + 0.56f) << "the sheep jumped";
      highest = std::max(highest, height);
    }
  }
  EXPECT_NEAR(sheep.groundPosition().y, Top + 4, 0.01f);
  EXPECT_GT(sheep.groundPosition().z, 13);
}

// The behaviour tree stays active here, unlike in the walking tests, because the sheep have to try
// their own ways for ten minutes.
TEST_F(CreaturesTest, NoMobLeavesAFencedMeadow) {
  for (int i = 0; i <= 10; ++i)
    for (auto [x, z] : {std::pair(i, 0), {i, 10}, {0, i}, {10, i}}) Put(x, 0, z, Fence);
  Put(3, 0, 3, Stone);  // a block as high as the fence, which the sheep can climb
  Put(1, 0, 5, Stone);  // another one, right beside the fence
  std::vector<Mob*> flock;
  for (int i = 0; i < 12; ++i)
    flock.push_back(&Sheep({3.0f + float(i % 4), Top + 1, 4.0f + float(i / 4)}));
  Pass(600);
  float distance = 0;
  for (const Mob* sheep : flock) {
    const vec3 feet = sheep->groundPosition();
    distance += glm::distance(feet, vec3(4.5f, Top, 5));
    EXPECT_TRUE(feet.x > 0 && feet.x < 10 && feet.z > 0 && feet.z < 10)
        << feet.x << " " << feet.y << " " << feet.z;
  }
  EXPECT_GT(distance, 12) << "the sheep don't wander";
}

TEST_F(CreaturesTest, MobsSwimAndClimbAshore) {
  for (int x = 1; x < 8; ++x)
    for (int z = 1; z < 8; ++z)
      for (int y : {-1, -2, -3}) Put(x, y, z, Water);
  Mob& sheep = Sheep({4, Top, 4});
  sheep.DisableBehaviourTree(100);
  Pass(2);
  EXPECT_TRUE(sheep.swims());
  // The water's surface is at `Top`, so a floating sheep has its feet about half a block below it.
  EXPECT_NEAR(sheep.groundPosition().y, Top - 0.5f, 0.15f);
  sheep.navigator()->speed = 2;
  sheep.navigator()->SetDestination({12, Top, 4});
  // The bank begins at x = 7.5. Eight units at speed 2 take 4 seconds, and the rest is left for
  // climbing out.
  Pass(5.9);
  EXPECT_NEAR(sheep.groundPosition().y, Top, 0.01f);
  EXPECT_GT(sheep.groundPosition().x, 8);
}

TEST_F(CreaturesTest, BirdsFlyOverWallsAndLand) {
  for (int x = -6; x < 12; ++x)
    for (int y = 0; y < 5; ++y) Put(x, y, 8, Stone);
  // The temporary pointer keeps the template alive until the end of this statement, while `Make`
  // instantiates it.
  Mob& goose = Make(*KindWith("FlyingMobNavigator"), {3, Top, 2});
  Pass(0.2);
  // The first flight of 18 units at speed 4 takes at least 4.5 of its 6.2 seconds. Later rounds
  // ask for the same place again, and the bird still has to end on the ground.
  for (int flight = 0; flight < 3; ++flight) {
    goose.navigator()->speed = 4;
    goose.navigator()->SetDestination({3, Top, 20});
    Pass(6.2);
  }
  EXPECT_GT(goose.groundPosition().z, 18);
  EXPECT_NEAR(goose.groundPosition().y, Top, 0.01f);
}

TEST_F(CreaturesTest, FishStayInTheirPond) {
  for (int x = 1; x < 9; ++x)
    for (int z = 1; z < 9; ++z)
      for (int y : {-1, -2, -3, -4}) Put(x, y, z, Water);
  Mob& fish = Make(*KindWith("SwimmingMobNavigator"), {5, -2.5f, 5});
  Pass(0.1);
  float distance = 0;
  for (int i = 0; i < 60; ++i) {
    const vec3 before = fish.groundPosition();
    fish.navigator()->speed = 2;
    // Destinations lie up to 6 away in any direction, while the pond is 8 wide and 4 deep, so many
    // of them are outside the water.
    fish.navigator()->SetDestination(before + 6.0f * engine::Random::InsideUnitSphere());
    Pass(1);
    distance += glm::distance(before, fish.groundPosition());
    // Tests the top of the fish, which would be the first part to leave the water at the surface.
    const vec3 top = fish.groundPosition() + engine::Up * fish.Height();
    EXPECT_EQ(Dunmarl::Standing::At(top), Dunmarl::Standing::Matter::Water);
  }
  // Rules out a fish that stays in the water because it hardly moves. At speed 2 it could cover up
  // to 120 in this time.
  EXPECT_GT(distance, 20);
}

TEST_F(CreaturesTest, ACreatureInsideABlockIsLiftedOntoIt) {
  Mob& sheep = Sheep({4, Top, 4});
  sheep.DisableBehaviourTree(100);
  Pass(0.5);
  Put(4, 0, 4, Stone);
  Pass(2);
  EXPECT_NEAR(sheep.groundPosition().y, Top + 1, 0.01f);
}

TEST_F(CreaturesTest, AnAnimalRunsAwayEachTimeItIsHit) {
  Mob& sheep = Sheep({4, Top, 4});
  // Turns false when the mob is destroyed, whereas `sheep` must not be used after that.
  engine::Ref<Mob> alive = sheep;
  Pass(0.3);
  auto& health = *sheep.Owner().Get<Health>();
  health.OnHit(1, engine::Forward);
  Pass(2);
  // More than 6 units in 2 seconds is faster than wandering, which at speed 2 covers 4.
  EXPECT_GT(sheep.groundPosition().z, 10);
  // The first hit left 2 of the 3 hit points, so these two kill the sheep.
  health.OnHit(1, engine::Forward);
  health.OnHit(1, engine::Forward);
  Pass(0.3);
  EXPECT_FALSE(alive);
}

TEST_F(CreaturesTest, AMobThatLikesWaterEntersAndLeavesIt) {
  for (int x = 1; x < 8; ++x)
    for (int z = 1; z < 8; ++z)
      for (int y : {-1, -2, -3}) Put(x, y, z, Water);
  const auto kind = engine::Template::FromText(
      R"(<object name="Turtle"> <Body kinematic="true"/> <BoxCollider center="0 0.25 0" size="0.7 0.5 0.7"/>
           <MobNavigator likesWater="true"/> <AnimalMob logic="STAY_IN_PLACE"/> </object>)",
      "turtle of the test");
  Mob& turtle = Make(*kind, {4, Top + 1, 4});
  Pass(1);
  EXPECT_TRUE(turtle.swims());
  // Goes ashore to x = 12 and back to x = 4. The pool ends at 7.5, so the mob should swim only at
  // the second destination.
  for (float x : {12.0f, 4.0f}) {
    turtle.navigator()->speed = 2;
    turtle.navigator()->SetDestination({x, Top, 4});
    Pass(5.5);
    EXPECT_NEAR(turtle.groundPosition().x, x, 1.4f);
    EXPECT_EQ(turtle.swims(), x < 8);
  }
}

TEST_F(CreaturesTest, ABirdTakesOffFromWater) {
  for (int x = 1; x < 12; ++x)
    for (int z = 1; z < 12; ++z)
      for (int y : {-1, -2}) Put(x, y, z, Water);
  Mob& goose = Make(*KindWith("FlyingMobNavigator"), {6, Top + 1, 6});
  Pass(1);
  EXPECT_TRUE(goose.swims());
  goose.navigator()->speed = 4;
  goose.navigator()->SetDestination({6, Top, 26});
  // After 2.5 seconds at speed 4 the bird has covered at most 10 of the 20 units, so it is
  // measured in flight and not after landing.
  Pass(2.5);
  EXPECT_GT(goose.groundPosition().y, Top + 2);
}

/// Replaces its behaviour tree in each update of the tree.
struct Renewing : AnimalMob {
  DESCRIBE(Renewing, AnimalMob)
  struct Node : MobNode {
    using MobNode::MobNode;
    void Update() override {
      // Replaces the tree that contains this node. The lines after it still use the node's
      // members, so the old tree has to outlive the call.
      mob.ReconstructBehaviourTree();
      status = Status::SUCCESS;
      ++static_cast<Renewing&>(mob).times;
    }
  };
  // Extends the version of `Mob` and not that of `AnimalMob`. It runs for each new tree, so each
  // one contains a node that replaces it again.
  Top ConstructTopParallelNode() override {
    auto top = Mob::ConstructTopParallelNode();
    top->Add(Make<Node>(*this));
    return top;
  }
  int times = 0;
};

/// The old tree must live until its update has ended.
TEST_F(CreaturesTest, ABehaviourTreeCanReplaceItselfDuringAnUpdate) {
  auto& mob = engine::CreateObject("mob").Add<Renewing>();
  Pass(1);
  // If a new tree lacked the node or was never updated, the count would stop at 1.
  EXPECT_GT(mob.times, 10);
}

TEST_F(CreaturesTest, AMobDiesOnlyOnce) {
  Mob& sheep = Sheep({4, Top, 4});
  engine::Ref<Mob> alive = sheep;
  Pass(0.1);
  auto& health = *sheep.Owner().Get<Health>();
  int deaths = 0;
  health.onDieAction = [&] { ++deaths; };
  health.OnHit(1, engine::Right);
  Pass(0.3);
  EXPECT_GT(sheep.groundPosition().x, 4.2f) << "the hit has no knockback";
  // The first of these hits kills, and the second reaches a mob that is already dead but not yet
  // removed.
  health.OnHit(9);
  health.OnHit(9);
  EXPECT_EQ(deaths, 1);
  Pass(0.2);
  EXPECT_FALSE(alive);
}

struct HealthTest : EngineTest {
  Health& health = engine::CreateObject("victim").Add<Health>();
};

TEST_F(HealthTest, ArmourTakesDamageFirst) {
  health.Owner().Add<Armor>().Init(2);
  // The armour absorbs 2 of the 3 points, so 1 is taken from the 5 hit points.
  health.OnHit(3);
  EXPECT_EQ(health.hp(), 4);
  Pass(0.1);
  EXPECT_FALSE(health.Owner().Get<Armor>());
  // Negative damage heals, but not beyond the maximum of 5.
  health.OnHit(-9);
  EXPECT_EQ(health.hp(), 5);
  health.invulnerability = true;
  // Invulnerability also blocks setting the hit points directly.
  health.SetHp(1);
  EXPECT_EQ(health.hp(), 5);
}

struct TreeTest : EngineTest {
  // Has a fixed answer and counts its updates in a variable of the fixture, which shows how often
  // a parent node ran it.
  struct Counts : Node {
    Counts(int& count, Status answer) : count(count) { status = answer; }
    void Update() override { ++count; }
    int& count;
  };
  int first = 0, second = 0;
};

TEST_F(TreeTest, ALoopNodeGoesOnAfterAChildFails) {
  LoopNode loop(Make<Counts>(first, Status::FAILURE), Make<Counts>(second, Status::SUCCESS));
  // Each update runs one child: the first in updates 1, 3 and 5, the second in 2 and 4, despite
  // the failures.
  for (int i = 0; i < 5; ++i) loop.Update();
  EXPECT_EQ(first, 3);
  EXPECT_EQ(second, 2);
}

TEST_F(TreeTest, ASelectorNodeStartsWithItsFirstChildEachTime) {
  SelectorNode selector(Make<OneUseNode>(), Make<Counts>(second, Status::SUCCESS));
  // `OneUseNode` succeeds once, which ends the first update. In the next two it fails, and the
  // selector goes on to the second child.
  for (int i = 0; i < 3; ++i) selector.Update();
  EXPECT_EQ(second, 2);
  // A sequence without children counts as successful.
  EXPECT_EQ(SequenceNode().status, Status::SUCCESS);
}

TEST_F(TreeTest, AnAutomaticCooldownNodeStartsAgainIfItIsCheckedTooEarly) {
  SequenceNode tree(Make<CooldownNode>(true, 1.0f), Make<DebugLog>("rested"));
  // A check that comes too early restarts the cooldown. The third check is 1.4 seconds after the
  // success but only 0.7 after the failed one, so it fails too.
  for (auto [pause, expected] : {std::pair(0.1, Status::SUCCESS),
                                 {0.7, Status::FAILURE},
                                 {0.7, Status::FAILURE},
                                 {1.1, Status::SUCCESS}}) {
    log.clear();
    Pass(pause);
    tree.Update();
    EXPECT_EQ(tree.status, expected);
    EXPECT_EQ(log.find("rested") != log.npos, expected == Status::SUCCESS);
  }
}

TEST_F(TreeTest, AWaitNodeSucceedsOnceItsTimeHasPassed) {
  SequenceNode tree(Make<WaitNode>(1.0f), Make<Counts>(first, Status::SUCCESS));
  tree.Update();
  Pass(0.5);
  tree.Update();
  EXPECT_EQ(first, 0);
  Pass(0.6);
  // Now 1.1 seconds have passed since the first update began the wait, so the sequence reaches the
  // counter within this same update.
  tree.Update();
  tree.Update();  // starts the next wait
  EXPECT_EQ(first, 1);
}

}  // namespace
