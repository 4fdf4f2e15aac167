/*
 * Turns the player about beside a sheep and checks the layout after each turn, requiring the panel
 * in at least four of seven views, so the check cannot pass without it.
 */
#include "engine/core/object.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;

TEST_F(GameTest, ThePanelForTamingAnimalsNeverCoversOtherButtons) {
  Do("go -21 17.3 78");
  Do("creature Sheep -19.8 17.3 78");
  int shown = 0;
  for (const char* turn : {"0 0", "0 900", "250 0", "0 -900", "-500 0", "0 -900", "0 900"}) {
    Do(std::string("turn ") + turn);
    Do("finger 1 640 500");  // shows the buttons for fingers
    Do("lift 1");
    shown += engine::FindObject("tamePanel") != nullptr;
    EXPECT_EQ(Do("check"), "") << "after the turn " << turn;
  }
  EXPECT_GT(shown, 3);
}

}  // namespace
