/*
 * Exercises the small scene components and helpers in a running engine: bounds, meshes, timers,
 * spawners, lighting, motions, input, pools, reactors and rotation effects. A typical test builds
 * objects in code or from template text, lets time go by with Pass, Frame or the engine's loop,
 * and then compares positions, angles or materials. Setting the clock's scale to 0 separates
 * components that follow the game's time from those that follow real time. An engine::Ref becomes
 * false once its target is destroyed, which is how the tests observe destruction. Many expected
 * numbers rest on the components' default settings.
 */
#include "common/scene/animator_behaviours.h"
#include "common/scene/cam_timer.h"
#include "common/scene/camera_handle.h"
#include "common/scene/collision_detector.h"
#include "common/scene/game_events.h"
#include "common/scene/linear_blur.h"
#include "common/scene/mesh_combiner.h"
#include "common/scene/misc.h"
#include "common/scene/model_drag_rotator.h"
#include "common/scene/motions.h"
#include "common/scene/renderer_settings.h"
#include "common/scene/renderers_bounds.h"
#include "common/scene/rotation_effects.h"
#include "common/scene/spawners.h"
#include "common/scene/time_controller.h"
#include "common/scene/timed.h"
#include "common/scene/transforms.h"
#include "engine/bodies/body.h"
#include "engine/graphics/line.h"
#include "engine/graphics/particles.h"
#include "engine/store/store.h"
#include "framework/scene/object_pool.h"
#include "framework/scene/reactors.h"
#include "options/global_settings.h"
#include "player/input/input_touch_pad.h"
#include "sky/lighting.h"
#include "tests/engine/drawing.h"
#include "tests/folder.h"
#include "tests/framework/services.h"

namespace {
using namespace Common::Behaviours;
using namespace Common::Utils;
using engine::Bounds;
using engine::CreateObject;
using engine::Object;
using engine::vec2;
using engine::vec3;

struct SceneKit : ServicesTest {};

// Makes a single slanted quad rather than a closed cube. Its corners reach from -1 to 1 on each
// axis, so its bounds are those of a cube with edges of length 2, which is what the tests on
// bounds need.
std::shared_ptr<engine::Mesh> Cube() {
  auto mesh = std::make_shared<engine::Mesh>();
  mesh->AddQuad({-1, -1, -1}, {-1, 1, 1}, {1, 1, 1}, {1, -1, -1}, {0, 0}, {1, 1});
  mesh->Changed();
  return mesh;
}

// Puts the model on a new child of the parent, at a position relative to it. Each call makes its
// own mesh, but the material is shared with the caller and may be null.
engine::Model& AddModel(Object& parent, vec3 position, std::shared_ptr<engine::Material> material) {
  Object& object = CreateObject("model", &parent);
  object.SetLocalPosition(position);
  auto& model = object.Add<engine::Model>();
  model.mesh = Cube();
  model.materials = {std::move(material)};
  return model;
}

TEST_F(SceneKit, BoundsIncludeModelsButNoTrails) {
  Object& object = CreateObject("object");
  object.SetPosition({10, 0, 0});
  EXPECT_EQ(RenderersBounds::MaximumBounds(object).size, vec3(0)) << "nothing to see";
  AddModel(object, {0, 1, 0}, nullptr);
  object.Add<engine::TrailRenderer>();
  // The middle is relative to the object: the model's offset (0, 1, 0) is returned although the
  // object stands at x = 10. The trail adds nothing to the size, which stays 2 on each axis.
  EXPECT_EQ(RenderersBounds::MiddlePoint(object), vec3(0, 1, 0));
  EXPECT_EQ(RenderersBounds::MaximumBounds(object).size, vec3(2));

  auto& camera = CreateObject("camera").Add<engine::Camera>();
  camera.Owner().SetPosition({10, 1, -10});
  auto tight = RenderersBounds::Calculate3DElementRectOnUI(object, camera);
  // The last argument enlarges the rectangle around its centre, so the width grows by a fifth
  // while the centre stays.
  auto wide = RenderersBounds::Calculate3DElementRectOnUI(object, camera, 1.2f);
  EXPECT_NEAR(wide.Size().x, tight.Size().x * 1.2f, 0.01);
  EXPECT_NEAR(wide.Center().x, tight.Center().x, 0.01);
}

TEST_F(SceneKit, CombinedMeshesHaveASubmeshForEachMaterial) {
  Object& root = CreateObject("root");
  root.SetPosition({5, 5, 5});
  auto red = std::make_shared<engine::Material>(), blue = std::make_shared<engine::Material>();
  auto combined = MeshCombiner::CustomCombine(
      {&AddModel(root, {-2, 0, 0}, red), &AddModel(root, {2, 0, 0}, blue),
       &AddModel(root, {0, 3, 0}, red)},
      root);
  EXPECT_EQ(combined.materials, (std::vector{red, blue}));
  ASSERT_EQ(combined.mesh->triangles.size(), 2u);
  // Models with the same material share a submesh, in the order in which the materials first
  // appear. The two red models fill submesh 0, which therefore has twice the indices of the blue
  // one.
  EXPECT_EQ(combined.mesh->triangles[0].size(), 2 * combined.mesh->triangles[1].size());
  // Vertices are relative to the root, so its position (5, 5, 5) doesn't show. In x the models at
  // -2 and 2 reach one further, to -3 and 3; in y the one at 3 reaches 4.
  EXPECT_EQ(combined.mesh->GetBounds().Min(), vec3(-3, -1, -1));
  EXPECT_EQ(combined.mesh->GetBounds().Max(), vec3(3, 4, 1));
}

TEST_F(SceneKit, BlurringAPictureKeepsItsTotalBrightness) {
  auto dot = std::make_shared<engine::Texture>(9, 9, engine::Pixel{0, 0, 0, 255});
  dot->Set(4, 4, {90, 90, 90, 255});
  auto blurred = States::LinearBlur::Blur(dot, 1, 1);
  // The dot's 90 is averaged over 3 by 3 pixels, so nine pixels get 90 / 9 = 10 and the sum
  // remains 90.
  for (int y = 0; y < 9; ++y)
    for (int x = 0; x < 9; ++x)
      EXPECT_EQ(blurred->Get(x, y).r, std::abs(x - 4) <= 1 && std::abs(y - 4) <= 1 ? 10 : 0);
  engine::Texture edge(4, 1, {0, 0, 0, 0});
  edge.Set(0, 0, {90, 0, 0, 0});
  auto shared = std::make_shared<engine::Texture>(edge);
  // Beyond the border the outermost pixel counts again, so the first one becomes (90 + 90 + 0) / 3
  // = 60. The result is opaque although the source had alpha 0.
  EXPECT_EQ(States::LinearBlur::Blur(shared, 1, 1)->Get(0, 0), (engine::Pixel{60, 0, 0, 255}))
      << "the edge repeats";
  EXPECT_EQ(States::LinearBlur::ScaleTexture(*dot, 3, 3)->Width(), 3);
}

TEST_F(SceneKit, TimeStampsFitIntoAnIntAndNamesAreTurnedIntoKeys) {
  engine::Clock::UseSteppedTime(1'000'000'000.9);
  // The fraction is cut off, not rounded, and a time beyond the range of int stops at its maximum
  // instead of overflowing.
  EXPECT_EQ(Misc::GetTimeStamp(), 1'000'000'000);
  engine::Clock::UseSteppedTime(3e9);
  EXPECT_EQ(Misc::GetTimeStamp(), 2147483647);
  // A run of white space becomes one dot, even at the beginning, and letters are made lower case.
  EXPECT_EQ(Misc::CustomNameToKey(" Pizza \tOven"), ".pizza.oven");
}

TEST_F(SceneKit, EnumerationValuesWrapAroundAndCanBeChosenByAFraction) {
  using engine::Surface;  // an enumeration with four values
  EXPECT_EQ(Misc::IncrementEnum(Surface::Solid), Surface::CutOut);
  EXPECT_EQ(Misc::IncrementEnum(Surface::Added), Surface::Solid);
  // The fraction is multiplied by the number of values and rounded down, then limited to the valid
  // range: 0.24 * 4 = 0.96 gives 0 and 0.5 * 4 gives 2, while 1.0 would give 4 and is held at 3.
  for (auto [fraction, value] : {std::pair(-2.0f, 0), {0.24f, 0}, {0.5f, 2}, {1.0f, 3}, {7.0f, 3}})
    EXPECT_EQ(Misc::ToEnum<Surface>(fraction), Surface(value)) << fraction;
}

TEST_F(SceneKit, EventsReachTheirListeners) {
  struct Quake : GameEvent {
    int strength = 3;
  };
  int felt = 0;
  GameEventsManager::listeners().Add([&](const GameEvent& event) {
    // Listeners receive the base type and pick out their own events with a cast, so the plain
    // GameEvent sent afterwards adds nothing.
    if (auto* quake = dynamic_cast<const Quake*>(&event)) felt += quake->strength;
  });
  GameEventsManager::Propagate(Quake());
  GameEventsManager::Propagate(GameEvent());
  EXPECT_EQ(felt, 3);
}

TEST_F(SceneKit, TimersCallAFunctionOnceOrRepeatedly) {
  std::string calls;
  CamTimer::SetTimeout([&] { calls += "once "; }, 0.5f);
  CamTimer::SetInterval([&] { calls += "again "; }, 0.4f);
  // An interval makes its first call at once, before time has passed. Within the next second it
  // fires at 0.4 and 0.8, with the timeout at 0.5 in between. Both follow the game's time, so
  // nothing more happens at scale 0.
  EXPECT_EQ(calls, "again ");
  Pass(1);
  EXPECT_EQ(calls, "again again once again ");
  engine::Clock::SetScale(0);
  Pass(1);
  EXPECT_EQ(calls, "again again once again ");
}

TEST_F(SceneKit, TemplatesAreSpawnedByNumberAndCanBeReplaced) {
  engine::Resources::MountContent();
  Object& object = CreateObject("camp");
  auto& spawner = object.Add<SceneObjectsSpawner>();
  spawner.templatesDirectory = "effects";
  EXPECT_THROW(spawner.RegisterTemplate(7, "no-such"), std::runtime_error);
  EXPECT_THROW(spawner.GetTemplate(7), std::runtime_error);

  // The failed attempt above must leave number 7 free, or this registration would be refused as
  // the next one is.
  spawner.RegisterTemplate(7, "hearts");
  EXPECT_THROW(spawner.RegisterTemplate(7, "dust"), std::runtime_error);
  EXPECT_EQ(spawner.Spawn(7, {1, 2, 3}, engine::NoTurn).Position(), vec3(1, 2, 3));

  auto& slot = object.Add<InjectTemplate>();
  EXPECT_EQ(slot.injectedInstance(), nullptr);
  slot.injectTemplate = engine::Load<engine::Template>("effects/dust");
  // The slot creates its instance when first asked and then returns the same one. Once another
  // template is set, the next request destroys the old instance, so that the object still has one
  // child.
  engine::Ref<Object> dust = slot.injectedInstance();
  ASSERT_TRUE(dust);
  EXPECT_EQ(slot.injectedInstance(), dust.Get());
  slot.injectTemplate = engine::Load<engine::Template>("effects/hearts");
  EXPECT_EQ(slot.injectedInstance()->TemplateName(), "hearts");
  EXPECT_FALSE(dust);
  EXPECT_EQ(object.ChildCount(), 1);
}

TEST_F(SceneKit, TheLastAppliedLightingReplacesTheOthers) {
  auto night = std::make_shared<engine::Material>();
  auto& camera = CreateObject("camera").Add<engine::Camera>();
  auto& own = CreateObject("own sky").Add<engine::Camera>();
  own.sky = std::make_shared<engine::Material>();
  auto running = [] {
    std::vector<engine::Air*> airs = engine::FindAll<engine::Air>();
    // Airs that were replaced may still exist but no longer run, so they are left out of the
    // count.
    std::erase_if(airs, [](auto* air) { return !air->Running(); });
    return airs;
  };
  Object &light = CreateObject("light"), &other = CreateObject("other light");
  other.Add<ApplyLightingSettings>().info.skyboxMaterial = own.sky;
  EXPECT_TRUE(other.Send("ApplyLighting"));
  light.Add<ApplyLightingSettings>().info = {night, {0.2f, 0.2f, 0.4f, 1}, 2, true, {0, 0, 1, 1}};
  EXPECT_TRUE(light.Send("ApplyLighting"));
  ASSERT_EQ(running().size(), 1);
  const engine::Air& air = *running()[0];
  // The ambient colour is multiplied by the intensity 2, which turns 0.2, 0.2, 0.4 into 0.4, 0.4,
  // 0.8, while alpha stays 1.
  EXPECT_EQ(air.ambient, (engine::Color{0.4f, 0.4f, 0.8f, 1}));
  EXPECT_TRUE(air.fog && air.sky == night && air.order > engine::Air().order);
  // A camera with a sky of its own gets the new one, since it would otherwise go on showing the
  // old; a camera without one is left alone.
  EXPECT_TRUE(own.sky == night && !camera.sky);
  other.Send("ApplyLighting");
  ASSERT_EQ(running().size(), 1);
  EXPECT_NE(running()[0], &air);
}

TEST_F(SceneKit, AModelTurnsWithADragAndOtherwiseByItself) {
  auto& rotator = CreateObject("touch surface").Add<ModelDragRotator>();
  Frame();
  Object& model = CreateObject("model");
  CreateObject("figure", &model).SetLocalScale(vec3(3));
  rotator.resetChildToOneScale = true;
  rotator.SetModelToRotate(&model);
  EXPECT_EQ(model.Child(0).LocalScale(), vec3(1));
  engine::Pointer finger;
  finger.movement = {-100, 30};
  rotator.OnBeginDrag(finger);
  rotator.OnDrag(finger);
  engine::Loop::Run(1);
  // A movement of -100 to the side turns the model by +50 degrees, half a degree per unit in the
  // opposite direction. The vertical part doesn't affect this angle.
  EXPECT_NEAR(model.Angles().y, 50, 0.01f);
  rotator.OnEndDrag(finger);
  engine::Clock::SetScale(0);
  engine::Loop::Run(1);
  // After the drag the model turns by itself at -15 degrees per second, from 50 to 35. It does so
  // in real time, as the game's clock stands still here.
  EXPECT_NEAR(model.Angles().y, 35, 0.3f);
}

TEST_F(SceneKit, AnObjectIsDestroyedAfterItsDelay) {
  engine::Ref<Object> real = CreateObject("real"), game = CreateObject("game");
  real->Add<DestroyAfter>().delay = 0.4f;
  auto& inGame = game->Add<DestroyAfter>();
  inGame.delay = 0.4f;
  inGame.realtime = false;
  engine::Clock::SetScale(0);
  Pass(0.35);
  EXPECT_TRUE(real);
  // Real time now adds up to 0.45 seconds, past the delay of 0.4. The other object counts the
  // game's time, which is still at 0, and goes only after the clock runs again.
  Pass(0.1);
  EXPECT_FALSE(real);
  EXPECT_TRUE(game) << "the game's time stands still";
  engine::Clock::SetScale(1);
  Pass(0.5);
  EXPECT_FALSE(game);

  auto puff = engine::Template::FromText(
      "<object name='puff'><ParticleSystem duration='2'/>"
      "<DestroyAfter afterAttachedParticlesDuration='true'/></object>",
      "test");
  engine::Ref<Object> effect = engine::Instantiate(*puff);
  // With this attribute the lifetime comes from the particle system's duration of 2 seconds, so
  // the object is there after 1.9 and gone after 2.1.
  Pass(1.9);
  EXPECT_TRUE(effect);
  Pass(0.2);
  EXPECT_FALSE(effect);
}

TEST_F(SceneKit, AnotherObjectIsActivatedAfterADelay) {
  auto waker = engine::Template::FromText(
      "<object name='waker'><ActivateOtherObjectAfter otherObject='sleeper' delay='2' "
      "realtime='false'/><object name='sleeper'/></object>",
      "test");
  Object& sleeper = engine::Instantiate(*waker).Child(0);
  // The template doesn't make the sleeper inactive; the component on its parent switches it off
  // when the object is made.
  EXPECT_FALSE(sleeper.ActiveSelf());
  Pass(1.9);
  EXPECT_FALSE(sleeper.ActiveSelf());
  Pass(0.2);
  EXPECT_TRUE(sleeper.ActiveSelf());
}

TEST_F(SceneKit, DelaysCanStartAtTheFirstFrameAndBeRestarted) {
  auto waker = engine::Template::FromText(
      "<object name='waker'><ActivateOtherObjectAfter otherObject='sleeper' delay='2' "
      "delayMode='FROM_FIRST_FRAME'/><DestroyAfter delay='6'/><object name='sleeper'/></object>",
      "test");
  const engine::Ref<Object> made = engine::Instantiate(*waker);
  Object& sleeper = made->Child(0);
  // The delay starts with this frame, so its 1.5 seconds don't count. Otherwise 1.5 + 1.9 = 3.4
  // would exceed the delay of 2 at the next check.
  engine::Loop::Frame(1.5);  // a long first frame, as after loading
  Pass(1.9);
  EXPECT_FALSE(sleeper.ActiveSelf());
  // Both messages start their delays anew, so the 1.9 seconds that have passed are forgotten, and
  // the sleeper wakes 2 seconds from here.
  made->Send("Activate");
  made->Send("CalculateDestroyTime");
  Pass(1.9);
  EXPECT_FALSE(sleeper.ActiveSelf());
  Pass(0.2);
  EXPECT_TRUE(sleeper.ActiveSelf());
  sleeper.SetActive(false);
  // Since the restart 1.9 + 0.2 + 3.7 = 5.8 seconds have passed, just short of the 6 after which
  // the object is destroyed. The last step brings it to 6.2.
  Pass(3.7);
  ASSERT_TRUE(made);
  EXPECT_FALSE(sleeper.ActiveSelf()) << "it fires once";
  Pass(0.4);
  EXPECT_FALSE(made);
}

TEST_F(SceneKit, AppliedMaterialsStayAndLensFlaresAreScaledByTheirBrightness) {
  auto lamp = engine::Template::FromText(
      "<object name='lamp' scale='2 2 2'><SpriteRenderer/><ApplyMaterialsToRenderer/>"
      "<LensFlareBrightnessPerCameraAngle brightnessMin='1'/></object>",
      "test");
  Object& made = engine::Instantiate(*lamp);
  EXPECT_EQ(made.LocalScale(), vec3(4));
  const std::vector glow{std::make_shared<engine::Material>()};
  made.Get<ApplyMaterialsToRenderer>()->materials = glow;
  for (int frame = 0; frame < 2; ++frame) {
    // Clearing the materials before each frame shows that the component sets them again every
    // time, not just at the start.
    made.Get<engine::Renderer>()->materials.clear();
    Frame();
    EXPECT_EQ(made.Get<engine::Renderer>()->materials, glow);
  }
}

TEST_F(SceneKit, MotionComponentsMoveAtTheirConfiguredSpeed) {
  Object& marker = CreateObject("marker");
  marker.SetPosition({1, 5, 0});
  marker.Add<PositonPingPong>().offsetFromOrignal = {0, 2, 0};
  Object& hand = CreateObject("hand");
  hand.Add<ConstantStepRotation>();
  Object& wheel = CreateObject("wheel");
  wheel.Add<Rotate>();
  Pass(0.5);
  // The marker swings to both sides of its original height: it is back at 5 after half a second,
  // and at 5 - 2 = 3 after a whole one.
  EXPECT_NEAR(marker.Position().y, 5, 0.01);
  EXPECT_NEAR(wheel.Angles().y, 90, 0.1);
  // The hand jumps in steps of 45 degrees, so its angle is a multiple of 45. The wide tolerance in
  // the next check allows for one step more or less.
  EXPECT_NEAR(std::fmod(hand.Angles().z, 45), 0, 0.01);
  EXPECT_NEAR(hand.Angles().z, 180, 46);
  Pass(0.5);
  EXPECT_NEAR(marker.Position().y, 3, 0.01);
}

TEST_F(SceneKit, TheDragonFliesPastEvenWhileTheGameIsPaused) {
  auto passing = engine::Template::FromText(
      "<object name='dragon' rotation='0 -90 0'><SpecialDragonMovement speed='10' endsAt='-20'/>"
      "</object>",
      "test");
  engine::Ref<Object> dragon = engine::Instantiate(*passing);
  engine::Clock::SetScale(0);
  Pass(1);
  // Turned by -90 degrees, the dragon's forward direction is -x. At speed 10 it is at -10 after
  // one second and would be at -22 after 2.2, beyond endsAt, so it is destroyed.
  EXPECT_NEAR(dragon->Position().x, -10, 0.5f);
  Pass(1.2);
  EXPECT_FALSE(dragon);
}

TEST_F(SceneKit, ScrollingATextureDoesntChangeTheSharedMaterial) {
  auto water = std::make_shared<engine::Material>();
  Object& pond = CreateObject("pond");
  auto& model = AddModel(pond, {0, 0, 0}, water);
  model.Owner().Add<TextureOffset>().scrollSpeedY = 0.4f;
  Pass(4);
  // The offset wraps at 1: 0.4 * 4 seconds is 1.6, which leaves 0.6. The model must get a material
  // of its own for this, as others may be using the shared one.
  EXPECT_NEAR(model.materials[0]->textureOffset.y, 0.6f, 0.01);
  EXPECT_EQ(water->textureOffset, vec2(0));
}

TEST_F(SceneKit, ABillboardFacesTheCameraButKeepsItsPitch) {
  auto& camera = CreateObject("camera");
  camera.Add<engine::Camera>();
  camera.Add<CameraHandle>();
  camera.SetPosition({5, 5, 0});
  Object& sign = CreateObject("sign");
  sign.Add<RotateTowardsCamera>().fixRotationX = true;
  Frame();
  // The camera is as far above the sign as it is to the side, so facing it fully would also need a
  // pitch of 45 degrees. With fixRotationX only the turn towards +x remains.
  EXPECT_NEAR(sign.Angles().y, 90, 0.01);
  EXPECT_NEAR(sign.Angles().x, 0, 0.01);
}

TEST_F(SceneKit, TheTouchPadReportsOnlyTheMovementOfThisFrame) {
  auto& pad = CreateObject("pad").Add<InputTouchPad>();
  engine::Pointer finger;
  finger.movement = {30, -10};
  pad.OnDrag(finger);
  EXPECT_EQ(InputTouchPad::Value(), vec2(3, -1));
  GlobalSettings::SetSensitivity(0.5f);
  // The sensitivity is applied when the value is read, not when the drag arrives, so changing it
  // afterwards halves the same movement.
  EXPECT_EQ(InputTouchPad::Value(), vec2(1.5f, -0.5f))
      << "scaled by the player's sensitivity setting";
  Frame();
  EXPECT_EQ(InputTouchPad::Value(), vec2(0));
}

TEST_F(SceneKit, ThePlayTimeInTheWorldExcludesPauses) {
  engine::Store::Set("scaledTimeStartup", 100);
  CreateObject("time").Add<TimeController>();
  Pass(5.5);
  engine::Clock::SetScale(0);
  Pass(10);
  // Time is added to the stored 100. The half second doesn't show in the whole number, and the ten
  // seconds at scale 0 don't count.
  EXPECT_EQ(engine::Store::GetInt("scaledTimeStartup"), 105);
}

TEST_F(SceneKit, ObjectsAreFoundByNameInTheWholeTree) {
  auto car = engine::Template::FromText(
      "<object name='Car'><object name='Axle'><object name='FrontWheel'/></object>"
      "<object name='BackWheel'><object name='Car'/></object></object>",
      "test");
  Object& object = engine::Instantiate(*car);
  auto wheels = FindChildrenContainingRecursively(object, "Wheel");
  ASSERT_EQ(wheels.size(), 2u);
  EXPECT_EQ(wheels[0]->Name(), "FrontWheel");
  // The search includes the object it starts from, so both the root and the Car below BackWheel
  // are found. Here the whole name has to match, not a part of it.
  EXPECT_EQ(FindChildrenRecursively(object, "Car").size(), 2u);
  EXPECT_EQ(FindParentRecursively(*wheels[0], "Car"), &object);
  EXPECT_EQ(FindParentRecursively(object, "Road"), nullptr);
}

struct Plane : engine::Component, ICollisionReceiver {
  DESCRIBE(Plane, engine::Component)
  std::string hit;
  void OnCollision(Object& other) override { hit += other.Name() + " "; }
};

TEST_F(SceneKit, OnlyCollisionsWithTheChosenLayersAreForwarded) {
  auto& plane = CreateObject("plane").Add<Plane>();
  Object& floor = CreateObject("floor");
  floor.Add<engine::BoxCollider>().size = {9, 1, 9};
  auto drop = [&](engine::LayerMask mask) {
    Object& ball = CreateObject("ball");
    ball.SetPosition({0, 1.2f, 0});
    ball.Add<engine::SphereCollider>();
    ball.Add<engine::Body>();
    auto& detector = ball.Add<CollisionDetector>();
    detector.layerMask = mask;
    detector.receivers = {plane};
    Pass(1);
    // The ball has to go before the next drop, which starts at the same place.
    engine::DestroyNow(&ball);
  };
  drop(engine::Layer::Mask(engine::Layer::Mobs));
  EXPECT_EQ(plane.hit, "");
  drop(engine::Layer::Everything);
  // A contact may be reported more than once, so only the first name is compared.
  EXPECT_EQ(plane.hit.substr(0, 6), "floor ");
}

TEST_F(SceneKit, APoolReturnsNullWhileAllItsObjectsAreInUse) {
  engine::Resources::Mount(TestFolder + "/common/content");
  auto& pools = Add<ObjectPoolManager>();
  Start();
  engine::Ref<ObjectPoolItem> first = pools.GetObject(3), second = pools.GetObject(3);
  ASSERT_TRUE(first && second);
  EXPECT_TRUE(first->Owner().Active());
  EXPECT_EQ(pools.GetObject(3), nullptr);
  EXPECT_EQ(pools.GetObject(4), nullptr) << "there is no such pool";
  second->End();
  // The second object was returned before the first, and the pool hands out its objects in the
  // order of their return. Ending the first one twice must not queue it twice, or two users would
  // share it.
  first->End();
  first->End();
  EXPECT_FALSE(first->Owner().Active());
  EXPECT_EQ(pools.GetObject(3), second.Get()) << "the one that was idle for longest";
  EXPECT_EQ(pools.GetObject(3), first.Get());
  EXPECT_EQ(pools.GetObject(3), nullptr) << "an object that was returned twice is in the pool once";
}

TEST_F(SceneKit, AReactorChangesItsObjectAndCanRestoreIt) {
  using namespace Reactors;
  Object& lamp = CreateObject("lamp");
  auto off = std::make_shared<engine::Material>(), on = std::make_shared<engine::Material>();
  auto& model = lamp.Add<engine::Model>();
  model.materials = {off};
  lamp.Add<ChangeMaterialReactor>().newMaterial = on;
  EXPECT_TRUE(lamp.Send("React"));
  EXPECT_EQ(model.materials[0], on);
  EXPECT_TRUE(lamp.Send("Restore"));
  EXPECT_EQ(model.materials[0], off);

  Object& ball = CreateObject("ball");
  ball.SetPosition({0, 3, 0});
  ball.Add<engine::SphereCollider>();
  auto& body = ball.Add<engine::Body>();
  auto& push = ball.Add<AddForceReactor>();
  push.pushOrigin = lamp;
  push.forcePower = 5;
  // The force points from the origin, the lamp at (0, 0, 0), to the ball, which here means
  // straight up. A power of 5 gives a speed of 5, so the ball rises from 3 to 8 in one second
  // because gravity is switched off until Restore.
  push.React();
  Pass(1);
  EXPECT_NEAR(ball.Position().y, 8, 0.2) << "up, without gravity";
  push.Restore();
  EXPECT_EQ(ball.Position(), vec3(0, 3, 0));
  EXPECT_TRUE(body.useGravity);
}

TEST_F(SceneKit, TheAnimatorsSpeedIsRestoredAfterAStateWithItsOwnSpeed) {
  for (const std::string behaviour :
       {"<AnimatorSpeedCurve speedCurve='0 2, 1 2'/>", "<AnimatorSpeed speed='6'/>"}) {
    auto controller = engine::Controller::FromText(
        "<controller><trigger name='go'/>"
        "<state name='Fast'><clip length='1'/>" +
            behaviour +
            "<to state='Calm' when='go'/></state>"
            "<state name='Calm'><clip length='1' loop='true'/></state></controller>",
        "test");
    auto& animator = CreateObject("animated").Add<engine::Animator>();
    animator.speed = 3;
    animator.controller = controller;
    Frame();
    Frame();
    // The curve multiplies the animator's speed, 3 * 2 = 6, while AnimatorSpeed sets 6 directly.
    // Either way the 3 must be remembered, since leaving the state has to bring it back.
    EXPECT_FLOAT_EQ(animator.speed, 6);
    animator.SetTrigger("go");
    Frame();
    EXPECT_EQ(animator.StateName(), "Calm");
    EXPECT_FLOAT_EQ(animator.speed, 3);
  }
}

TEST_F(SceneKit, RotationEffectsAreAppliedInOrderOfPriority) {
  using namespace RotationEffects;
  using engine::AngleBetween;
  RotationEffectsController controller(false);
  EXPECT_EQ(controller.CalculateCurrentRotation(), engine::NoTurn);

  auto tilt = std::make_shared<ConstRotationModifier>();
  tilt->Enable();
  controller.AddModifier(0, tilt);
  EXPECT_NEAR(AngleBetween(controller.CalculateCurrentRotation(), engine::NoTurn), 30, 0.01);

  auto turn = std::make_shared<SlerpRotationEffect>();
  auto quarter = engine::FromEuler({0, 90, 0});
  turn->StartSlerpFromLastTargetTo(quarter);
  controller.AddModifier(1, turn);
  Pass(0.1);
  // Half of the 90 degrees after 0.1 seconds. The effect has the higher priority number and
  // replaces the tilt's 30 degrees instead of adding to them.
  EXPECT_NEAR(AngleBetween(controller.CalculateCurrentRotation(), engine::NoTurn), 45, 0.1)
      << "half of the turn, which overrides the tilt";
  // A new turn starts from the rotation reached so far, 45 degrees, and not from the target of 90,
  // so there is no jump. Half of the way back leaves 22.5.
  turn->StartSlerpFromLastTargetTo(engine::NoTurn);
  Pass(0.1);
  EXPECT_NEAR(AngleBetween(controller.CalculateCurrentRotation(), engine::NoTurn), 22.5, 0.1);

  controller.RemoveModifier(1, turn);
  // Removing a modifier that is no longer there logs a message and changes nothing.
  controller.RemoveModifier(1, turn);
  EXPECT_NE(log.find("Couldn't find given modifier with given priority!"), std::string::npos);

  // The tilt already takes one of the ten places at priority 0, so the last of these shakes is
  // refused with a message.
  for (int i = 0; i < 10; ++i) controller.AddModifier(0, std::make_shared<ShakeRotationModifier>());
  EXPECT_NE(log.find("Cannot have more than 10 modifiers per priority!"), std::string::npos);
  EXPECT_NEAR(AngleBetween(controller.CalculateCurrentRotation(), engine::NoTurn), 30, 0.01)
      << "a shake that was not started does nothing";
}

using SceneDrawing = DrawingTest;

TEST_F(SceneDrawing, DestroyIfNotRenderedDestroysAnObjectThatLeavesTheView) {
  auto quad = std::make_shared<engine::Mesh>();
  quad->AddQuad({-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}, {0, 0}, {1, 1});
  quad->Changed();
  Object& leaf = engine::CreateObject("leaf");
  leaf.SetPosition({0, 0, 5});
  leaf.Add<engine::Model>().mesh = quad;
  engine::Ref<DestroyIfNotRendered> watch = leaf.Add<DestroyIfNotRendered>();
  for (int i = 0; i < 5; ++i) Frame();
  ASSERT_TRUE(watch);
  // The leaf is now behind the camera. It had to be drawn in the frames before, which show that
  // the component spares an object in view.
  leaf.SetPosition({0, 0, -5});
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_FALSE(watch);
}
}  // namespace
