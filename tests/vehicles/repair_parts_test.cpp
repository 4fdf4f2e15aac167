// What beaten machines leave to the player.
#include "combat/strike.h"
#include "player/player.h"
#include "tests/worlds/play.h"

namespace {
struct RepairParts : Play::GameTest {};

TEST_F(RepairParts, FlyToThePlayerAndMendHisTank) {
  ASSERT_EQ(Play::Do("drive vehicles/Tank/Tank"), "");
  auto& mine = *Combat::PlayersVehicle()->Get<Health>();
  mine.OnHit(50);
  const float left = mine.hp();
  const engine::vec3 there = Player::get()->Feet() + engine::vec3(9, 2, 0);
  ASSERT_EQ(Play::Do(engine::Join("creature EnemyTank ", there.x, " ", there.y, " ", there.z)), "");
  Play::Pass(0.1);
  engine::FindObject("EnemyTank")->Get<Health>()->OnHit(100);
  Play::Pass(0.2);
  EXPECT_EQ(mine.hp(), left) << "they need their time";
  Play::Pass(6);
  EXPECT_GT(mine.hp(), left + 15);
}
}  // namespace
