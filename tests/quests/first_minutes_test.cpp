// The first ten minutes of a new player who only follows the hints on the screen.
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

/// Starts a new game and plays it with simulated keys and mouse movements only.
struct NewPlayer : StoreTest {
  static constexpr int Clay = 7;
  double startTime = 0;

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
    Dunmarl::ExampleInventory::HeldBlock = 1;  // earlier tests may have changed it
    startTime = engine::Clock::Time();
  }

  static void Pass(double seconds) { Play::Pass(seconds); }
  double Seconds() const { return engine::Clock::Time() - startTime; }
  static vec3 PlayerPosition() { return engine::FindTagged("Player")->Position(); }
  static void Hold(Key key, double seconds) {
    Devices::Press(key);
    Pass(seconds);
    Devices::Release(key);
    Pass(0.05);
  }

  /// Moves the mouse until the crosshair is on this position.
  static void LookAt(vec3 position) {
    for (int i = 0; i < 40; ++i) {
      const engine::Object& eyes = CameraHandle::Main()->Owner();
      const vec3 offset = glm::inverse(eyes.Rotation()) * (position - eyes.Position());
      const float right = glm::degrees(std::atan2(offset.x, offset.z));
      const float up = glm::degrees(std::atan2(offset.y, std::hypot(offset.x, offset.z)));
      if (std::abs(right) < 1 && std::abs(up) < 1) return;
      Devices::TurnMouse({right * 10, up * 10});
      Pass(0.05);
    }
  }
  /// Holds a mouse button while the view turns over the ground around the player, which digs or
  /// places blocks there.
  static void Sweep(MouseButton button, double seconds) {
    LookAt(PlayerPosition() + engine::FindTagged("Player")->Forward() * 2.0f - engine::Up);
    Devices::Press(button);
    for (double elapsed = 0; elapsed < seconds; elapsed += 0.05) {
      Devices::TurnMouse({20, 0});
      Pass(0.05);
    }
    Devices::Release(button);
    Pass(0.05);
  }
  /// Walks straight to an object. If blocks are in the way, the player flies and digs through them.
  static void GoTo(const engine::Object& goal) {
    constexpr float Near = 2.5f;
    auto isFar = [&] { return glm::distance(PlayerPosition(), goal.Position()) > Near; };
    bool flies = false;
    for (int i = 0; i < 300 && isFar(); ++i) {
      const vec3 before = PlayerPosition(), offset = goal.Position() - before;
      const bool isBeside = std::hypot(offset.x, offset.z) < 1.5f;
      LookAt(goal.Position() + engine::Up);
      if (!isBeside) Hold(Key::W, 0.2);
      if (glm::distance(PlayerPosition(), before) > 0.2f) continue;
      if (!std::exchange(flies, true)) Hold(Key::F, 0.1);
      const vec3 forward = isBeside ? vec3(0) : engine::Normalized({offset.x, 0, offset.z});
      LookAt(PlayerPosition() + forward + engine::Up * (isBeside ? offset.y : float(i % 4) - 1));
      Devices::Press(MouseButton::Left);
      Hold(offset.y < 0 ? Key::LeftControl : Key::Space, 0.4);
      Devices::Release(MouseButton::Left);
    }
    if (flies) Hold(Key::F, 0.1);
    EXPECT_LE(glm::distance(PlayerPosition(), goal.Position()), Near + 1);
  }
  /// Flies high over all obstacles to the object and lands beside it.
  static void FlyTo(const engine::Object& goal) {
    auto isBeside = [&] {
      const vec3 offset = goal.Position() - PlayerPosition();
      // From farther away, the player could land below the object's ledge.
      return std::hypot(offset.x, offset.z) < 1;
    };
    Hold(Key::F, 0.1);
    Hold(Key::Space, 4);
    for (int i = 0; i < 100 && !isBeside(); ++i) {
      LookAt({goal.Position().x, PlayerPosition().y, goal.Position().z});
      Hold(Key::W, 0.2);
    }
    Hold(Key::F, 0.1);
    Pass(3);
  }
  /// Walks to a quest giver and goes through the dialogue, always with the first answer.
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
    Pass(1);
  }

  static bool IsShown(const std::string& name) {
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

TEST_F(NewPlayer, GetsAPrizeARecipeAndAFinishedQuestInTenMinutes) {
  Hold(Key::W, 0.3);
  Pass(2);
  EXPECT_TRUE(IsShown("quests/drawer/panel")) << "the list of quests";

  const int open = OpenRecipes();
  double firstPrize = 0, firstRecipe = 0;
  while (Seconds() < 180 && !(firstPrize && firstRecipe)) {
    Sweep(MouseButton::Left, 4);
    Sweep(MouseButton::Right, 4);
    Hold(Key::J, 0.1);
    ASSERT_TRUE(States::IsPlaying())
        << "something opened: " << Do("screen") << ", holding " << Do("held");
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
  EXPECT_EQ(Do("have Torch"), "1") << "a new player has enough wood for it";
  Hold(Key::Escape, 0.1);
  Pass(0.5);
  ASSERT_TRUE(States::IsPlaying());

  const engine::Object* potter = engine::FindObject("potter");
  ASSERT_TRUE(potter) << "the first quest giver must have arrived";
  TalkTo(*potter);
  EXPECT_TRUE(IsShown("wishesButton")) << "the quest menu's button";
  // The player digs some steps away, because he couldn't reach the potter from a pit.
  LookAt(2.0f * PlayerPosition() - potter->Position());
  Hold(Key::W, 3);
  while (Seconds() < 540 && PlayerData::get().playerItems.GetResourcesCount(Clay) < 3) {
    Sweep(MouseButton::Left, 4);
    Hold(Key::W, 1);  // walks over the drops to collect them
  }
  TalkTo(*potter);
  EXPECT_EQ(Do("wish 0"), "afterDone");
  EXPECT_LT(Seconds(), 600);
  EXPECT_EQ(log.find("MultiPageTutorialState"), std::string::npos) << "it disturbed a busy player";
}

/// The player goes to the nearest animal and presses the key that is shown above it.
TEST_F(NewPlayer, FindsAndTamesAnAnimalWithinMinutes) {
  Hold(Key::W, 0.3);
  Pass(8);  // animals spawn around the player
  auto isEasyToReach = [](const Pettable* pet) {
    if (pet->person() || pet->tamed())
      return false;  // people open a dialogue, and the sheep is tame from the start
    const vec3 position = pet->Owner().Position();
    for (int above = 0; above < 20; ++above)  // not under water or a tree
      if (Engine::PositionToVoxelInfo(position + engine::Up * float(above)).GetVoxel())
        return false;
    return glm::distance(position, PlayerPosition()) < 40;
  };
  std::vector<Pettable*> around;
  while (around.empty() && Seconds() < 60) {
    Pass(0.5);
    around = engine::FindAll<Pettable>();
    std::erase_if(around, std::not_fn(isEasyToReach));
  }
  ASSERT_FALSE(around.empty()) << "no animal is near";
  const double met = Seconds();
  Pettable& pet = **std::ranges::min_element(around, {}, [](const Pettable* candidate) {
    return glm::distance(candidate->Owner().Position(), PlayerPosition());
  });
  int steps = 0;
  for (int i = 0; i < 1500 && !pet.tamed() && Seconds() < met + 300; ++i) {
    if (!States::IsPlaying())
      Hold(Key::Escape, 0.1);  // closes a dialogue that somebody else started
    if (const float distance = glm::distance(pet.Owner().Position(), PlayerPosition());
        distance > 12) {
      FlyTo(pet.Owner());
    } else if (distance > 3) {  // the animal keeps walking
      if (++steps % 10 == 0) FlyTo(pet.Owner());
      LookAt(pet.Owner().Position() + engine::Up * 0.6f);
      Hold(Key::W, 0.4);
      continue;
    }
    LookAt(pet.Owner().Position() + engine::Up * 0.6f);
    const engine::Object* button = engine::FindObject("tameButton");  // shown above the animal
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
