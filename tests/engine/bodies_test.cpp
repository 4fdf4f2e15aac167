/*
 * Checks rigid bodies, colliders, queries, contact callbacks and the capsule mover by building
 * small scenes, running the loop for a set time and comparing the outcome with values worked out
 * by hand. Scenes come from the fixture's helpers, often over a ground whose surface lies at
 * height 0. Callbacks reach the tests through components defined here: one writes contacts as
 * text, the other runs a function in each physics step. Physics runs in steps of 0.02 seconds and
 * drawn positions are interpolated, so a position read between frames can lag up to one step
 * behind.
 */
#include "engine/bodies/body.h"

#include "engine/bodies/capsule_mover.h"
#include "engine/bodies/physics.h"
#include "tests/engine/fixture.h"

namespace glm {
// GoogleTest finds this printer through the argument's type, so it must be in the namespace of
// vec3.
void PrintTo(const vec3& v, std::ostream* out) { *out << v.x << " " << v.y << " " << v.z; }
}  // namespace glm

namespace {
using namespace engine;
using Physics::Filter;

/// Records contact and trigger callbacks as text, such as "hit floor; ".
class ContactRecorder : public Component {
 public:
  std::string calls;
  int stays = 0;
  std::function<void()> onBegin;
  DESCRIBE(ContactRecorder, Component)

  void OnTriggerBegin(Collider& other) override { Record("in ", other); }
  void OnTriggerStay(Collider&) override { ++stays; }
  void OnTriggerEnd(Collider& other) override { Record("out ", other); }
  void OnContactBegin(const Contact& contact) override {
    first = contact.points.front();
    velocity = contact.velocity;
    impulse = contact.impulse;
    // Record comes last because onBegin may destroy this component; the fields have to be stored
    // before.
    Record("hit ", contact.other);
  }
  void OnContactStay(const Contact& contact) override {
    ++stays;
    // Starts over for each contact, so normals of (0, 1, 0) and (-1, 0, 0) in the same contact
    // give (-1, 1, 0), and none are left from an earlier step.
    sides = vec3(0);
    for (const ContactPoint& point : contact.points)
      for (int i = 0; i < 3; ++i)
        if (std::abs(point.normal[i]) > std::abs(sides[i])) sides[i] = point.normal[i];
  }
  void OnContactEnd(const Contact& contact) override { Record("left ", contact.other); }
  std::string TakeCalls() { return std::exchange(calls, ""); }

  ContactPoint first;
  vec3 velocity, impulse;
  vec3 sides;  // for each axis, the strongest normal of the last contacts

 private:
  void Record(const char* event, Collider& other) {
    calls += event + other.Owner().Name() + "; ";
    if (onBegin && (*event == 'i' || *event == 'h')) onBegin();  // "in" or "hit"
  }
};

/// Runs a function in each physics step, as game code does.
class StepCallback : public Component {
 public:
  std::function<void()> step;
  DESCRIBE(StepCallback, Component)
  void OnPhysicsStep() override {
    if (step) step();
  }
};

struct Bodies : EngineTest {
  /// Creates a static box.
  Object& Box(const char* name, vec3 position, vec3 size = vec3(1)) {
    Object& object = CreateObject(name);
    object.SetPosition(position);
    object.Add<BoxCollider>().size = size;
    return object;
  }
  /// Creates a box with a body.
  Body& Crate(vec3 position, vec3 size = vec3(1)) {
    return Box("crate", position, size).Add<Body>();
  }
  /// Creates a ground of 2 x 2 cell grids. `height` returns the number of solid cells at x and z.
  void Ground(std::function<int(int x, int z)> height = [](int, int) { return 4; }) {
    // The four grids start at -16 or 0 on x and z, so their seams run through the middle of the
    // ground. At y -4, the default of four solid cells puts the surface at 0.
    for (int i = 0; i < 4; ++i) {
      Object& object = CreateObject("ground");
      int x0 = i % 2 * 16 - 16, z0 = i / 2 * 16 - 16;
      object.SetPosition({x0, -4, z0});
      // The function is called after Ground has returned, so it must copy `height` and the
      // offsets.
      object.Add<CellCollider>().solid = [=](int x, int y, int z) {
        // Cells are solid for x from -16 to 15, whichever grid asks: a grid that looks past its
        // seam gets its neighbour's cells.
        return std::abs(x0 + x + 0.5f) < 16 && y < height(x0 + x, z0 + z);
      };
    }
  }
  const Filter all{Layer::Everything, Triggers::Included};
};

#define EXPECT_NEAR3(a, b, tolerance) \
  EXPECT_LT(glm::distance(vec3(a), vec3(b)), tolerance) << testing::PrintToString(vec3(a))
#define ASSERT_NEAR3(a, b, tolerance) \
  ASSERT_LT(glm::distance(vec3(a), vec3(b)), tolerance) << testing::PrintToString(vec3(a))

TEST_F(Bodies, FallAndComeToRest) {
  Ground();
  Body& crate = Crate({0.3, 3, 0.2});
  Body& tilted = Crate({-3, 3, 5});
  tilted.Owner().SetAngles({30, 20, 10});
  Object& ball = CreateObject("ball");
  ball.SetPosition({5, 2, 5});
  ball.Add<SphereCollider>();
  ball.Add<Body>();
  Pass(0.5);
  // Free fall for 0.5 seconds covers 9.81 * 0.5 * 0.5 / 2, or 9.81 * 0.125. The wide tolerance
  // leaves room for the step size and the lag of the drawn position.
  EXPECT_NEAR(crate.Owner().Position().y, 3 - 9.81 * 0.125, 0.15);
  Pass(6);
  EXPECT_NEAR3(crate.Owner().Position(), vec3(0.3, 0.5, 0.2), 0.02);
  EXPECT_NEAR(tilted.Owner().Position().y, 0.5, 0.02);
  EXPECT_NEAR3(ball.Position(), vec3(5, 0.5, 5), 0.02);
  EXPECT_TRUE(crate.Sleeping());
  EXPECT_TRUE(tilted.Sleeping());
  // A sleeping body wakes up when the ground below it is removed.
  for (CellCollider* cells : FindAll<CellCollider>()) {
    // One solid cell is left of four, so the surface drops to -3 and the crate's centre to -2.5.
    // Changed tells the collider that its function gives other results now.
    cells->solid = [](int, int y, int) { return y < 1; };
    cells->Changed();
  }
  Pass(3);
  EXPECT_NEAR(crate.Owner().Position().y, -2.5, 0.02);
}

TEST_F(Bodies, CollideWithPartlyFilledCells) {
  // A floor, with a low step at x 3 and 4 and a hole in it at z 5.
  CreateObject("ground").Add<CellCollider>().solid = [](int x, int y, int z) {
    // The number is the filled part of the cell from its bottom, so a cell at y 1 with 0.25 has
    // its top at 1.25.
    if (y == 1 && (x == 3 || x == 4) && z != 5) return 0.25f;
    return y == 0 ? 1.0f : 0.0f;
  };
  // The fifth ray passes the step's front at height 1.625 and comes down on its second cell at x
  // 4.5, where it has sunk by 4 * 0.25 to 1.25. A point of -1 with a zero normal stands for a
  // miss.
  struct {
    vec3 from, direction, point, normal;
  } cases[] = {
      {{3.5, 5, 3.5}, -Up, {3.5, 1.25, 3.5}, Up},
      {{3.5, 5, 5.5}, -Up, {3.5, 1, 5.5}, Up},
      {{0.5, 1.2, 3.5}, Right, {3, 1.2, 3.5}, -Right},
      {{3.5, 1.2, 5.5}, Forward, {3.5, 1.2, 6}, -Forward},
      {{0.5, 2.25, 3.5}, {1, -0.25, 0}, {4.5, 1.25, 3.5}, Up},
      {{0.5, 1.3, 3.5}, Right, vec3(-1), vec3(0)},  // passes above the step
      {{3.5, 1.1, 3.5}, Up, vec3(-1), vec3(0)},     // starts inside the step
      {{3.5, 1.1, 3.5}, Right, vec3(-1), vec3(0)},
  };
  for (const auto& [from, direction, point, normal] : cases) {
    auto hit = Physics::Ray(from, direction, 9, all);
    EXPECT_NEAR3(hit ? hit->point : vec3(-1), point, 1e-4f);
    EXPECT_NEAR3(hit ? hit->normal : vec3(0), normal, 1e-4f);
  }
  EXPECT_TRUE(FindFirst<CellCollider>()->Contains({3.5, 1.2, 3.5}));
  EXPECT_FALSE(FindFirst<CellCollider>()->Contains({3.5, 1.3, 3.5}));

  Body& high = Crate({4, 3, 3});
  Body& low = Crate({10, 3, 3});
  Pass(3);
  EXPECT_NEAR3(high.Owner().Position(), vec3(4, 1.75, 3), 0.02);
  EXPECT_NEAR3(low.Owner().Position(), vec3(10, 1.5, 3), 0.02);
  // The low step stops a crate that slides against it.
  low.SetVelocity({-8, 0, 0});
  Pass(1);
  EXPECT_NEAR3(low.Owner().Position(), vec3(5.5, 1.5, 3), 0.1);
}

// Colliders made of many cells or triangles have inner edges that a sliding shape could hit. With
// no friction, such a hit shows as a hop above 0.505 or as a loss of speed along the start
// direction.
TEST_F(Bodies, SlideOverSeamsWithoutCatching) {
  struct Case {
    const char* name;
    bool mesh;
    int shape;
    vec3 velocity;
  } cases[] = {
      {"box on cells", false, 0, {5, 0, 0}},     {"box across cells", false, 0, {3, 0, 4}},
      {"ball on cells", false, 1, {5, 0, 0}},    {"capsule on cells", false, 2, {0, 0, 5}},
      {"box on triangles", true, 0, {5, 0, 0}},  {"box across triangles", true, 0, {3, 0, 4}},
      {"ball on triangles", true, 1, {5, 0, 0}}, {"capsule on triangles", true, 2, {3, 0, 4}}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Loop::Reset();
    if (c.mesh) {
      auto mesh = std::make_shared<Mesh>();
      for (int x = -16; x < 16; ++x)
        for (int z = -16; z < 16; ++z)
          mesh->AddQuad({x, 0, z}, {x, 0, z + 1}, {x + 1, 0, z + 1}, {x + 1, 0, z}, {}, {});
      CreateObject("ground").Add<MeshCollider>().mesh = mesh;
    } else {
      Ground();
    }
    Object& object = CreateObject("slider");
    object.SetPosition({-8.3, 0.5, -7.6});
    if (c.shape == 0) object.Add<BoxCollider>();
    if (c.shape == 1) object.Add<SphereCollider>();
    if (c.shape == 2) object.Add<CapsuleCollider>().height = 1;
    for (Collider* collider : FindAll<Collider>()) collider->friction = 0;
    auto& body = object.Add<Body>();
    body.angularDrag = 0;
    body.SetVelocity(c.velocity);
    float highest = 0, slowest = 9;
    for (int i = 0; i < 150; ++i) {
      Loop::Frame(0.02);
      highest = std::max(highest, object.Position().y);
      // Each start velocity has length 5, as (3, 0, 4) does, so dividing by 5 gives the speed
      // along the original direction.
      slowest = std::min(slowest, glm::dot(body.Velocity(), c.velocity) / 5);
    }
    EXPECT_LT(highest, 0.505);
    EXPECT_GT(slowest, 4.95);
    // 150 frames of 0.02 make 3 seconds, but the drawn position is one step behind, hence 2.98.
    EXPECT_NEAR3(object.Position(), vec3(-8.3, 0.5, -7.6) + c.velocity * 2.98f, 0.1);
  }
}

TEST_F(Bodies, SlideForeverIfEitherColliderHasNoFriction) {
  // The friction of a pair is the geometric mean: 0.1 and 0.4 give 0.2, as two times 0.2 does. The
  // speed after a second is then 5 - 0.2 * 9.81 = 3.04, where an arithmetic mean of 0.25 would
  // leave 2.55. With 0.6 the crate stops after about 0.85 seconds.
  struct Case {
    float own, ground, speed;  // the speed after a second, of 5
  } cases[] = {{0, 1, 5}, {1, 0, 5}, {0.2f, 0.2f, 3.04f}, {0.1f, 0.4f, 3.04f}, {0.6f, 0.6f, 0}};
  for (const auto& [own, ground, speed] : cases) {
    Loop::Reset();
    Ground();
    for (auto* cells : FindAll<CellCollider>()) cells->friction = ground;
    Body& crate = Crate({-5, 0.5, 0});
    crate.Owner().Get<Collider>()->friction = own;
    crate.SetVelocity({5, 0, 0});
    Pass(1);
    EXPECT_NEAR(crate.Velocity().x, speed, 0.1f) << own << " on " << ground;
  }
}

TEST_F(Bodies, ForcesChangeTheVelocityAccordingToTheirMode) {
  Physics::SetGravity({0, 0, 0});
  Body& body = Crate({0, 0, 0});
  body.mass = 2;
  body.drag = 1;
  body.SetVelocity({10, 0, 0});
  Loop::Frame(0.02);
  EXPECT_FLOAT_EQ(body.Velocity().x, 9.8) << "v *= 1 - drag * dt";
  body.drag = body.angularDrag = 0;
  // With a mass of 2 and one step of 0.02, a value of 10 changes the speed by 10 / 2 * 0.02 = 0.1
  // as a force, 10 * 0.02 = 0.2 as an acceleration, 10 / 2 = 5 as an impulse, and 10 as a change
  // of velocity.
  struct Case {
    ForceMode mode;
    float speed;
  } cases[] = {{ForceMode::Force, 0.1},
               {ForceMode::Acceleration, 0.2},
               {ForceMode::Impulse, 5},
               {ForceMode::VelocityChange, 10}};
  for (auto [mode, speed] : cases) {
    body.SetVelocity({0, 0, 0});
    body.AddForce({0, 10, 0}, mode);
    Loop::Frame(0.02);
    EXPECT_NEAR3(body.Velocity(), vec3(0, speed, 0), 1e-4) << NameOf(mode);
  }
  body.SetVelocity({0, 0, 0});
  body.Owner().SetPosition({0, 0, 0});
  // The impulse of 1 gives a mass of 2 a speed of 0.5. It also turns the body about negative y,
  // since the cross product of (0.5, 0, 0) and (0, 0, 1) is (0, -0.5, 0). Both show without a
  // step.
  body.AddForceAt({0, 0, 1}, {0.5, 0, 0}, ForceMode::Impulse);
  EXPECT_NEAR3(body.Velocity(), vec3(0, 0, 0.5), 1e-4);
  EXPECT_LT(body.AngularVelocity().y, -0.1);
  body.SetAngularVelocity({0, 0, 0});
  body.Owner().SetAngles({0, 0, 90});
  body.AddOwnTorque({1, 0, 0}, ForceMode::VelocityChange);
  EXPECT_NEAR3(body.AngularVelocity(), vec3(0, 1, 0), 1e-4);
  EXPECT_NEAR3(body.Velocity(), vec3(0, 0, 0.5), 1e-4) << "placing a body keeps its speed";
}

TEST_F(Bodies, DontMoveAlongFrozenAxes) {
  auto crate = Template::FromText(R"(<object position="0 5 0"><BoxCollider/>
      <Body frozenPosition="y" frozenRotation="x z" centerOfMass="0 0.2 0"/></object>)",
                                  "test");
  Body& body = *Instantiate(*crate).Get<Body>();
  // The point lies off the centre of mass on all axes, so the impulse gives a torque about x, y
  // and z and pushes along all three. Only the axes that aren't frozen may respond.
  body.AddForceAt({3, 3, 3}, {0.5, 5.5, -0.4}, ForceMode::Impulse);
  Pass(1);
  EXPECT_EQ(body.Owner().Position().y, 5);
  EXPECT_GT(body.Owner().Position().x, 2);
  EXPECT_NEAR3(body.Owner().Up(), Up, 1e-4);
  EXPECT_GT(std::abs(body.AngularVelocity().y), 0.1);
}

TEST_F(Bodies, KinematicBodiesPushOthers) {
  Ground();
  Body& pusher = Crate({-2, 0.5, 0});
  pusher.kinematic = true;
  Body& crate = Crate({0, 0.5, 0});
  pusher.Owner().Add<StepCallback>().step = [&] {
    pusher.MovePosition(pusher.Owner().Position() + vec3(0.05, 0, 0));
  };
  // 50 steps of 0.05 move the pusher from -2 to 0.5. Its face then has pushed the crate, one unit
  // ahead, to 1.5.
  Loop::Run(1, 0.02);
  pusher.Owner().Get<StepCallback>()->step = nullptr;
  Loop::Run(0.04, 0.02);  // until the interpolated position reaches the simulated one
  EXPECT_NEAR(pusher.Owner().Position().x, 0.5, 1e-3);
  EXPECT_NEAR(crate.Owner().Position().x, 1.5, 0.1);
  pusher.kinematic = false;
  pusher.Owner().SetPosition({0, 9, 0});
  Pass(0.2);
  EXPECT_LT(pusher.Owner().Position().y, 9);
}

/// Three objects that move at a constant speed: a body, a kinematic body and a capsule mover.
struct InterpolatedMotion : Bodies {
  // A step spans 2.4 frames, so many frames fall between steps. Without interpolation an object
  // would stand still in some frames and jump by 0.4 in others, instead of moving 0.167 in each.
  static constexpr double Frame = 1.0 / 120;
  static constexpr float Speed = 20, Step = Speed * 0.02f;

  InterpolatedMotion() {
    Physics::SetGravity({0, 0, 0});
    auto inEachStep = [](Object& object, std::function<void()> step) {
      object.Add<StepCallback>().step = std::move(step);
    };
    Body& thrown = Crate({0, 5, 0});
    thrown.drag = 0;
    thrown.SetVelocity({Speed, 0, 0});
    Body& train = Crate({0, 5, 9});
    train.kinematic = true;
    inEachStep(train.Owner(), [&] { train.MovePosition(train.Owner().Position() + Right * Step); });
    Object& animal = CreateObject("animal");
    animal.SetPosition({0, 5, 18});
    auto& mover = animal.Add<CapsuleMover>();
    inEachStep(animal, [&] { mover.Move(Right * Step); });
    moving = {&thrown.Owner(), &train.Owner(), &animal};
    Loop::Run(0.1, Frame);
  }
  std::vector<Object*> moving;
};

TEST_F(InterpolatedMotion, IsSmoothInEveryFrame) {
  for (Object* object : moving) {
    Object& rider = CreateObject("rider", object);
    rider.SetLocalPosition({0, 2, 0});
    std::vector<float> inSteps;
    rider.Add<StepCallback>().step = [&] { inSteps.push_back(object->Position().x); };
    for (int i = 0; i < 200; ++i) {
      float before = rider.Position().x;
      Loop::Frame(Frame);
      ASSERT_NEAR(rider.Position().x - before, Speed * Frame, 1e-3) << object->Name() << i;
    }
    for (std::size_t i = 1; i < inSteps.size(); ++i)
      ASSERT_NEAR(inSteps[i] - inSteps[i - 1], Step, 1e-3) << "steps see simulated positions";
    Clock::SetScale(0);
    float before = rider.Position().x;
    Loop::Run(0.1, Frame);
    EXPECT_EQ(rider.Position().x, before) << "the position is constant while the game is paused";
    Clock::SetScale(1);
    // The function refers to `inSteps`, which ends with this pass of the loop, while the rider
    // lives on.
    rider.Get<StepCallback>()->step = nullptr;
  }
}

TEST_F(InterpolatedMotion, DoesntIncludeTeleports) {
  for (Object* object : moving) {
    vec3 there(0, 50, 0);
    object->SetPosition(there);
    EXPECT_EQ(object->Position(), there);
    EXPECT_TRUE(Physics::Ray({0, 50, -5}, Forward, 9, all)) << "at once";
    for (int i = 0; i < 4; ++i) {
      Loop::Frame(Frame);
      EXPECT_NEAR3(object->Position(), there, 4 * Speed * Frame + 1e-3);
    }
    bool jumped = false;
    // The train and the animal already have a callback that moves them. It is replaced here, so
    // they stand still apart from the jump.
    auto& steps = object->GetOrAdd<StepCallback>();
    steps.step = [&] {
      if (!std::exchange(jumped, true)) object->SetPosition({-90, 0, 0});
    };
    for (int i = 0; i < 10 && !jumped; ++i) Loop::Frame(Frame);
    EXPECT_NEAR3(object->Position(), vec3(-90, 0, 0), Step + 1e-3)
        << "the teleport is not interpolated";
    // `jumped` is local to this pass, so the callback has to go. Moving the object away then
    // clears the spot for the next one.
    steps.step = nullptr;
    object->SetPosition({0, -50, 0});
  }
}

TEST_F(InterpolatedMotion, ShowsRotationsAtOnceAndKeepsCollidersAtSimulatedPositions) {
  for (Object* object : moving) {
    Object& hand = Box("hand", object->Position() + vec3(0, 0, 3));
    hand.SetParent(object);
    for (int i = 0; i < 60; ++i) {
      float before = object->Position().x;
      Loop::Frame(Frame);
      ASSERT_NEAR(object->Position().x - before, Speed * Frame, 1e-3);
      object->SetAngles({0, i * 6, 0});
      ASSERT_NEAR(AngleBetween(object->Rotation(), FromEuler({0, i * 6, 0})), 0, 0.1);
      // Colliders stay at their simulated positions, up to one step ahead of the drawn ones.
      vec3 ahead = hand.Get<Collider>()->WorldBounds().center - hand.Position();
      ASSERT_NEAR3(ahead, vec3(ahead.x, 0, 0), 1e-3);
      // SinceStep is the part of a step that has passed since the last one: at 0.25, the drawn
      // object still has 0.75 * 0.4 = 0.3 to go to the simulated position.
      ASSERT_NEAR(ahead.x, Step * (1 - Loop::SinceStep()), 2e-3);
    }
    DestroyNow(&hand);
  }
}

// At 120 units a second a bullet moves 2.4 per step, more than the thickness of either wall plus
// its own size of 0.2, so testing end positions alone could let it through.
TEST_F(Bodies, StopAtThinWallsAtAnySpeed) {
  Ground([](int x, int) { return x == 5 ? 16 : 4; });
  Box("wall", {-5, 2, 0}, {0.1, 8, 8});
  for (float speed : {20.0f, -20.0f, 120.0f, -120.0f}) {
    Body& bullet = Crate({0, 3, 0.5}, vec3(0.2));
    bullet.SetVelocity({speed, 0, 0});
    Pass(0.5);
    EXPECT_LT(std::abs(bullet.Owner().Position().x), 5) << speed;
    DestroyNow(&bullet.Owner());
  }
}

TEST_F(Bodies, RaysHitTheNearestFrontFace) {
  Ground();
  Box("box", {0, 5, 0}, {2, 2, 2});
  Object& ball = CreateObject("ball");
  ball.SetPosition({5, 5, 0});
  // The scale applies to the collider as well: the radius of 0.5 becomes 1, so a ray from z -4
  // hits after 3.
  ball.SetLocalScale(vec3(2));
  ball.Add<SphereCollider>();
  Object& capsule = CreateObject("capsule");
  capsule.SetPosition({-5, 5, 0});
  capsule.Add<CapsuleCollider>();
  Object& pane = CreateObject("pane");
  auto mesh = std::make_shared<Mesh>();
  mesh->AddQuad({-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}, {},
                {});  // visible from the side of negative z
  pane.SetPosition({0, 5, 7});
  pane.Add<MeshCollider>().mesh = mesh;
  Object& door = Box("door", {0, 2, -6});
  door.Get<BoxCollider>()->trigger = true;
  door.SetLayer(Layer::Doors);

  const Filter solid{Layer::Everything, Triggers::Ignored};
  // A case without an object name expects a miss, and its distance and normal aren't checked. Rays
  // don't hit a shape they start in: from the middle of the box the ray goes on to the ground, and
  // from inside the cells it hits nothing, even across a seam.
  struct Case {
    const char* name;
    vec3 from, direction;
    Filter filter;
    const char* object;
    float distance;
    vec3 normal;
  } cases[] = {
      {"cells from above", {-3.5, 3, -3.5}, {0, -1, 0}, solid, "ground", 3, Up},
      {"cells from far above", {3.5, 1000, -3.5}, {0, -5, 0}, solid, "ground", 1000, Up},
      {"cells from the side", {20, -1.5, 3.3}, {-1, 0, 0}, solid, "ground", 4, Right},
      {"cells from inside", {3, -1, 3}, {0, -1, 0}, solid, "", 0, {}},
      {"cells from inside, past a seam", {3, -1, 3}, {-1, 0, 0}, solid, "", 0, {}},
      {"a box", {0, 9, 0}, {0, -1, 0}, solid, "box", 3, Up},
      {"from inside the box", {0, 5, 0}, {0, -1, 0}, solid, "ground", 5, Up},
      {"a scaled ball", {5, 5, -4}, {0, 0, 1}, solid, "ball", 3, -Forward},
      {"from inside the ball", {5, 5, 0.5}, {0, 0, 1}, solid, "", 0, {}},
      {"a capsule's end", {-5, 9, 0}, {0, -1, 0}, solid, "capsule", 3, Up},
      {"a pane from the front", {0.2, 5, 3}, {0, 0, 1}, solid, "pane", 4, -Forward},
      {"a pane from behind", {0.2, 5, 9}, {0, 0, -1}, solid, "box", 8, Forward},
      {"not a trigger", {0, 4, -6}, {0, -1, 0}, solid, "ground", 4, Up},
      {"a trigger", {0, 4, -6}, {0, -1, 0}, all, "door", 1.5, Up},
      {"one layer",
       {0, 4, -6},
       {0, -1, 0},
       {Layer::Mask(Layer::Doors), Triggers::Ignored},
       "",
       0,
       {}},
      {"all but an object",
       {0, 9, 0},
       {0, -1, 0},
       {Layer::Everything, Triggers::Ignored, FindObject("box")},
       "ground",
       9,
       Up},
  };
  for (const Case& c : cases) {
    auto hit = Physics::Ray(c.from, c.direction, 2000, c.filter);
    EXPECT_EQ(hit ? hit->object->Name() : "", c.object) << c.name;
    if (!hit) continue;
    EXPECT_NEAR(hit->distance, c.distance, 1e-3) << c.name;
    EXPECT_NEAR3(hit->normal, c.normal, 1e-3) << c.name;
    // Distances are in units, not in multiples of the direction, so the ray along (0, -5, 0) from
    // height 1000 reports 1000 and not 200.
    EXPECT_NEAR3(hit->point, c.from + Normalized(c.direction) * c.distance, 1e-3) << c.name;
  }
  EXPECT_FALSE(Physics::Ray({0, 9, 0}, {0, -1, 0}, 2.9, all)) << "too short";

  auto hits = Physics::RayAll({0, 5, -9}, {0, 0, 1}, 30, all);
  ASSERT_EQ(hits.size(), 2);
  EXPECT_EQ(hits[0].object->Name() + hits[1].object->Name(), "boxpane");
}

TEST_F(Bodies, RaysHitCollidersThatWereMovedInTheSameFrame) {
  // Asks from above the origin what is there. No frame runs in this test, so each answer shows
  // that the query sees the latest changes.
  auto below = [&] {
    auto hit = Physics::Ray({0, 10, 0}, {0, -1, 0}, 100, all);
    return hit ? hit->object->Name() : "";
  };
  Object& outer = CreateObject("outer");
  Object& box = Box("box", {0, 0, 0});
  EXPECT_EQ(below(), "box");
  box.SetParent(&outer);
  outer.SetPosition({5, 0, 0});
  EXPECT_EQ(below(), "");
  // The parent stands at x 5 and the stretched box is 20 wide, from -5 to 15, so it covers the ray
  // again.
  outer.SetLocalScale({20, 1, 1});
  EXPECT_EQ(below(), "box");
  box.Get<BoxCollider>()->SetEnabled(false);
  EXPECT_EQ(below(), "");
  box.Get<BoxCollider>()->SetEnabled(true);
  box.Add<Body>();
  EXPECT_EQ(below(), "box");
  Destroy(&box);
  EXPECT_EQ(below(), "");
  Object& ground = CreateObject("mesh");
  auto& collider = ground.Add<MeshCollider>();
  EXPECT_EQ(below(), "") << "no mesh yet";
  collider.mesh = std::make_shared<Mesh>();
  collider.mesh->AddQuad({-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}, {}, {});
  collider.Changed();
  EXPECT_EQ(below(), "mesh");
}

TEST_F(Bodies, SweepsAndOverlapsFindColliders) {
  Ground();
  Box("box", {0, 5, 0}, {2, 2, 2}).SetAngles({0, 45, 0});
  using namespace Physics;
  // Physics::Box is written in full because the fixture's method Box hides it. The box is turned
  // by 45 degrees, so its edge lies at sqrt(2) along x: a sphere of radius 1 from x -9 travels 9 -
  // sqrt(2) - 1. A volume that starts inside a collider passes it, and one that just touches the
  // ground can slide along it.
  struct Case {
    Volume volume;
    vec3 direction;
    const char* object;
    float distance;
  } cases[] = {
      {Sphere{{3, 4, 3}, 0.5}, {0, -1, 0}, "ground", 3.5},
      {Sphere{{0, 9, 0}, 0.5}, {0, -1, 0}, "box", 2.5},
      {Sphere{{-9, 5, 0}, 1}, {1, 0, 0}, "box", 9 - std::sqrt(2.0f) - 1},
      {Physics::Box{{0, 9, 0}, {20, 1, 20}}, {0, -1, 0}, "box", 2.5},
      {Physics::Box{{0, 5, 0}, {1, 1, 1}}, {0, -1, 0}, "ground", 4.5},  // starts inside the box
      {Capsule{{4, 3, 0}, {4, 7, 0}, 0.5}, {-1, 0, 0}, "box", 4 - std::sqrt(2.0f) - 0.5f},
      {Sphere{{3, 0.5, 3}, 0.5}, {1, 0, 0}, "", 0}};  // along the ground
  for (const Case& c : cases) {
    auto hit = Sweep(c.volume, c.direction, 50, all);
    EXPECT_EQ(hit ? hit->object->Name() : "", c.object) << c.distance;
    EXPECT_NEAR(hit ? hit->distance : 0, c.distance, 2e-3) << c.object;
  }
  EXPECT_EQ(SweepAll(Sphere{{0.6, 9, 0.6}, 0.5}, {0, -1, 0}, 50, all).size(), 2);

  EXPECT_EQ(Overlap(Sphere{{0, 5, 1.8}, 0.5}, all).size(), 1);
  EXPECT_EQ(Overlap(Sphere{{1, 5, 1}, 0.3}, all).size(), 0)
      << "inside the bounding box, but not inside the rotated box";
  EXPECT_EQ(Overlap(Physics::Box{{8, 0.5, 8}, {1, 1, 1}}, all).size(), 0) << "only touches";
  EXPECT_EQ(Overlap(Physics::Box{{8, -2, 8}, {0.5, 0.5, 0.5}}, all).size(), 1) << "deep inside";
  EXPECT_EQ(Overlap(Capsule{{8, 0.4, 8}, {8, 2, 8}, 0.5}, all).size(), 1);

  auto* box = FindObject("box")->Get<BoxCollider>();
  EXPECT_TRUE(box->Contains({1.3, 5, 0}));
  EXPECT_FALSE(box->Contains({1, 5, 1}));
  EXPECT_TRUE(box->WorldBounds().Contains({1, 5, 1}));
  EXPECT_NEAR3(box->WorldBounds().size, vec3(2 * std::sqrt(2.0f), 2, 2 * std::sqrt(2.0f)), 1e-3);
  EXPECT_FALSE(box->Intersects(*FindObject("ground")->Get<Collider>()));
  box->Owner().SetPosition({2, 0.9, 2});
  EXPECT_TRUE(box->Intersects(*FindAll<CellCollider>().back()));
}

TEST_F(Bodies, TriggersReportBeginStayAndEnd) {
  Object& zone = Box("zone", {0, 0, 0}, {4, 4, 4});
  zone.Get<BoxCollider>()->trigger = true;
  auto& seen = zone.Add<ContactRecorder>();
  Object& rider = CreateObject("rider");
  rider.SetPosition({9, 0, 0});
  rider.Add<Body>().useGravity = false;
  auto& riderSaw = rider.Add<ContactRecorder>();
  Object& hull = CreateObject("hull", &rider);
  hull.SetPosition({9, 0, 0});
  hull.Add<BoxCollider>();
  auto& hullSaw = hull.Add<ContactRecorder>();

  Pass(0.1);
  EXPECT_EQ(seen.TakeCalls(), "");
  rider.SetPosition({1, 0, 0});
  Pass(0.1);
  EXPECT_EQ(seen.TakeCalls(), "in hull; ");
  EXPECT_GT(seen.stays, 2);
  EXPECT_EQ(riderSaw.TakeCalls(), "in zone; ")
      << "the object with the body gets the callbacks, too";
  EXPECT_EQ(hullSaw.TakeCalls(), "in zone; ");
  rider.SetPosition({9, 0, 0});
  Pass(0.1);
  EXPECT_EQ(seen.TakeCalls() + riderSaw.TakeCalls(), "out hull; out zone; ");

  // Static colliders are reported, too. The overlap ends when they are disabled or destroyed.
  Object& rock = Box("rock", {1, 1, 1});
  Pass(0.1);
  EXPECT_EQ(seen.TakeCalls(), "in rock; ");
  rock.SetActive(false);
  // Deactivation reports the end at once, whereas a destroyed rock needs the frame below, since
  // Destroy is deferred.
  EXPECT_EQ(seen.TakeCalls(), "out rock; ");
  rock.SetActive(true);
  Pass(0.1);
  Destroy(&rock);
  Frame();
  EXPECT_EQ(seen.TakeCalls(), "in rock; out rock; ");

  Physics::IgnoreCollision(*zone.Get<Collider>(), *hull.Get<Collider>());
  rider.SetPosition({1, 0, 0});
  Pass(0.1);
  EXPECT_EQ(seen.TakeCalls(), "");
  // Lifting the exception makes the overlap begin anew, even though nothing has moved.
  Physics::IgnoreCollision(*zone.Get<Collider>(), *hull.Get<Collider>(), false);
  Pass(0.1);
  EXPECT_EQ(seen.TakeCalls(), "in hull; ");
  Destroy(&zone);
  Frame();
  // These calls follow the hull's first "in zone": leaving the zone, the new begin when the pair
  // is no longer ignored, and the end caused by destroying the zone.
  EXPECT_EQ(hullSaw.TakeCalls(), "out zone; in zone; out zone; ");
}

TEST_F(Bodies, ContactsReportNormalVelocityAndImpulse) {
  Ground();
  Body& crate = Crate({1.5, 3, 1.5});
  crate.mass = 2;
  auto& saw = crate.Owner().Add<ContactRecorder>();
  // The crate's underside starts 2.5 above the ground and needs about 0.71 seconds to fall, so
  // nothing may be reported after 0.6.
  Pass(0.6);
  EXPECT_EQ(saw.TakeCalls(), "");
  Pass(1);
  EXPECT_EQ(saw.TakeCalls(), "hit ground; ");
  EXPECT_NEAR3(saw.first.normal, Up, 1e-3);
  EXPECT_NEAR(saw.first.position.y, 0, 0.2);
  float speed = std::sqrt(2 * 9.81f * 2.5f);
  // The reported velocity points up although the crate falls, and the impulse is the one that
  // stops a mass of 2 at about 7 units a second, roughly 14.
  EXPECT_NEAR(saw.velocity.y, speed, 0.3);
  EXPECT_NEAR(saw.impulse.y, 2 * speed, 2);
  Pass(3);
  EXPECT_TRUE(crate.Sleeping());
  EXPECT_EQ(saw.TakeCalls(), "") << "falling asleep doesn't end the contact";
  crate.Owner().SetPosition({1.5, 8, 1.5});
  Pass(0.1);
  EXPECT_EQ(saw.TakeCalls(), "left ground; ");
}

TEST_F(Bodies, ContactsReportTheGroundAndAWallTogether) {
  Ground([](int x, int) { return x == 5 ? 6 : 4; });
  // Gravity pulls towards the ground and the wall equally. The crate starts 0.1 from each, and as
  // both are cells of one collider, they must come as one contact with both normals.
  Physics::SetGravity({9, -9, 0});
  auto& saw = Crate({4.4, 0.6, 3.5}).Owner().Add<ContactRecorder>();
  Pass(0.5);
  EXPECT_EQ(saw.TakeCalls(), "hit ground; ");
  EXPECT_NEAR3(saw.sides, vec3(-1, 1, 0), 1e-3);
}

TEST_F(Bodies, CollidersAreStaticWithoutABody) {
  Object& crate = Crate({0, 9, 0}).Owner();
  Pass(0.5);
  EXPECT_LT(crate.Position().y, 8.5);
  Destroy(crate.Get<Body>());
  Pass(0.1);
  vec3 position = crate.Position();
  Pass(0.5);
  EXPECT_EQ(crate.Position(), position) << "without a body the box doesn't fall";
  // Dropped from 1.5 above, this crate has to rest one unit above the other, which now acts as a
  // static collider. Once that one gets a body again, both must fall.
  Body& onTop = Crate(position + vec3(0, 1.5, 0));
  Pass(2);
  EXPECT_NEAR3(onTop.Owner().Position(), position + Up, 0.02);
  crate.Add<Body>();
  Pass(0.5);
  EXPECT_LT(onTop.Owner().Position().y, position.y);
}

TEST_F(Bodies, CanBeDestroyedInContactCallbacks) {
  Ground();
  for (int i = 0; i < 20; ++i) {
    // Integer division puts the crates in four rows of five: number 7 stands at x 2, height 1 + 1
    // * 1.1 = 2.1. Even numbers use the deferred Destroy and odd ones DestroyNow, which removes
    // the object in the middle of the physics callbacks.
    Object& bomb = Crate({i % 5, 1 + i / 5 * 1.1f, 0}).Owner();
    auto& fuse = bomb.Add<ContactRecorder>();
    bool now = i % 2;
    fuse.onBegin = [&bomb, now] { now ? DestroyNow(&bomb) : Destroy(&bomb); };
  }
  Pass(3);
  EXPECT_EQ(FindAll<Body>().size(), 0);
  EXPECT_EQ(log, "");
}

TEST_F(Bodies, PassThroughLayersThatDontCollide) {
  Ground();
  Physics::SetLayersCollide(Layer::Mobs, Layer::Default, false);
  Body& ghost = Crate({0, 2, 0});
  ghost.Owner().SetLayer(Layer::Mobs);
  Body& other = Crate({4, 2, 0});
  Pass(2);
  EXPECT_LT(ghost.Owner().Position().y, -5);
  EXPECT_NEAR(other.Owner().Position().y, 0.5, 0.02);
}

struct CapsuleMovers : Bodies {
  CapsuleMovers() {
    // The ground is flat at height 0. There is a wall of one block at x 5, a high wall at x -8, and
    // a hole at x 3, z 3.
    Ground([](int x, int z) { return x == 5 ? 5 : x == -8 ? 9 : x == 3 && z == 3 ? 2 : 4; });
    Object& player = CreateObject("player");
    player.SetLayer(Layer::IgnoreRaycast);
    mover = &player.Add<CapsuleMover>();
    mover->radius = 0.4f;
    mover->height = 1.8f;
  }
  void Slope(float degrees) { Box("slope", {0, 0, -8}, {8, 0.2, 4}).SetAngles({0, 0, degrees}); }
  /// Puts the capsule's feet at a point and walks with gravity. Returns the final position of its
  /// feet.
  vec3 Walk(vec3 feet, vec3 velocity, float seconds) {
    mover->Owner().SetPosition(feet + vec3(0, 0.9, 0));
    // The tiny move downwards lets the mover find its ground, since Grounded still describes the
    // place before the teleport.
    mover->Move({0, -0.001, 0});
    return ContinueWalking(velocity, seconds);
  }
  vec3 ContinueWalking(vec3 velocity, float seconds) {
    float fall = 0;
    for (float time = 0; time < seconds - 1e-4f; time += 0.02f) {
      // On the ground, a constant small fall speed keeps the capsule pressed down, so it follows
      // steps and slopes; in the air, the speed grows by 0.196 per step.
      fall = mover->Grounded() ? -0.5f : fall - 9.81f * 0.02f;
      mover->Move((velocity + vec3(0, fall, 0)) * 0.02f);
    }
    return mover->Owner().Position() - vec3(0, 0.9, 0);
  }
  CapsuleMover* mover;
};

TEST_F(CapsuleMovers, WalkClimbStepsAndStopAtWalls) {
  Box("low step", {-2, 0.05, 8}, {2, 0.1, 4});
  Box("step", {1, 0.15, 8}, {2, 0.3, 4});
  Box("high step", {1, 0.25, -12}, {2, 0.5, 4});
  Box("ceiling", {-5, 1.75, 10}, {2, 0.5, 2});
  const float gap = 0.01f;
  // The mover keeps a gap of 0.01 to surfaces: at the wall at x 5 it stops at 5 - 0.4 - 0.01 =
  // 4.59. It climbs the step of 0.3 but not the one of 0.5. On the edge at x 6, its round end
  // sinks in beside the corner: sqrt(0.41 * 0.41 - 0.2 * 0.2) - 0.4 puts the feet about 0.04 below
  // the top at 1.
  struct Case {
    const char* name;
    vec3 feet, velocity;
    float seconds;
    vec3 end;
    bool grounded, side;
  } cases[] = {
      {"falls and stands", {0, 2, 0}, {0, 0, 0}, 2, {0, gap, 0}, true, false},
      {"crosses all seams at full speed",
       {-6.5, gap, -5.2},
       {4, 0, 3},
       2.5,
       {3.5, gap, 2.3},
       true,
       false},
      {"stops at a wall", {2, gap, 0}, {5, 0, 0}, 2, {4.59, gap, 0}, true, true},
      {"slides along a wall", {4, gap, 4}, {3, 0, 3}, 2, {4.59, gap, 10}, true, true},
      {"stops in a corner", {4, gap, 0}, {50, 0, 0}, 1, {4.59, gap, 0}, true, true},
      {"does not tunnel at 50 a second", {0, gap, 0}, {-50, 0, 0}, 1, {-6.59, gap, 0}, true, true},
      {"does not tunnel at 1000 a second",
       {0, gap, 0},
       {-1000, 0, 0},
       1,
       {-6.59, gap, 0},
       true,
       true},
      {"climbs steps", {-5, gap, 7}, {4, 0, 0}, 1.5, {1, 0.3 + gap, 7}, true, false},
      {"climbs them slowly, too", {-0.5, gap, 7}, {0.25, 0, 0}, 6, {1, 0.3 + gap, 7}, true, false},
      {"follows them down", {1, 0.3 + gap, 7}, {3, 0, 0}, 1, {4, gap, 7}, true, false},
      {"stops at a high step", {-2, gap, -12}, {4, 0, 0}, 2, {-0.41, gap, -12}, true, true},
      {"does not fit below", {-8.5 + 6, gap, 10}, {-4, 0, 0}, 0.5, {-3.59, gap, 10}, true, true},
      {"starts inside the ground", {0, -0.2, 0}, {0, 0, 0}, 0.1, {0, gap, 0}, true, false},
      {"starts inside a wall", {4.8, 0.01, 0}, {0, 0, 0}, 0.1, {4.59, gap, 0}, true, false},
      {"stands on an edge", {6.2, 1 + gap, 0}, {0, 0, 0}, 2, {6.2, 0.957, 0}, true, false},
      {"falls into a hole of its size",
       {3.5, gap, 1},
       {0, 0, 2.5},
       2,
       {3.5, -2 + gap, 3.59},
       true,
       true},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    EXPECT_NEAR3(Walk(c.feet, c.velocity, c.seconds), c.end, 0.015);
    EXPECT_EQ(mover->Grounded(), c.grounded);
    EXPECT_EQ(mover->HitSide(), c.side);
    vec3 rest = ContinueWalking({0, 0, 0}, 0.1);
    EXPECT_EQ(ContinueWalking({0, 0, 0}, 1), rest) << "it creeps";
  }
}

TEST_F(CapsuleMovers, ClimbOnlyGentleSlopes) {
  // Walking 6.8 units from x -5 leads to x 1.8, where a slope of 44 degrees is about 1.9 high. The
  // limit lies between 44 and 50 degrees; on steeper ones the mover stays on the flat ground,
  // whose normal has y 1 instead of the cosine of the angle.
  struct Case {
    float degrees, height;
  } cases[] = {{20, 0.6}, {44, 2}, {50, 0}, {70, 0}};
  for (auto [degrees, height] : cases) {
    Slope(degrees);
    EXPECT_NEAR(Walk({-5, 0.01, -8}, {4, 0, 0}, 1.7).y, height, 0.3) << degrees;
    vec3 rest = ContinueWalking({0, 0, 0}, 0.1);
    EXPECT_EQ(ContinueWalking({0, 0, 0}, 1), rest) << "it slips";
    float slope = height ? std::cos(glm::radians(degrees)) : 1;
    EXPECT_NEAR(mover->GroundNormal().y, slope, 1e-3);
    DestroyNow(FindObject("slope"));
  }
  Slope(60);
  EXPECT_LT(Walk({1, 1.95, -8}, {0, 0, 0}, 2).y, 0.02) << "too steep to stand on";
}

TEST_F(CapsuleMovers, StopAtTheCeilingAlsoAfterAChangeOfHeight) {
  Walk({0, 0.01, 0}, {0, 0, 0}, 0.1);
  mover->Move({0, 0.1, 0});
  EXPECT_FALSE(mover->Grounded());
  Box("ceiling", {0, 3, 0});
  mover->Move({0, 3, 0});
  EXPECT_TRUE(mover->HitCeiling());
  // The ceiling's underside is at 2.5; half the height and the gap come off it. With the height
  // changed to 1, the half is 0.5, so the centre may rise to 1.99.
  EXPECT_NEAR(mover->Owner().Position().y, 2.5 - 0.9 - 0.01, 2e-3);
  mover->height = 1;
  mover->Move({0, 1, 0});
  EXPECT_NEAR(mover->Owner().Position().y, 2.5 - 0.5 - 0.01, 2e-3);
  mover->Owner().SetPosition({-4, 3, -4});
  for (int i = 0; i < 100; ++i) {
    // SimpleMove takes a velocity and handles falling itself, so the 99 upwards must have no
    // effect. 100 frames of 0.02 at speed 1 lead from x -4 to about -2.
    mover->SimpleMove({1, 99, 0});
    Loop::Frame(0.02);
  }
  EXPECT_TRUE(mover->SimpleMove({0, 0, 0}));
  EXPECT_NEAR3(mover->Owner().Position(), vec3(-2.02, 0.51, -4), 0.03);
}

TEST_F(CapsuleMovers, StayInAHoleThatACreatureShares) {
  const vec3 hole(3.5, -2, 3.5);
  Object &sheep = Box("sheep", {}, {0.5, 0.7, 0.5}), &person = CreateObject("person");
  auto& shape = person.Add<CapsuleCollider>();
  shape.radius = 0.3f;
  shape.height = 1.7f;
  for (auto [creature, middle] : {std::pair(&sheep, 0.35f), std::pair(&person, 0.85f)}) {
    SCOPED_TRACE(creature->Name());
    creature->Add<Body>().kinematic = true;
    // The hole is one cell wide and the capsule 0.8, which leaves 0.1 on each side. The creature,
    // kinematic and so immovable, stands 0.2 towards a corner and overlaps the player; getting out
    // of it must not push the player into a wall or the ground.
    for (vec3 side : {vec3(1, 0, 1), vec3(1, 0, -1), vec3(-1, 0, 1), vec3(-1, 0, -1)})
      for (vec3 way : {Right, -Right, Forward, -Forward}) {
        creature->SetPosition(hole + Up * middle + side * 0.2f);
        const vec3 end = Walk(hole + Up * 0.01f, way * 3.0f, 0.5);
        EXPECT_NEAR3(end, vec3(hole.x, end.y, hole.z), 0.15) << "it is in a wall";
        EXPECT_GT(end.y, hole.y) << "it is in the ground";
      }
    creature->SetActive(false);
  }
}

TEST_F(CapsuleMovers, PushBodiesAndEnterTriggers) {
  Body& crate = Crate({2, 0.5, 0});
  Object& zone = Box("zone", {0, 1, 0});
  zone.Get<BoxCollider>()->trigger = true;
  auto& seen = zone.Add<ContactRecorder>();
  Object& hat = Box("hat", {0, 0, 0});  // attached to the player, so it doesn't block the player
  hat.SetParent(&mover->Owner(), Placement::KeepLocal);
  std::string touched;
  mover->touched.Add([&](const CapsuleMover::Touch& touch) {
    // The mover reports what it touches, and the pushing is done by this callback. `touch.body` is
    // null for the ground, which has no body.
    touched = touch.collider->Owner().Name();
    if (touch.body) touch.body->AddForce(touch.motion * 5.0f, ForceMode::Impulse);
  });
  Walk({-2, 0.01, 0}, {0, 0, 0}, 0.1);
  EXPECT_EQ(touched, "ground");
  for (int i = 0; i < 100; ++i) {
    ContinueWalking({2, 0, 0}, 0.02);
    Loop::Frame(0.02);
  }
  EXPECT_GT(crate.Owner().Position().x, 2.2);
  EXPECT_NE(seen.calls.find("in player; "), std::string::npos) << seen.calls;
  EXPECT_NE(seen.calls.find("out player; "), std::string::npos) << seen.calls;
  Object& ball = CreateObject("ball");
  ball.SetPosition(mover->Owner().Position() + vec3(0.1, 3, 0));
  ball.Add<SphereCollider>();
  auto& saw = ball.Add<ContactRecorder>();
  ball.Add<Body>();
  // The hat is wider than the capsule and could catch the ball first.
  Destroy(&hat);
  Pass(1);
  EXPECT_EQ(saw.TakeCalls().substr(0, 12), "hit player; ");
}
}  // namespace
