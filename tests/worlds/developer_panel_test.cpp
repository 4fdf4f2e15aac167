/*
 * Opens the developer panel on the canvas of a running game and presses its buttons by their
 * labels, checking what each press changes in the game.
 */
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "framework/managers/canvas_manager.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "tests/worlds/play.h"
#include "voxel/core/standing.h"

namespace {
struct DeveloperPanel : Play::GameTest {
  engine::Object& panel = *engine::Instantiate(
      "widgets/dev-panel", &Play::Manager::Get<Common::Managers::CanvasManager>().canvas().Owner());
  void Press(std::string_view label) {
    for (auto* button : panel.GetAllInChildren<engine::Button>())
      if (button->Owner().GetInChildren<engine::Text>()->text == label) return button->Click();
    // A match returns from the loop, so this is reached only when no label fits; the test then
    // carries on with its next step.
    ADD_FAILURE() << "no button " << label;
  }
};

TEST_F(DeveloperPanel, SpawnsAnimalsAndOpensTheListOfWorlds) {
  const auto ground = Dunmarl::Standing::GroundBelow(Player::get()->Feet(), 80);
  ASSERT_TRUE(ground);
  Play::Do("go " + engine::Value<engine::vec3>::Print(*ground + engine::Up));
  Play::Pass(1);
  const auto before = MobsManager::get()->spawnedMobs().size();
  Press("Spawn animals");
  // The comparison is strict, so one press has to add at least four mobs.
  EXPECT_GT(MobsManager::get()->spawnedMobs().size(), before + 3);
  Press("Switch level");
  Play::Pass(0.2);
  EXPECT_EQ(Play::Do("screen"), "States.ChooseWorldState");
}
}  // namespace
