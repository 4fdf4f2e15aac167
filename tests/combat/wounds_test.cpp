// Hit points, the effects that show them, and the vest.
#include "combat/health_effects.h"
#include "engine/animation/controller.h"
#include "mobs/animal_mob.h"
#include "mobs/mob_navigator.h"
#include "player/player.h"
#include "ports/craftable.h"
#include "tests/worlds/play.h"

namespace {
using engine::vec3;

// GoogleTest builds a new fixture for each test, so hit points changed in one test don't reach the
// next. victim is declared first because health is added to it.
struct WoundsTest : EngineTest {
  engine::Object& victim = engine::CreateObject("victim");
  Health& health = victim.Add<Health>();
};

TEST_F(WoundsTest, ADamageEffectShowsWhileHitPointsAreLow) {
  // The victim stays inactive until the list is filled, so the component first becomes active with
  // both effects in place.
  victim.SetActive(false);
  auto& effects = victim.Add<HealthEffects>();
  auto effect = [](const std::string& name) {
    return engine::Template::FromText("<object name='" + name + "'/>", name);
  };
  // The numbers are shares of the full hit points, and an effect needs less than its share. Of 5
  // points, 2.5 is exactly 0.5 and shows nothing, while 2 is 0.4 and shows smoke. At 0.5 points
  // the share is 0.1, low enough for fire too, but smoke is already showing.
  effects.effects = {{effect("smoke"), 0.5f}, {effect("fire"), 0.25f}};
  victim.SetActive(true);
  health.SetHp(5);
  health.OnHit(2.5f);
  EXPECT_FALSE(victim.Find("smoke")) << "exactly half is left";
  health.OnHit(0.5f);
  EXPECT_TRUE(victim.Find("smoke"));
  health.OnHit(1.5f);
  EXPECT_FALSE(victim.Find("fire")) << "only one effect at a time";
  health.SetHp(4);
  Pass(0.1);
  EXPECT_FALSE(victim.Find("smoke"));
}

TEST_F(WoundsTest, TheRedFlashOfAHitRestoresTheMaterials) {
  auto shirt = std::make_shared<engine::Material>(), other = std::make_shared<engine::Material>();
  auto addModel = [&](const char* name) -> auto& {
    auto& model = engine::CreateObject(name, &victim).Add<engine::Model>();
    model.mesh = std::make_shared<engine::Mesh>();
    model.mesh->triangles.resize(1);
    model.materials = {shirt};
    return model;
  };
  auto &body = addModel("body"), &arm = addModel("arm");
  engine::Model sleeve;  // belongs to another object and gets the same material
  health.OnHit(1);
  Pass(0.05);
  EXPECT_LT(body.MaterialOf(0).color.g, 0.5f);
  // The second hit lands while the first flash still colours the models. When it ends, body must
  // keep the material assigned meanwhile, arm must get shirt back, and the material that sleeve
  // took over must not stay red.
  sleeve.materials = arm.materials;
  body.materials = {other};
  health.OnHit(1);
  Pass(0.5);
  EXPECT_EQ(body.materials[0], other);
  EXPECT_EQ(arm.materials[0], shirt);
  EXPECT_EQ(sleeve.materials[0]->color.g, 1);
}

TEST_F(WoundsTest, TheAnimationDependsOnTheHitPoints) {
  health.maxHp = 30;
  health.SetHp(30);
  auto& animator = victim.Add<engine::Animator>();
  animator.controller = engine::Controller::FromText(
      R"(<controller> <trigger name="well"/> <trigger name="hurt"/> <trigger name="weak"/>
           <any> <to state="Well" when="well"/> <to state="Hurt" when="hurt"/> <to state="Weak" when="weak"/> </any>
           <state name="Unknown"/> <state name="Well"/> <state name="Hurt"/> <state name="Weak"/> </controller>)",
      "test");
  auto& bands = victim.Add<AnimationHPController>();
  bands.animator = animator;
  bands.healtController = health;
  // The names split the hit points into equal bands from high to low, and a limit belongs to the
  // lower band: of 30 points, 21 is Well, 20 is Hurt and 10 is Weak.
  bands.parameters = {"well", "hurt", "weak"};
  Pass(0.1);
  for (auto [hp, state] : {std::pair(21, "Well"),
                           {20, "Hurt"},
                           {11, "Hurt"},
                           {10, "Weak"},
                           {0, "Weak"},
                           {30, "Well"}}) {
    health.SetHp(float(hp));
    Pass(0.1);
    EXPECT_EQ(animator.StateName(), state) << hp;
  }
}

struct VestTest : Play::StoreTest {
  VestTest() { Play::Start("monster-nights"); }
};

TEST_F(VestTest, AVestAbsorbsDamageAndOnlyOneCanBeWorn) {
  using Play::Do;
  const auto recipe = engine::Load<engine::Template>("crafting/vest");
  auto* vest = recipe->Get<ICustomCraftingItem>();
  ASSERT_TRUE(vest);
  Do("have Vest 2");
  constexpr int Id = 390;
  vest->OnUseAction(Id);
  auto& body = Player::get()->Owner();
  auto& health = *body.Get<Health>();
  health.invulnerability = false;
  const float before = health.hp();
  EXPECT_EQ(Do("have Vest"), "1");
  vest->OnUseAction(Id);
  EXPECT_EQ(Do("have Vest"), "1") << "the player wears one already";
  // The vest absorbs 3 points in all: the first hit of 2 is swallowed whole, the second uses up
  // the last point and lets 1 through.
  health.OnHit(2);
  EXPECT_EQ(health.hp(), before);
  health.OnHit(2);
  EXPECT_EQ(health.hp(), before - 1);
  Play::Pass(0.2);
  vest->OnUseAction(Id);
  EXPECT_EQ(Do("have Vest"), "0") << "the first vest is used up";
}

}  // namespace
