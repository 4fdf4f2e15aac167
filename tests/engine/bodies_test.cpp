#include "engine/bodies/body.h"

#include "engine/bodies/capsule_mover.h"
#include "engine/bodies/physics.h"
#include "tests/engine/fixture.h"

namespace glm {
void PrintTo(const vec3& v, std::ostream* out) { *out << v.x << " " << v.y << " " << v.z; }
}  // namespace glm

namespace {
using namespace engine;
using Physics::Filter;

/// Says what happened to it, as "begin floor".
class Witness : public Component {
 public:
  std::string said;
  int stays = 0;
  std::function<void()> onBegin;
  DESCRIBE(Witness, Component)

  void OnTriggerBegin(Collider& other) override { Say("in ", other); }
  void OnTriggerStay(Collider&) override { ++stays; }
  void OnTriggerEnd(Collider& other) override { Say("out ", other); }
  void OnContactBegin(const Contact& contact) override {
    first = contact.points.front();
    velocity = contact.velocity;
    impulse = contact.impulse;
    Say("hit ", contact.other);
  }
  void OnContactStay(const Contact& contact) override {
    ++stays;
    sides = vec3(0);
    for (const ContactPoint& point : contact.points)
      for (int i = 0; i < 3; ++i)
        if (std::abs(point.normal[i]) > std::abs(sides[i])) sides[i] = point.normal[i];
  }
  void OnContactEnd(const Contact& contact) override { Say("left ", contact.other); }
  std::string Taken() { return std::exchange(said, ""); }

  ContactPoint first;
  vec3 velocity, impulse;
  vec3 sides;  // from where it is held

 private:
  void Say(const char* what, Collider& other) {
    said += what + other.Owner().Name() + "; ";
    if (onBegin && (*what == 'i' || *what == 'h')) onBegin();
  }
};

/// Code of the game in physics steps.
class Steps : public Component {
 public:
  std::function<void()> step;
  DESCRIBE(Steps, Component)
  void OnPhysicsStep() override {
    if (step) step();
  }
};

struct Bodies : EngineTest {
  /// A box at a place, still or moving.
  Object& Box(const char* name, vec3 position, vec3 size = vec3(1)) {
    Object& object = CreateObject(name);
    object.SetPosition(position);
    object.Add<BoxCollider>().size = size;
    return object;
  }
  Body& Crate(vec3 position, vec3 size = vec3(1)) {
    return Box("crate", position, size).Add<Body>();
  }
  /// Solid cells below a height that may differ from place to place, made of 2 x 2 grids.
  void Ground(std::function<int(int x, int z)> height = [](int, int) { return 4; }) {
    for (int i = 0; i < 4; ++i) {
      Object& object = CreateObject("ground");
      int x0 = i % 2 * 16 - 16, z0 = i / 2 * 16 - 16;
      object.SetPosition({x0, -4, z0});
      object.Add<CellCollider>().solid = [=](int x, int y, int z) {
        return std::abs(x0 + x + 0.5f) < 16 && y < height(x0 + x, z0 + z);
      };
    }
  }
  const Filter all{Layer::Everything, Triggers::Included};
};

#define EXPECT_NEAR3(a, b, most) \
  EXPECT_LT(glm::distance(vec3(a), vec3(b)), most) << testing::PrintToString(vec3(a))
#define ASSERT_NEAR3(a, b, most) \
  ASSERT_LT(glm::distance(vec3(a), vec3(b)), most) << testing::PrintToString(vec3(a))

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
  EXPECT_NEAR(crate.Owner().Position().y, 3 - 9.81 * 0.125, 0.15);
  Pass(6);
  EXPECT_NEAR3(crate.Owner().Position(), vec3(0.3, 0.5, 0.2), 0.02);
  EXPECT_NEAR(tilted.Owner().Position().y, 0.5, 0.02);
  EXPECT_NEAR3(ball.Position(), vec3(5, 0.5, 5), 0.02);
  EXPECT_TRUE(crate.Sleeping());
  EXPECT_TRUE(tilted.Sleeping());
  // It wakes when its ground goes.
  for (CellCollider* cells : FindAll<CellCollider>()) {
    cells->solid = [](int, int y, int) { return y < 1; };
    cells->Changed();
  }
  Pass(3);
  EXPECT_NEAR(crate.Owner().Position().y, -2.5, 0.02);
}

TEST_F(Bodies, StandOnCellsThatAreNotFull) {
  // A floor, with a low step at x 3 and 4 and a hole in it at z 5.
  CreateObject("ground").Add<CellCollider>().solid = [](int x, int y, int z) {
    if (y == 1 && (x == 3 || x == 4) && z != 5) return 0.25f;
    return y == 0 ? 1.0f : 0.0f;
  };
  struct {
    vec3 from, direction, point, normal;
  } cases[] = {
      {{3.5, 5, 3.5}, -Up, {3.5, 1.25, 3.5}, Up},
      {{3.5, 5, 5.5}, -Up, {3.5, 1, 5.5}, Up},
      {{0.5, 1.2, 3.5}, Right, {3, 1.2, 3.5}, -Right},
      {{3.5, 1.2, 5.5}, Forward, {3.5, 1.2, 6}, -Forward},
      {{0.5, 2.25, 3.5}, {1, -0.25, 0}, {4.5, 1.25, 3.5}, Up},
      {{0.5, 1.3, 3.5}, Right, vec3(-1), vec3(0)},  // over it
      {{3.5, 1.1, 3.5}, Up, vec3(-1), vec3(0)},     // from inside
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
  // The step stops what slides against it.
  low.SetVelocity({-8, 0, 0});
  Pass(1);
  EXPECT_NEAR3(low.Owner().Position(), vec3(5.5, 1.5, 3), 0.1);
}

TEST_F(Bodies, SlideOverSeams) {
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
      slowest = std::min(slowest, glm::dot(body.Velocity(), c.velocity) / 5);
    }
    EXPECT_LT(highest, 0.505);
    EXPECT_GT(slowest, 4.95);
    EXPECT_NEAR3(object.Position(), vec3(-8.3, 0.5, -7.6) + c.velocity * 2.98f, 0.1);
  }
}

TEST_F(Bodies, SlideForeverIfEitherColliderHasNoFriction) {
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

TEST_F(Bodies, FollowForces) {
  Physics::SetGravity({0, 0, 0});
  Body& body = Crate({0, 0, 0});
  body.mass = 2;
  body.drag = 1;
  body.SetVelocity({10, 0, 0});
  Loop::Frame(0.02);
  EXPECT_FLOAT_EQ(body.Velocity().x, 9.8) << "v *= 1 - drag * dt";
  body.drag = body.angularDrag = 0;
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
  body.AddForceAt({0, 0, 1}, {0.5, 0, 0}, ForceMode::Impulse);
  EXPECT_NEAR3(body.Velocity(), vec3(0, 0, 0.5), 1e-4);
  EXPECT_LT(body.AngularVelocity().y, -0.1);
  body.SetAngularVelocity({0, 0, 0});
  body.Owner().SetAngles({0, 0, 90});
  body.AddOwnTorque({1, 0, 0}, ForceMode::VelocityChange);
  EXPECT_NEAR3(body.AngularVelocity(), vec3(0, 1, 0), 1e-4);
  EXPECT_NEAR3(body.Velocity(), vec3(0, 0, 0.5), 1e-4) << "placing a body keeps its speed";
}

TEST_F(Bodies, KeepFrozenAxes) {
  auto crate = Template::FromText(R"(<object position="0 5 0"><BoxCollider/>
      <Body frozenPosition="y" frozenRotation="x z" centerOfMass="0 0.2 0"/></object>)",
                                  "test");
  Body& body = *Instantiate(*crate).Get<Body>();
  body.AddForceAt({3, 3, 3}, {0.5, 5.5, -0.4}, ForceMode::Impulse);
  Pass(1);
  EXPECT_EQ(body.Owner().Position().y, 5);
  EXPECT_GT(body.Owner().Position().x, 2);
  EXPECT_NEAR3(body.Owner().Up(), Up, 1e-4);
  EXPECT_GT(std::abs(body.AngularVelocity().y), 0.1);
}

TEST_F(Bodies, MovedByTheGamePushOthers) {
  Ground();
  Body& pusher = Crate({-2, 0.5, 0});
  pusher.kinematic = true;
  Body& crate = Crate({0, 0.5, 0});
  pusher.Owner().Add<Steps>().step = [&] {
    pusher.MovePosition(pusher.Owner().Position() + vec3(0.05, 0, 0));
  };
  Loop::Run(1, 0.02);
  pusher.Owner().Get<Steps>()->step = nullptr;
  Loop::Run(0.04, 0.02);  // until it is seen where it is
  EXPECT_NEAR(pusher.Owner().Position().x, 0.5, 1e-3);
  EXPECT_NEAR(crate.Owner().Position().x, 1.5, 0.1);
  pusher.kinematic = false;
  pusher.Owner().SetPosition({0, 9, 0});
  Pass(0.2);
  EXPECT_LT(pusher.Owner().Position().y, 9);
}

/// What moves at a constant speed, each in its own way.
struct MovedInSteps : Bodies {
  static constexpr double Frame = 1.0 / 120;
  static constexpr float Speed = 20, Step = Speed * 0.02f;

  MovedInSteps() {
    Physics::SetGravity({0, 0, 0});
    auto lead = [](Object& object, std::function<void()> step) {
      object.Add<Steps>().step = std::move(step);
    };
    Body& thrown = Crate({0, 5, 0});
    thrown.drag = 0;
    thrown.SetVelocity({Speed, 0, 0});
    Body& train = Crate({0, 5, 9});
    train.kinematic = true;
    lead(train.Owner(), [&] { train.MovePosition(train.Owner().Position() + Right * Step); });
    Object& animal = CreateObject("animal");
    animal.SetPosition({0, 5, 18});
    auto& mover = animal.Add<CapsuleMover>();
    lead(animal, [&] { mover.Move(Right * Step); });
    moving = {&thrown.Owner(), &train.Owner(), &animal};
    Loop::Run(0.1, Frame);
  }
  std::vector<Object*> moving;
};

TEST_F(MovedInSteps, AreSeenToMoveAlikeInEachFrame) {
  for (Object* object : moving) {
    Object& rider = CreateObject("rider", object);
    rider.SetLocalPosition({0, 2, 0});
    std::vector<float> inSteps;
    rider.Add<Steps>().step = [&] { inSteps.push_back(object->Position().x); };
    for (int i = 0; i < 200; ++i) {
      float before = rider.Position().x;
      Loop::Frame(Frame);
      ASSERT_NEAR(rider.Position().x - before, Speed * Frame, 1e-3) << object->Name() << i;
    }
    for (std::size_t i = 1; i < inSteps.size(); ++i)
      ASSERT_NEAR(inSteps[i] - inSteps[i - 1], Step, 1e-3) << "steps see true places";
    Clock::SetScale(0);
    float before = rider.Position().x;
    Loop::Run(0.1, Frame);
    EXPECT_EQ(rider.Position().x, before) << "while time stands still";
    Clock::SetScale(1);
    rider.Get<Steps>()->step = nullptr;
  }
}

TEST_F(MovedInSteps, JumpWhenTheyArePlaced) {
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
    auto& steps = object->GetOrAdd<Steps>();
    steps.step = [&] {
      if (!std::exchange(jumped, true)) object->SetPosition({-90, 0, 0});
    };
    for (int i = 0; i < 10 && !jumped; ++i) Loop::Frame(Frame);
    EXPECT_NEAR3(object->Position(), vec3(-90, 0, 0), Step + 1e-3) << "not on the way there";
    steps.step = nullptr;
    object->SetPosition({0, -50, 0});
  }
}

TEST_F(MovedInSteps, CanBeTurnedAndAskedAboutInFrames) {
  for (Object* object : moving) {
    Object& hand = Box("hand", object->Position() + vec3(0, 0, 3));
    hand.SetParent(object);
    for (int i = 0; i < 60; ++i) {
      float before = object->Position().x;
      Loop::Frame(Frame);
      ASSERT_NEAR(object->Position().x - before, Speed * Frame, 1e-3);
      object->SetAngles({0, i * 6, 0});
      ASSERT_NEAR(AngleBetween(object->Rotation(), FromEuler({0, i * 6, 0})), 0, 0.1);
      // The colliders are where the last step left them: up to a step ahead of what is seen.
      vec3 ahead = hand.Get<Collider>()->WorldBounds().center - hand.Position();
      ASSERT_NEAR3(ahead, vec3(ahead.x, 0, 0), 1e-3);
      ASSERT_NEAR(ahead.x, Step * (1 - Loop::SinceStep()), 2e-3);
    }
    DestroyNow(&hand);
  }
}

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

TEST_F(Bodies, AnswerRays) {
  Ground();
  Box("box", {0, 5, 0}, {2, 2, 2});
  Object& ball = CreateObject("ball");
  ball.SetPosition({5, 5, 0});
  ball.SetLocalScale(vec3(2));
  ball.Add<SphereCollider>();
  Object& capsule = CreateObject("capsule");
  capsule.SetPosition({-5, 5, 0});
  capsule.Add<CapsuleCollider>();
  Object& pane = CreateObject("pane");
  auto mesh = std::make_shared<Mesh>();
  mesh->AddQuad({-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}, {}, {});  // seen from behind z
  pane.SetPosition({0, 5, 7});
  pane.Add<MeshCollider>().mesh = mesh;
  Object& door = Box("door", {0, 2, -6});
  door.Get<BoxCollider>()->trigger = true;
  door.SetLayer(Layer::Doors);

  const Filter solid{Layer::Everything, Triggers::Ignored};
  struct Case {
    const char* what;
    vec3 from, direction;
    Filter among;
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
    auto hit = Physics::Ray(c.from, c.direction, 2000, c.among);
    EXPECT_EQ(hit ? hit->object->Name() : "", c.object) << c.what;
    if (!hit) continue;
    EXPECT_NEAR(hit->distance, c.distance, 1e-3) << c.what;
    EXPECT_NEAR3(hit->normal, c.normal, 1e-3) << c.what;
    EXPECT_NEAR3(hit->point, c.from + Normalized(c.direction) * c.distance, 1e-3) << c.what;
  }
  EXPECT_FALSE(Physics::Ray({0, 9, 0}, {0, -1, 0}, 2.9, all)) << "too short";

  auto hits = Physics::RayAll({0, 5, -9}, {0, 0, 1}, 30, all);
  ASSERT_EQ(hits.size(), 2);
  EXPECT_EQ(hits[0].object->Name() + hits[1].object->Name(), "boxpane");
}

TEST_F(Bodies, AnswerAboutTheWorldAsItIsNow) {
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

TEST_F(Bodies, SweepAndOverlap) {
  Ground();
  Box("box", {0, 5, 0}, {2, 2, 2}).SetAngles({0, 45, 0});
  using namespace Physics;
  struct Case {
    Volume volume;
    vec3 direction;
    const char* object;
    float distance;
  } cases[] = {{Sphere{{3, 4, 3}, 0.5}, {0, -1, 0}, "ground", 3.5},
               {Sphere{{0, 9, 0}, 0.5}, {0, -1, 0}, "box", 2.5},
               {Sphere{{-9, 5, 0}, 1}, {1, 0, 0}, "box", 9 - std::sqrt(2.0f) - 1},
               {Physics::Box{{0, 9, 0}, {20, 1, 20}}, {0, -1, 0}, "box", 2.5},
               {Physics::Box{{0, 5, 0}, {1, 1, 1}}, {0, -1, 0}, "ground", 4.5},  // starts inside
               {Capsule{{4, 3, 0}, {4, 7, 0}, 0.5}, {-1, 0, 0}, "box", 4 - std::sqrt(2.0f) - 0.5f},
               {Sphere{{3, 0.5, 3}, 0.5}, {1, 0, 0}, "", 0}};  // along the ground
  for (const Case& c : cases) {
    auto hit = Sweep(c.volume, c.direction, 50, all);
    EXPECT_EQ(hit ? hit->object->Name() : "", c.object) << c.distance;
    EXPECT_NEAR(hit ? hit->distance : 0, c.distance, 2e-3) << c.object;
  }
  EXPECT_EQ(SweepAll(Sphere{{0.6, 9, 0.6}, 0.5}, {0, -1, 0}, 50, all).size(), 2);

  EXPECT_EQ(Overlap(Sphere{{0, 5, 1.8}, 0.5}, all).size(), 1);
  EXPECT_EQ(Overlap(Sphere{{1, 5, 1}, 0.3}, all).size(), 0) << "its surrounding box is hit, not it";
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

TEST_F(Bodies, TellWhoIsInATrigger) {
  Object& zone = Box("zone", {0, 0, 0}, {4, 4, 4});
  zone.Get<BoxCollider>()->trigger = true;
  auto& seen = zone.Add<Witness>();
  Object& rider = CreateObject("rider");
  rider.SetPosition({9, 0, 0});
  rider.Add<Body>().useGravity = false;
  auto& riderSaw = rider.Add<Witness>();
  Object& hull = CreateObject("hull", &rider);
  hull.SetPosition({9, 0, 0});
  hull.Add<BoxCollider>();
  auto& hullSaw = hull.Add<Witness>();

  Pass(0.1);
  EXPECT_EQ(seen.Taken(), "");
  rider.SetPosition({1, 0, 0});
  Pass(0.1);
  EXPECT_EQ(seen.Taken(), "in hull; ");
  EXPECT_GT(seen.stays, 2);
  EXPECT_EQ(riderSaw.Taken(), "in zone; ") << "the object with the body is told, too";
  EXPECT_EQ(hullSaw.Taken(), "in zone; ");
  rider.SetPosition({9, 0, 0});
  Pass(0.1);
  EXPECT_EQ(seen.Taken() + riderSaw.Taken(), "out hull; out zone; ");

  // Things that stand still count, and end when they go.
  Object& rock = Box("rock", {1, 1, 1});
  Pass(0.1);
  EXPECT_EQ(seen.Taken(), "in rock; ");
  rock.SetActive(false);
  EXPECT_EQ(seen.Taken(), "out rock; ");
  rock.SetActive(true);
  Pass(0.1);
  Destroy(&rock);
  Frame();
  EXPECT_EQ(seen.Taken(), "in rock; out rock; ");

  Physics::IgnoreCollision(*zone.Get<Collider>(), *hull.Get<Collider>());
  rider.SetPosition({1, 0, 0});
  Pass(0.1);
  EXPECT_EQ(seen.Taken(), "");
  Physics::IgnoreCollision(*zone.Get<Collider>(), *hull.Get<Collider>(), false);
  Pass(0.1);
  EXPECT_EQ(seen.Taken(), "in hull; ");
  Destroy(&zone);
  Frame();
  EXPECT_EQ(hullSaw.Taken(), "out zone; in zone; out zone; ");
}

TEST_F(Bodies, TellOfContacts) {
  Ground();
  Body& crate = Crate({1.5, 3, 1.5});
  crate.mass = 2;
  auto& saw = crate.Owner().Add<Witness>();
  Pass(0.6);
  EXPECT_EQ(saw.Taken(), "");
  Pass(1);
  EXPECT_EQ(saw.Taken(), "hit ground; ");
  EXPECT_NEAR3(saw.first.normal, Up, 1e-3);
  EXPECT_NEAR(saw.first.position.y, 0, 0.2);
  float speed = std::sqrt(2 * 9.81f * 2.5f);
  EXPECT_NEAR(saw.velocity.y, speed, 0.3);
  EXPECT_NEAR(saw.impulse.y, 2 * speed, 2);
  Pass(3);
  EXPECT_TRUE(crate.Sleeping());
  EXPECT_EQ(saw.Taken(), "") << "sleeping is no parting";
  crate.Owner().SetPosition({1.5, 8, 1.5});
  Pass(0.1);
  EXPECT_EQ(saw.Taken(), "left ground; ");
}

TEST_F(Bodies, TellOfAllFacesThatAreTouched) {
  Ground([](int x, int) { return x == 5 ? 6 : 4; });
  Physics::SetGravity({9, -9, 0});
  auto& saw = Crate({4.4, 0.6, 3.5}).Owner().Add<Witness>();
  Pass(0.5);
  EXPECT_EQ(saw.Taken(), "hit ground; ");
  EXPECT_NEAR3(saw.sides, vec3(-1, 1, 0), 1e-3);
}

TEST_F(Bodies, ComeAndGo) {
  Object& crate = Crate({0, 9, 0}).Owner();
  Pass(0.5);
  EXPECT_LT(crate.Position().y, 8.5);
  Destroy(crate.Get<Body>());
  Pass(0.1);
  vec3 place = crate.Position();
  Pass(0.5);
  EXPECT_EQ(crate.Position(), place) << "without a body it stands still";
  Body& onTop = Crate(place + vec3(0, 1.5, 0));
  Pass(2);
  EXPECT_NEAR3(onTop.Owner().Position(), place + Up, 0.02);
  crate.Add<Body>();
  Pass(0.5);
  EXPECT_LT(onTop.Owner().Position().y, place.y);
}

TEST_F(Bodies, MayBeDestroyedByWhoIsTold) {
  Ground();
  for (int i = 0; i < 20; ++i) {
    Object& bomb = Crate({i % 5, 1 + i / 5 * 1.1f, 0}).Owner();
    auto& fuse = bomb.Add<Witness>();
    bool now = i % 2;
    fuse.onBegin = [&bomb, now] { now ? DestroyNow(&bomb) : Destroy(&bomb); };
  }
  Pass(3);
  EXPECT_EQ(FindAll<Body>().size(), 0);
  EXPECT_EQ(log, "");
}

TEST_F(Bodies, PassThroughLayersThatDoNotMeet) {
  Ground();
  Physics::SetLayersCollide(Layer::Mobs, Layer::Default, false);
  Body& ghost = Crate({0, 2, 0});
  ghost.Owner().SetLayer(Layer::Mobs);
  Body& other = Crate({4, 2, 0});
  Pass(2);
  EXPECT_LT(ghost.Owner().Position().y, -5);
  EXPECT_NEAR(other.Owner().Position().y, 0.5, 0.02);
}

struct Walking : Bodies {
  Walking() {
    // Flat at 0, a wall of one block at x 5, a high one at x -8, a hole at 3, 3.
    Ground([](int x, int z) { return x == 5 ? 5 : x == -8 ? 9 : x == 3 && z == 3 ? 2 : 4; });
    Object& player = CreateObject("player");
    player.SetLayer(Layer::IgnoreRaycast);
    mover = &player.Add<CapsuleMover>();
    mover->radius = 0.4f;
    mover->height = 1.8f;
  }
  void Slope(float degrees) { Box("slope", {0, 0, -8}, {8, 0.2, 4}).SetAngles({0, 0, degrees}); }
  /// Walks from where the feet are put, with gravity, as the game does; returns the feet.
  vec3 Walk(vec3 feet, vec3 velocity, float seconds) {
    mover->Owner().SetPosition(feet + vec3(0, 0.9, 0));
    mover->Move({0, -0.001, 0});
    return GoOn(velocity, seconds);
  }
  vec3 GoOn(vec3 velocity, float seconds) {
    float fall = 0;
    for (float past = 0; past < seconds - 1e-4f; past += 0.02f) {
      fall = mover->Grounded() ? -0.5f : fall - 9.81f * 0.02f;
      mover->Move((velocity + vec3(0, fall, 0)) * 0.02f);
    }
    return mover->Owner().Position() - vec3(0, 0.9, 0);
  }
  CapsuleMover* mover;
};

TEST_F(Walking, FeelsRightOnBlocks) {
  Box("low step", {-2, 0.05, 8}, {2, 0.1, 4});
  Box("step", {1, 0.15, 8}, {2, 0.3, 4});
  Box("high step", {1, 0.25, -12}, {2, 0.5, 4});
  Box("ceiling", {-5, 1.75, 10}, {2, 0.5, 2});
  const float gap = 0.01f;
  struct Case {
    const char* what;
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
    SCOPED_TRACE(c.what);
    EXPECT_NEAR3(Walk(c.feet, c.velocity, c.seconds), c.end, 0.015);
    EXPECT_EQ(mover->Grounded(), c.grounded);
    EXPECT_EQ(mover->HitSide(), c.side);
    vec3 rest = GoOn({0, 0, 0}, 0.1);
    EXPECT_EQ(GoOn({0, 0, 0}, 1), rest) << "it creeps";
  }
}

TEST_F(Walking, ClimbsGentleSlopes) {
  struct Case {
    float degrees, height;
  } cases[] = {{20, 0.6}, {44, 2}, {50, 0}, {70, 0}};
  for (auto [degrees, height] : cases) {
    Slope(degrees);
    EXPECT_NEAR(Walk({-5, 0.01, -8}, {4, 0, 0}, 1.7).y, height, 0.3) << degrees;
    vec3 rest = GoOn({0, 0, 0}, 0.1);
    EXPECT_EQ(GoOn({0, 0, 0}, 1), rest) << "it slips";
    float slope = height ? std::cos(glm::radians(degrees)) : 1;
    EXPECT_NEAR(mover->GroundNormal().y, slope, 1e-3);
    DestroyNow(FindObject("slope"));
  }
  Slope(60);
  EXPECT_LT(Walk({1, 1.95, -8}, {0, 0, 0}, 2).y, 0.02) << "too steep to stand on";
}

TEST_F(Walking, JumpsAndGrows) {
  Walk({0, 0.01, 0}, {0, 0, 0}, 0.1);
  mover->Move({0, 0.1, 0});
  EXPECT_FALSE(mover->Grounded());
  Box("ceiling", {0, 3, 0});
  mover->Move({0, 3, 0});
  EXPECT_TRUE(mover->HitCeiling());
  EXPECT_NEAR(mover->Owner().Position().y, 2.5 - 0.9 - 0.01, 2e-3);
  mover->height = 1;
  mover->Move({0, 1, 0});
  EXPECT_NEAR(mover->Owner().Position().y, 2.5 - 0.5 - 0.01, 2e-3);
  mover->Owner().SetPosition({-4, 3, -4});
  for (int i = 0; i < 100; ++i) {
    mover->SimpleMove({1, 99, 0});
    Loop::Frame(0.02);
  }
  EXPECT_TRUE(mover->SimpleMove({0, 0, 0}));
  EXPECT_NEAR3(mover->Owner().Position(), vec3(-2.02, 0.51, -4), 0.03);
}

TEST_F(Walking, MeetsOthers) {
  Body& crate = Crate({2, 0.5, 0});
  Object& zone = Box("zone", {0, 1, 0});
  zone.Get<BoxCollider>()->trigger = true;
  auto& seen = zone.Add<Witness>();
  Object& hat = Box("hat", {0, 0, 0});  // on the player's own head
  hat.SetParent(&mover->Owner(), Placement::KeepLocal);
  std::string touched;
  mover->touched.Add([&](const CapsuleMover::Touch& touch) {
    touched = touch.collider->Owner().Name();
    if (touch.body) touch.body->AddForce(touch.motion * 5.0f, ForceMode::Impulse);
  });
  Walk({-2, 0.01, 0}, {0, 0, 0}, 0.1);
  EXPECT_EQ(touched, "ground");
  for (int i = 0; i < 100; ++i) {
    GoOn({2, 0, 0}, 0.02);
    Loop::Frame(0.02);
  }
  EXPECT_GT(crate.Owner().Position().x, 2.2);
  EXPECT_NE(seen.said.find("in player; "), std::string::npos) << seen.said;
  EXPECT_NE(seen.said.find("out player; "), std::string::npos) << seen.said;
  Object& ball = CreateObject("ball");
  ball.SetPosition(mover->Owner().Position() + vec3(0.1, 3, 0));
  ball.Add<SphereCollider>();
  auto& saw = ball.Add<Witness>();
  ball.Add<Body>();
  Destroy(&hat);
  Pass(1);
  EXPECT_EQ(saw.Taken().substr(0, 12), "hit player; ");
}
}  // namespace
