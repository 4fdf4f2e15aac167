/*
 * Runs particle systems, lines, trails and sprites through stepped game time and compares counts,
 * positions and bounds with numbers worked out by hand. Most tests get a particle system from
 * System, change its fields, let time go by with Pass or Advance and then look at its particles.
 * What a renderer would draw is gathered by Drawn in a DrawList, so those tests check shapes
 * without a picture. Only the last test draws to the window, to see that the effect templates of
 * the game show up at all.
 */
#include <filesystem>
#include <fstream>

#include "engine/bodies/colliders.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/line.h"
#include "engine/graphics/particles.h"
#include "engine/graphics/sprite.h"
#include "tests/engine/drawing.h"

namespace {
using namespace engine;

struct Effects : EngineTest {
  /// Creates a system that emits `rate` particles a second, which live long and fly up.
  static ParticleSystem& System(float rate, Object* parent = nullptr) {
    auto& system = CreateObject("effect", parent).Add<ParticleSystem>();
    system.rate = rate;
    // Far longer than the time that passes in these tests, so the number of particles equals the
    // number emitted unless a test shortens the lifetime.
    system.lifetime = 100;
    system.shape = ParticleSystem::Shape::Point;
    return system;
  }
  /// The bounds of what the renderer draws for a camera at `eye` that looks forward.
  static Bounds Drawn(Renderer& renderer, vec3 eye = {0, 0, -10}) {
    // Each call adds one more camera to the scene. It goes straight to Draw, so no frame has to
    // run between changing a renderer and checking it.
    auto& camera = CreateObject("camera").Add<Camera>();
    camera.Owner().SetPosition(eye);
    DrawList list;
    renderer.Draw(camera, list);
    Bounds all;
    for (const auto& entry : list.entries) all = entry.mesh->GetBounds().Transformed(entry.matrix);
    return all;
  }
};

TEST_F(Effects, ParticlesAreEmittedByRateAndInBursts) {
  auto& system = System(20);
  system.duration = 1;
  system.startDelay = 0.5f;
  system.bursts = {{0, 5}, {0.5f, {2, 4}}};
  // Still within the start delay of 0.5 seconds, so even the burst at time 0 must not have fired.
  Pass(0.48);
  EXPECT_EQ(system.Particles().size(), 0u);
  Pass(0.27);
  // Now 0.25 seconds after the delay: 0.25 * 20 = 5 particles by rate and 5 from the first burst.
  // The second burst is due at 0.5.
  EXPECT_NEAR(system.Particles().size(), 5 + 5, 1);
  Pass(1.5);  // now 1.75 emission cycles have passed
  // Both bursts fire again in the second cycle, and 1.75 * 20 = 35 come by rate. The second burst
  // gives 2 to 4 each time, 3 on average, so two of them may be off by 2; the rest of the
  // tolerance is for rounding.
  EXPECT_NEAR(system.Particles().size(), 5 + 3 + 5 + 3 + 35, 3);
  system.emitting = false;
  system.Clear();
  Pass(1);
  EXPECT_EQ(system.Particles().size(), 0u);
}

// One step of two seconds must give what many short frames would: 20 particles with ages spread
// over the step, not all born at its start or end. Each has to lie on the curve speed * t -
// gravity * t * t / 2, here with speed 1 and gravity 10.
TEST_F(Effects, ParticlesDontDependOnTheFrameLength) {
  auto& system = System(10);
  system.gravity = 10;
  system.Advance(2);
  ASSERT_NEAR(system.Particles().size(), 20, 1);
  for (const auto& particle : system.Particles()) {
    float t = particle.age;
    EXPECT_NEAR(particle.position.y, t - 5 * t * t, 0.4f);
  }
}

TEST_F(Effects, ParticleSystemsCanBePausedStoppedAndRestarted) {
  auto& system = System(10);
  system.looping = false;
  system.duration = 1;
  system.lifetime = 1;
  system.playOnCreate = true;
  Pass(0.5);
  EXPECT_TRUE(system.IsPlaying());
  system.Pause();
  auto alive = system.Particles().size();
  Pass(5);
  EXPECT_FALSE(system.IsPlaying());
  EXPECT_EQ(system.Particles().size(), alive);
  system.Play();
  // Together with the 0.5 seconds before the pause this makes 1.2, past the duration of 1.
  // Emission is over, but a particle born near the end lives until about 2.0.
  Pass(0.7);
  EXPECT_FALSE(system.IsPlaying());
  EXPECT_FALSE(system.Stopped()) << "some are still alive";
  // At 2.3 seconds the last particle has died, and only then does the system count as stopped.
  Pass(1.1);
  EXPECT_TRUE(system.Stopped());

  // A single particle emitted by hand is enough to make a finished system count as not stopped.
  system.Emit(1);
  EXPECT_FALSE(system.Stopped());
  system.Restart();
  EXPECT_EQ(system.Particles().size(), 0u);
  Pass(0.5);
  EXPECT_NEAR(system.Particles().size(), 5, 1);
  system.Stop();
  system.Clear();
  EXPECT_TRUE(system.Stopped());

  system.Owner().SetActive(false);
  system.Owner().SetActive(true);
  EXPECT_TRUE(system.IsPlaying()) << "it plays again when its object is activated again";
}

TEST_F(Effects, UnscaledParticlesMoveWhileTheGameIsPaused) {
  auto& system = System(10);
  auto& below = System(20, &system.Owner());
  auto& unscaled = System(30);
  unscaled.unscaledTime = true;
  Clock::SetScale(0);
  Pass(1);
  EXPECT_EQ(system.Particles().size(), 0u);
  EXPECT_NEAR(unscaled.Particles().size(), 30, 1);
  // Advance works by hand even at time scale 0, and it takes the system on the child object along:
  // 60 steps of 1/60 second give 10 particles here and 20 below.
  for (int frame = 0; frame < 60; ++frame) system.Advance(1.0f / 60);
  EXPECT_NEAR(system.Particles().size(), 10, 1);
  EXPECT_NEAR(below.Particles().size(), 20, 1);
}

TEST_F(Effects, ParticlesCanBeChangedByCode) {
  auto& system = System(0);
  system.speed = 0;
  system.Emit(3);
  system.Particles()[0].velocity = {2, 0, 0};
  // A particle whose age has reached its lifetime is removed in the next step, which leaves two of
  // the three.
  system.Particles()[1].age = system.Particles()[1].lifetime;
  Pass(1);
  ASSERT_EQ(system.Particles().size(), 2u);
  EXPECT_NEAR(system.Particles()[0].position.x, 2, 0.01);
  system.maximum = 10;
  // The maximum limits the total, not the call: two particles are alive, so only 8 of the 50 are
  // added.
  system.Emit(50);
  EXPECT_EQ(system.Particles().size(), 10u);
}

TEST_F(Effects, DetachedParticlesOutliveTheirParent) {
  Object& bomb = CreateObject("bomb");
  bomb.SetPosition({1, 2, 3});
  auto& system = System(10, &bomb);
  system.duration = 0.5f;
  system.lifetime = 0.5f;
  Ref<Object> effect = system.Owner();
  // Must come before the parent is destroyed. Looping isn't turned off here, and the first test
  // shows that systems loop by default, so PlayDetached itself has to end the emission after one
  // duration.
  system.PlayDetached();
  Destroy(&bomb);
  // The last particles are born at about 0.5 seconds and die at about 1.0. The object must
  // therefore exist at 0.8, still at the position of its former parent, and be gone at 1.1.
  Pass(0.8);
  ASSERT_TRUE(effect);
  EXPECT_EQ(effect->Position(), vec3(1, 2, 3));
  Pass(0.3);
  EXPECT_FALSE(effect);
}

TEST_F(Effects, ParticlesBounceOffColliders) {
  auto& ground = CreateObject("ground").Add<BoxCollider>();
  ground.size = {9, 2, 9};
  // The box is 2 high, so its top lies at y = 0, one unit below the particles.
  ground.Owner().SetPosition({0, -1, 0});
  auto& system = System(0);
  system.Owner().SetPosition({0, 1, 0});
  system.collidesWith = Layer::Everything;
  system.direction = -Up;
  system.bounce = 0.5f;
  int collisions = 0;
  system.collided.Add([&] { ++collisions; });
  system.Emit(2);
  Pass(1.5);
  // Both particles start at the same point and hit the ground in the same frame, yet the event is
  // raised once, not once for each particle.
  EXPECT_EQ(collisions, 1);
  EXPECT_FLOAT_EQ(system.Particles()[0].velocity.y, 0.5f);
  // At speed 1 the ground is reached after 1 second. Half the speed is left, so the other 0.5
  // seconds lead up to 0.5 * 0.5 = 0.25.
  EXPECT_NEAR(system.Particles()[0].position.y, 0.25f, 0.03f);
}

TEST_F(Effects, ParticleSystemsAreReadFromTemplates) {
  auto made = Template::FromText(
      R"(<object><ParticleSystem lifetime="1, 2" rotation="0 0 0, 0 360 0" color="#FF0000"
           colorOverLife="#FFFFFF, #FFFFFF00" shape="Sphere" collidesWith="Mobs, Terrain">
           <bursts time="0.5" count="3, 4"/><bursts count="7"/></ParticleSystem></object>)",
      "test");
  ASSERT_EQ(made->Problems(), 0) << log;
  auto* system = Instantiate(*made).Get<ParticleSystem>();
  EXPECT_EQ(system->lifetime.high, 2);
  EXPECT_EQ(system->color.high, (Color{1, 0, 0, 1}));
  EXPECT_EQ(system->rotation.high, vec3(0, 360, 0));
  ASSERT_EQ(system->bursts.size(), 2u);
  EXPECT_EQ(system->bursts[0].count.high, 4);
  // A single number fills both ends of a range, while two numbers are its low and high end. Three
  // are reported as a problem, as the last check shows.
  EXPECT_EQ(system->bursts[1].count.low, 7);
  EXPECT_NE(
      Template::FromText(R"(<object><ParticleSystem size="1, 2, 3"/></object>)", "x")->Problems(),
      0);
}

TEST_F(Effects, ParticlesAreDrawnWithinTheirBounds) {
  auto brick = std::make_shared<Mesh>();
  // The quad lies away from the origin of its mesh, so bounds that take only particle positions
  // and sizes into account would miss it.
  brick->AddQuad({0, 2, 0}, {0, 3, 0}, {1, 3, 0}, {1, 2, 0}, {0, 0}, {1, 1});
  brick->Changed();
  struct Case {
    const char* name;
    std::function<void(ParticleSystem&)> change;
  } cases[] = {
      {"pictures",
       [](auto& system) {
         system.rotation = {vec3(0), vec3(0, 0, 360)};
       }},
      {"growing",
       [](auto& system) {
         system.sizeOverLife = {1, 5};
       }},
      {"stretched", [](auto& system) { system.stretch = 0.5f; }},
      {"lying", [](auto& system) { system.facesCamera = false; }},
      {"meshes", [&](auto& system) { system.meshes = {brick}; }},
  };
  for (bool local : {false, true})
    for (const auto& [name, change] : cases) {
      auto& system = System(10);
      system.Owner().SetPosition({5, 6, 7});
      system.Owner().SetAngles({0, 0, 90});
      system.Owner().SetLocalScale(vec3(2));
      system.lifetime = 2;
      system.local = local;
      change(system);
      EXPECT_EQ(system.WorldBounds().size, vec3(0)) << name;
      system.Advance(1);
      Bounds drawn = Drawn(system), bounds = system.WorldBounds();
      EXPECT_TRUE(bounds.Contains(drawn.Min()) && bounds.Contains(drawn.Max())) << name << local;
      // The object stands at x = 5, and turning it by 90 degrees about z points its up along
      // negative x.
      EXPECT_LT(drawn.Min().x, 4) << "it flies in the direction of the object's local up";
    }
}

TEST_F(Effects, LinesFaceTheCamera) {
  auto& line = CreateObject("line").Add<LineRenderer>();
  EXPECT_EQ(line.WorldBounds().size, vec3(0));
  line.points = {{0, 0, 0}, {4, 0, 0}};
  line.startWidth = 1;
  line.endWidth = 2;
  EXPECT_EQ(Drawn(line).size, vec3(4, 2, 0));
  // The camera is now straight above but still looks forward. The strip turns toward the camera's
  // position, so it lies flat and has almost no height.
  EXPECT_LT(Drawn(line, {0, 50, 0}).size.y, 0.2f);
  line.local = true;
  line.Owner().SetPosition({0, 7, 0});
  EXPECT_EQ(line.WorldBounds().center, vec3(2, 7, 0));
}

TEST_F(Effects, TrailsFollowTheirObjectAndFade) {
  auto& trail = CreateObject("trail").Add<TrailRenderer>();
  trail.time = 0.5f;
  auto fly = [&](double seconds) {
    for (int i = 0; i < seconds * 60; ++i) {
      trail.Owner().SetPosition(trail.Owner().Position() + vec3(0.1f, 0, 0));
      Frame();
    }
  };
  fly(2);
  // The object moves 0.1 a frame, which is 6 units a second, so a trail of 0.5 seconds is 3 long
  // and after 2 seconds ends at x = 12.
  EXPECT_NEAR(Drawn(trail).size.x, 3, 0.11);
  EXPECT_NEAR(Drawn(trail).Max().x, 12, 0.11);
  trail.emitting = false;
  fly(0.25);
  // Nothing is added while emitting is off, and the old half fades: 0.25 of 0.5 seconds are left.
  EXPECT_NEAR(Drawn(trail).size.x, 1.5, 0.11);
  trail.emitting = true;
  fly(0.1);
  EXPECT_NEAR(Drawn(trail).size.x, 0.5, 0.11) << "it doesn't reach back over the gap";
  trail.Clear();
  EXPECT_EQ(trail.WorldBounds().size, vec3(0));
}

TEST_F(Effects, SpritesAreCutFromTextures) {
  auto texture = std::make_shared<Texture>(64, 32);
  EXPECT_EQ(Sprite(texture).Size(), vec2(64, 32));
  auto cut = std::make_shared<Sprite>(texture, vec4(16, 8, 32, 8), vec2(0, 0.5f), 8);
  // The rectangle is x, y, width and height in pixels: 16 / 64 and 8 / 32 give the low corner, 48
  // / 64 and 16 / 32 the high one.
  EXPECT_EQ(cut->UvLow(), vec2(0.25f, 0.25f));
  EXPECT_EQ(cut->UvHigh(), vec2(0.75f, 0.5f));

  auto& shown = CreateObject("sprite").Add<SpriteRenderer>();
  shown.sprite = cut;
  // At 8 pixels a unit the cut is 4 x 1 units, and its pivot is the middle of the left edge.
  // Flipping mirrors it about that pivot.
  EXPECT_EQ(Drawn(shown).Min(), vec3(0, -0.5f, 0));
  EXPECT_EQ(Drawn(shown).Max(), vec3(4, 0.5f, 0));
  shown.flipX = true;
  EXPECT_EQ(Drawn(shown).Min(), vec3(-4, -0.5f, 0));
  shown.facesCamera = true;
  shown.Owner().SetAngles({0, 90, 0});
  // Turned by 90 degrees it would be seen edge-on with no width, so the full 4 units show that it
  // faces the camera.
  EXPECT_NEAR(Drawn(shown).size.x, 4, 1e-4);
}

TEST_F(Effects, SpritesAreLoadedByPath) {
  auto folder = std::filesystem::temp_directory_path() / "sprites-test";
  std::filesystem::create_directories(folder);
  std::ofstream(folder / "sheet.png", std::ios::binary) << Texture(64, 32).ToPng();
  std::ofstream(folder / "heart.sprite")
      << R"(<Sprite texture="sheet" rectangle="32 0 16 16" border="1 2 3 4"/>)";
  Resources::Mount(folder.string());
  auto whole = Load<Sprite>("sheet"), heart = Load<Sprite>("heart");
  // Removed before the assertion, which would leave the test early and the folder behind.
  std::filesystem::remove_all(folder);
  ASSERT_TRUE(whole && heart) << log;
  EXPECT_EQ(whole->rectangle, vec4(0, 0, 64, 32));
  EXPECT_EQ(whole->texture, heart->texture);
  EXPECT_EQ(heart->UvLow(), vec2(0.5f, 0));
  EXPECT_EQ(heart->border, vec4(1, 2, 3, 4));
  EXPECT_EQ(Load<Sprite>("no such picture"), nullptr);
}

struct GameEffects : DrawingTest {};

TEST_F(GameEffects, EveryEffectOfTheGameDrawsSomething) {
  Window::SetSize(256, 256);
  camera->Owner().SetPosition({0, 0.5f, -3});
  for (const auto& [path, file] : Resources::List("effects", Template::Extensions)) {
    if (path.starts_with("effects/look/")) continue;
    Object* effect = Instantiate(path);
    ASSERT_TRUE(effect) << path;
    Pass(0.4);
    auto picture = Picture();
    EXPECT_GT(
        std::ranges::count_if(picture->Pixels(), [](Pixel p) { return p.r + p.g + p.b > 99; }), 10)
        << path;
    // Removed at once, so that its remains can't light pixels in the picture of the next effect.
    DestroyNow(effect);
  }
  EXPECT_EQ(log, "");
}

}  // namespace
