// The spare parts that destroyed enemy machines leave.
#include "combat/strike.h"
#include "player/player.h"
#include "tests/worlds/play.h"

namespace {
struct RepairParts : Play::GameTest {};

TEST_F(RepairParts, FlyToThePlayerAndRepairHisTank) {
  ASSERT_EQ(Play::Do("drive vehicles/Tank/Tank"), "");
  auto& tank = *Combat::PlayersVehicle()->Get<Health>();
  // An undamaged tank might leave no room for a repair to show.
  tank.OnHit(50);
  const float damaged = tank.hp();
  const engine::vec3 enemy = Player::get()->Feet() + engine::vec3(9, 2, 0);
  ASSERT_EQ(Play::Do(engine::Join("creature EnemyTank ", enemy.x, " ", enemy.y, " ", enemy.z)), "");
  Play::Pass(0.1);
  engine::FindObject("EnemyTank")->Get<Health>()->OnHit(100);
  // The enemy was destroyed nine units away, so after 0.2 seconds its parts can't have arrived
  // yet. The six seconds that follow must bring more than 15 hit points.
  Play::Pass(0.2);
  EXPECT_EQ(tank.hp(), damaged) << "the parts are still flying";
  Play::Pass(6);
  EXPECT_GT(tank.hp(), damaged + 15);
}
}  // namespace
