// The leaves of behaviour trees, each updated by the test for a mob that does nothing by itself.
#include "engine/graphics/camera.h"
#include "engine/graphics/window.h"
#include "mobs/attack_nodes.h"
#include "mobs/obstacle_nodes.h"
#include "tests/worlds/play.h"

namespace {
using namespace Common::BehaviourTrees;
using engine::vec3;

// Records what the nodes ask of it instead of doing it. Its own tree is an empty parallel node, so
// whatever is recorded comes from the node that a test updates.
struct Puppet : EnemyMob {
  DESCRIBE(Puppet, EnemyMob)
  Top ConstructTopParallelNode() override { return Make<ParallelNode>(); }
  void Attack(const engine::Object* target) override { attacked.push_back(target); }
  void LookAt(vec3 point) override { lookedAt = point; }

  std::vector<const engine::Object*> attacked;
  // Empty until the first LookAt, so a test can also see that no call was made.
  std::optional<vec3> lookedAt;
};
// Needed for the Puppet element in the template text from which the fixture creates the mob.
REGISTER_COMPONENT(Puppet)

/// Puts a mob on a stone floor high above the terrain, facing the player from 8 units away.
struct NodesTest : Play::GameTest {
  static constexpr int Floor = 60, Stone = 5;
  static vec3 At(float x, float z) { return {x, Floor + 0.5f, z}; }

  NodesTest() {
    // Brings the player to the place before any blocks are put there; the second call then sets
    // him on the finished floor.
    Player::get()->SetDown(At(0, 8));
    for (int x = -4; x <= 4; ++x)
      for (int z = -2; z <= 10; ++z) Play::Put(x, Floor, z, Stone);
    Player::get()->SetDown(At(0, 8));  // the floor exists now
    const auto kind = engine::Template::FromText(
        "<object name='puppet'> <MobNavigator/> <Puppet/> </object>", "puppet");
    // Without a turn the mob looks along z, where the player stands. Walls at z between 0 and 8
    // are thus ahead of it.
    mob = engine::Instantiate(kind->Prototype(), At(0, 0), engine::NoTurn).Get<Puppet>();
    Play::Pass(0.5);
  }
  /// Builds a wall between the mob and the player, or removes it with block 0.
  static void Wall(int fromX, int toX, int z, int block = Stone) {
    for (int x = fromX; x <= toX; ++x)
      for (int y = 1; y <= 3; ++y) Play::Put(x, Floor + y, z, block);
    Play::Pass(0.5);
  }
  // Lets a test pass a temporary node. Inside, the named parameter is an lvalue, so the call goes
  // to the other overload and not back to this one.
  static bool Succeeds(Node&& node) { return Succeeds(node); }
  static bool Succeeds(Node& node) {
    node.Update();
    return node.status == Status::SUCCESS;
  }

  engine::Ref<Puppet> mob;
};

TEST_F(NodesTest, AttackNodesAttackThePlayerOnlyInRange) {
  // The player is 8 units away. With a range of 7 the sequence stops before the attack, and with 9
  // it goes on, so only one attack on him is recorded.
  for (float range : {7.0f, 9.0f})
    Succeeds(
        SequenceNode(Make<IsPlayerInAttackRangeNode>(*mob, range), Make<AttackPlayerNode>(*mob)));
  Succeeds(AttackAheadNode(*mob));
  // The null is the entry of AttackAheadNode, which attacks without naming a target.
  EXPECT_EQ(mob->attacked, (std::vector<const engine::Object*>{&Player::get()->Owner(), nullptr}));
}

TEST_F(NodesTest, AMobLooksAtAnObjectAndPicksADestinationNearIt) {
  LookAtObjectNode look(*mob);
  look.Update();
  EXPECT_FALSE(mob->lookedAt);
  look.SetTarget(&Player::get()->Owner());
  look.Update();
  EXPECT_EQ(mob->lookedAt, Player::get()->Owner().Position());

  SetDestinationRandomNearObjectNode near(*mob, At(20, 0), 2, 3);
  for (int i = 0; i < 20; ++i) {
    near.Update();
    // The limits 2 and 3 are written as 2.5 with a tolerance of 0.51, which leaves 0.01 for
    // rounding. The choice is random, hence the twenty repetitions.
    EXPECT_NEAR(glm::distance(mob->navigator()->destination(), At(20, 0)), 2.5f, 0.51f);
  }
}

TEST_F(NodesTest, AMobFarFromThePlayerStandsStillUnlessConfiguredToMove) {
  MobNavigator& navigator = *mob->navigator();
  auto speed = [&] {
    // Clears the velocity first, so the result is due to this one physics step and not to an
    // earlier call.
    mob->SetVelocity(vec3(0));
    navigator.SetDestination(At(0, 5));
    navigator.OnPhysicsStep();
    return mob->Velocity().z;
  };
  EXPECT_GT(speed(), 0);
  // One unit beyond the limit; the destination stays near the mob, so only the player's distance
  // can stop it.
  Player::get()->Owner().SetPosition(At(MobNavigator::MAX_DISTANCE_TO_MOVE + 1, 0));
  EXPECT_EQ(speed(), 0);
  navigator.dontMoveIfTooFar = false;
  EXPECT_GT(speed(), 0);
}

TEST_F(NodesTest, TheDebugDrawingShowsAMobsDestination) {
  // Turns the player round to face the mob, so the destination between them is in view.
  Player::get()->SetDown(At(0, 8), 180);
  Play::Pass(0.3);
  mob->navigator()->SetDestination(At(3, 4));
  ASSERT_TRUE(engine::Window::Open("tests", 300, 150, true));
  auto redPixels = [] {
    engine::Loop::Run(0.1, 0.05);
    const auto picture = engine::ReadScreen();
    return std::ranges::count(picture->Pixels(), engine::Pixel{255, 0, 0});
  };
  // Red that is in the picture anyway is counted first, and only the increase is checked.
  const auto without = redPixels();
  Play::Do("sketch destinations");
  EXPECT_GT(redPixels(), without + 10);
  Play::Do("sketch");
}

TEST_F(NodesTest, AMobAvoidsAWallUntilTheLineToThePlayerIsFree) {
  // The range of 10 includes the player at 8, so he is within reach of the search but must not
  // count as an obstacle. The same node is used to the end, so the later checks also cover what it
  // remembers.
  ShouldAvoidObstacle avoid(*mob, 10);
  EXPECT_FALSE(Succeeds(avoid)) << "the player counted as an obstacle";
  EXPECT_FALSE(Succeeds(IsPlayerNotInLineOfSight(*mob)));
  Wall(-1, 1, 4);
  EXPECT_TRUE(Succeeds(IsPlayerNotInLineOfSight(*mob)));
  EXPECT_TRUE(Succeeds(avoid));
  // The mob now looks along x, where nothing is in its way. The node must still succeed, because
  // the wall is judged on the line to the player too.
  mob->Owner().SetAngles({0, 90, 0});
  EXPECT_TRUE(Succeeds(avoid)) << "the wall still hides the player";
  Wall(-1, 1, 4, 0);
  EXPECT_FALSE(Succeeds(avoid));
}

TEST_F(NodesTest, AMobSteersTowardsTheSideWithMoreRoom) {
  auto steersTo = [this] {
    // Makes a new node for each measurement, so no earlier decision can influence the direction.
    Succeeds(AvoidObstacle(*mob, 8));
    mob->navigator()->ForceEndMovement();
    return mob->navigator()->destination().x;
  };
  EXPECT_EQ(steersTo(), 0);
  Wall(1, 3, 3);
  EXPECT_LT(steersTo(), -0.03f);
  // The wall on the right stays at z = 3 and the new one on the left is nearer, at 2. Neither side
  // is free, and the mob must pick the one with more room.
  Wall(-3, -1, 2);
  EXPECT_GT(steersTo(), 0.03f);
}

TEST_F(NodesTest, AMobLooksForObstaclesAheadOnlyAtIntervals) {
  IsObstacleAheadNode ahead(*mob, 2);
  EXPECT_FALSE(Succeeds(ahead));
  Wall(0, 0, 1);
  int noticed = 0;
  for (int i = 0; i < 50; ++i) {
    Play::Pass(0.1);
    noticed += Succeeds(ahead);
  }
  // The block stays there during all 50 updates, so a node that looked every time would succeed 50
  // times.
  EXPECT_EQ(noticed, 2);
}

}  // namespace
