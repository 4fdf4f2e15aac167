/*
 * Checks that the two variant components pick objects and colours by the game name held in
 * ConnectionInfoManager. Both read their configuration when their object is activated, so each
 * test object is switched off, filled in and then switched on.
 */
#include "framework/config/game_specific.h"

#include "engine/canvas/image.h"
#include "framework/managers/connection_info_manager.h"
#include "tests/framework/services.h"

namespace {
using Variants = ServicesTest;

TEST_F(Variants, ObjectsAndColoursDependOnTheGamesVariant) {
  Add<Common::Managers::ConnectionInfoManager>();
  Start();
  auto& game = Common::Managers::Manager::Get<Common::Managers::ConnectionInfoManager>().gameName;
  auto shown = [&](const char* name) {
    game = name;
    auto& root = engine::CreateObject("variants");
    root.SetActive(false);
    auto &a = engine::CreateObject("a", &root), &b = engine::CreateObject("b", &root);
    // Object b lists "common" as well as "y", which makes it the fallback: "z" matches no entry
    // and still shows b, whereas "x" has a match of its own and shows only a.
    root.Add<GameSpecificObjectChanger>().configurations = {{a, {"x"}}, {b, {"common", "y"}}};
    root.SetActive(true);
    return std::string(a.ActiveSelf() ? "a" : "") + (b.ActiveSelf() ? "b" : "");
  };
  EXPECT_EQ(shown("x"), "a");
  EXPECT_EQ(shown("y"), "b");
  EXPECT_EQ(shown("z"), "b");

  game = "x";
  auto& object = engine::CreateObject("picture");
  object.SetActive(false);
  auto& image = object.Add<engine::Image>();
  using Target = GameSpecificColorChanger::TargetType;
  // Two entries match "x", but the second is aimed at a text and must leave the image's colour
  // alone.
  object.Add<GameSpecificColorChanger>().gameSpecificColors = {{"x", {1, 0, 0, 1}, Target::Image},
                                                               {"y", {0, 1, 0, 1}, Target::Image},
                                                               {"x", {}, Target::Text}};
  object.SetActive(true);
  EXPECT_EQ(image.color, (engine::Color{1, 0, 0, 1}));
  // The changer removes itself once the colours are applied.
  EXPECT_FALSE(object.Get<GameSpecificColorChanger>());
}

}  // namespace
