// A new player, who knows nothing but what the screen shows him.
#include "common/scene/camera_handle.h"
#include "crafting/crafting_manager.h"
#include "engine/canvas/text.h"
#include "engine/core/scene.h"
#include "engine/input/devices.h"
#include "mobs/pets/pettable.h"
#include "player/inventory/player_data.h"
#include "ports/soft_currency.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using Dunmarl::Engine;
using engine::Key, engine::MouseButton, engine::vec3;
namespace Devices = engine::Devices;

/// Has two hands, and does everything with keys and the mouse.
struct NewPlayer : StoreTest {
  static constexpr int Clay = 7;
  double arrived = 0;

  NewPlayer() {
    engine::Resources::MountContent();
    engine::Scenes::LoadNow("Boot");
    Do("wait for screen is States.TitleState");
    Do("press startButton");
    Do("wait for screen is States.ChangeClothesState");
    Do("press applyButton");
    Do("wait for screen is States.ChangePetState");
    Do("press applyButton");
    Do("wait for screen is States.CutScenesState");
    Do("wait for screen is States.MultiPageTutorialState");
    Do("press closeButton");
    log.clear();
    Do("wait for screen is States.GameplayState");
    Dunmarl::ExampleInventory::HeldBlock = 1;  // whatever earlier tests held
    arrived = engine::Clock::Time();
  }

  static void Pass(double seconds) { Play::Pass(seconds); }
  double Seconds() const { return engine::Clock::Time() - arrived; }
  static vec3 Place() { return engine::FindTagged("Player")->Position(); }
  static void Hold(Key key, double seconds) {
    Devices::Press(key);
    Pass(seconds);
    Devices::Release(key);
    Pass(0.05);
  }

  /// Moves the mouse until the crosshair is there.
  static void LookAt(vec3 place) {
    for (int i = 0; i < 40; ++i) {
      const engine::Object& eyes = CameraHandle::Main()->Owner();
      const vec3 way = glm::inverse(eyes.Rotation()) * (place - eyes.Position());
      const float right = glm::degrees(std::atan2(way.x, way.z));
      const float up = glm::degrees(std::atan2(way.y, std::hypot(way.x, way.z)));
      if (std::abs(right) < 1 && std::abs(up) < 1) return;
      Devices::TurnMouse({right * 10, up * 10});
      Pass(0.05);
    }
  }
  /// Uses that hand on the ground around him.
  static void Sweep(MouseButton button, double seconds) {
    LookAt(Place() + engine::FindTagged("Player")->Forward() * 2.0f - engine::Up);
    Devices::Press(button);
    for (double past = 0; past < seconds; past += 0.05) {
      Devices::TurnMouse({20, 0});
      Pass(0.05);
    }
    Devices::Release(button);
    Pass(0.05);
  }
  /// Straight on; what is in the way is dug away, from his feet to above his head.
  static void GoTo(const engine::Object& goal) {
    constexpr float Near = 2.5f;
    auto isFar = [&] { return glm::distance(Place(), goal.Position()) > Near; };
    bool flies = false;
    for (int i = 0; i < 300 && isFar(); ++i) {
      const vec3 before = Place(), way = goal.Position() - before;
      const bool isBeside = std::hypot(way.x, way.z) < 1.5f;
      LookAt(goal.Position() + engine::Up);
      if (!isBeside) Hold(Key::W, 0.2);
      if (glm::distance(Place(), before) > 0.2f) continue;
      if (!std::exchange(flies, true)) Hold(Key::F, 0.1);
      const vec3 ahead = isBeside ? vec3(0) : engine::Normalized({way.x, 0, way.z});
      LookAt(Place() + ahead + engine::Up * (isBeside ? way.y : float(i % 4) - 1));
      Devices::Press(MouseButton::Left);
      Hold(way.y < 0 ? Key::LeftControl : Key::Space, 0.4);
      Devices::Release(MouseButton::Left);
    }
    if (flies) Hold(Key::F, 0.1);
    EXPECT_LE(glm::distance(Place(), goal.Position()), Near + 1);
  }
  /// Over whatever is in the way, and down beside it.
  static void FlyTo(const engine::Object& goal) {
    auto isBeside = [&] {
      const vec3 way = goal.Position() - Place();
      return std::hypot(way.x, way.z) < 1;  // or he lands below its ledge
    };
    Hold(Key::F, 0.1);
    Hold(Key::Space, 4);
    for (int i = 0; i < 100 && !isBeside(); ++i) {
      LookAt({goal.Position().x, Place().y, goal.Position().z});
      Hold(Key::W, 0.2);
    }
    Hold(Key::F, 0.1);
    Pass(3);
  }
  /// Says yes to everything.
  static void TalkTo(const engine::Object& somebody) {
    GoTo(somebody);
    LookAt(somebody.Position() + engine::Up);
    Hold(Key::E, 0.1);
    EXPECT_EQ(Do("screen"), "States.AdventureQuestState");
    for (int i = 0; i < 100 && !States::IsPlaying(); ++i) {
      Hold(Key::E, 0.1);
      Hold(Key::Digit1, 0.1);
    }
    EXPECT_TRUE(States::IsPlaying());
    Pass(0.5);
  }

  static bool Sees(const std::string& name) {
    const engine::Object* widget = engine::FindObject(name.substr(0, name.find('/')));
    if (widget && name.find('/') != name.npos)
      widget = widget->Find(name.substr(name.find('/') + 1));
    return widget && widget->Active();
  }
  static int OpenRecipes() {
    return int(std::ranges::count_if(
        Manager::Get<CraftingManager>().GetCraftableList(),
        [](const Craftable* recipe) { return recipe->status() != CraftableStatus::Locked; }));
  }
};

/// What he does, he does because something on the screen tells him to.
TEST_F(NewPlayer, HasAPrizeARecipeAndAFriendSoon) {
  Hold(Key::W, 0.3);
  Pass(2);
  EXPECT_TRUE(Sees("quests/drawer/panel")) << "the list of wishes";

  const int open = OpenRecipes();
  double firstPrize = 0, firstRecipe = 0;
  while (Seconds() < 180 && !(firstPrize && firstRecipe)) {
    Sweep(MouseButton::Left, 4);
    Sweep(MouseButton::Right, 4);
    Hold(Key::J, 0.1);
    ASSERT_TRUE(States::IsPlaying())
        << "something opened: " << Do("screen") << ", he holds " << Do("held");
    if (!firstPrize && SoftCurrency::get().GetSoftCurrency() > 0) firstPrize = Seconds();
    if (!firstRecipe && OpenRecipes() > open) firstRecipe = Seconds();
  }
  EXPECT_TRUE(firstPrize > 0 && firstPrize < 60) << firstPrize;
  EXPECT_TRUE(firstRecipe > 0 && firstRecipe < 180) << firstRecipe;

  Hold(Key::H, 0.1);
  Pass(0.5);
  Do("press Torch");
  Pass(0.5);
  Hold(Key::Enter, 0.1);
  EXPECT_EQ(Do("have Torch"), "1") << "he begins with some wood";
  Hold(Key::Escape, 0.1);
  Pass(0.5);
  ASSERT_TRUE(States::IsPlaying());

  const engine::Object* potter = engine::FindObject("potter");
  ASSERT_TRUE(potter) << "nobody came";
  TalkTo(*potter);
  EXPECT_TRUE(Sees("wishesButton")) << "a reminder";
  while (Seconds() < 540 && PlayerData::get().playerItems.GetResourcesCount(Clay) < 3) {
    Sweep(MouseButton::Left, 4);
    Hold(Key::W, 1);  // over what sprang out
  }
  TalkTo(*potter);
  EXPECT_EQ(Do("wish 0"), "afterDone");
  EXPECT_LT(Seconds(), 600);
  EXPECT_EQ(log.find("MultiPageTutorialState"), std::string::npos) << "it disturbed a busy player";
}

/// Goes to the first animal that he meets, and strokes it with the key that it shows.
TEST_F(NewPlayer, MeetsAnAnimalAndHasAPetSoon) {
  Hold(Key::W, 0.3);
  Pass(8);  // he looks around
  auto isEasyToReach = [](const Pettable* pet) {
    if (pet->person() || pet->tamed()) return false;  // people ask back; the sheep came along
    const vec3 place = pet->Owner().Position();
    for (int above = 0; above < 20; ++above)  // no water, no tree
      if (Engine::PositionToVoxelInfo(place + engine::Up * float(above)).GetVoxel()) return false;
    return glm::distance(place, Place()) < 40;
  };
  std::vector<Pettable*> around;
  while (around.empty() && Seconds() < 60) {
    Pass(0.5);
    around = engine::FindAll<Pettable>();
    std::erase_if(around, std::not_fn(isEasyToReach));
  }
  ASSERT_FALSE(around.empty()) << "nobody lives here";
  const double met = Seconds();
  Pettable& pet = **std::ranges::min_element(around, {}, [](const Pettable* one) {
    return glm::distance(one->Owner().Position(), Place());
  });
  int steps = 0;
  for (int i = 0; i < 1500 && !pet.tamed() && Seconds() < met + 300; ++i) {
    if (!States::IsPlaying()) Hold(Key::Escape, 0.1);  // somebody came by for a talk
    if (const float far = glm::distance(pet.Owner().Position(), Place()); far > 12) {
      FlyTo(pet.Owner());
    } else if (far > 3) {  // it strolls on
      if (++steps % 10 == 0) FlyTo(pet.Owner());
      LookAt(pet.Owner().Position() + engine::Up * 0.6f);
      Hold(Key::W, 0.4);
      continue;
    }
    LookAt(pet.Owner().Position() + engine::Up * 0.6f);
    const engine::Object* button = engine::FindObject("tameButton");  // seen over the animal
    if (!button) {
      Pass(0.1);
      continue;
    }
    Hold(button->Find("key/letter")->Get<engine::Text>()->text == "N" ? Key::N : Key::E, 0.1);
    Pass(0.5);
  }
  EXPECT_TRUE(pet.tamed()) << pet.Owner().Name();
}

}  // namespace
