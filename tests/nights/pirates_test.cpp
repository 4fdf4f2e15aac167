// The game with pirates: ships, and who sails them.
#include "mobs/pirates/sea_chart.h"
#include "mobs/pirates/ship_enemy.h"
#include "player/player.h"
#include "tests/worlds/play.h"
#include "vehicles/vehicle_controller.h"

namespace {
using engine::vec3;

/// In a ship on the open sea before the shore where the player begins.
struct Pirates : Play::StoreTest {
  Pirates() {
    Play::Start("pirates");
    Play::Do("daytime 0.3");
    Play::Do("go 5 12 50");
    Play::Pass(3);
    Play::Do("drive vehicles/Frigate/Frigate");
    Play::Pass(1);
  }
  static Health& Hull() { return *VehicleController::Driven()->Owner().Get<Health>(); }
  static ShipEnemy* Let(const std::string& kind, vec3 place) {
    Play::Do(engine::Join("creature ", kind, " ", place.x, " ", place.y, " ", place.z));
    Play::Pass(0.1);
    return engine::FindFirst<ShipEnemy>();
  }
};

TEST_F(Pirates, CircleAroundWhomTheyShootAt) {
  const ShipEnemy* ship = Let("PirateSloop", {30, 11.5f, 62});
  ASSERT_TRUE(ship);
  float turned = 0;
  vec3 before = ship->groundPosition();
  for (int i = 0; i < 40; ++i) {
    Play::Pass(1);
    const vec3 now = ship->groundPosition();
    if (i > 10) {
      const float away = glm::distance(now, Player::get()->Feet());
      EXPECT_LT(away, 1.2f * ship->shootRange);
      EXPECT_GT(away, 0.5f * ship->shootRange);
    }
    turned += glm::distance(std::exchange(before, now), now);
  }
  EXPECT_GT(turned, 60) << "who lies still is too easy to hit";
  EXPECT_LT(Hull().hp(), Hull().maxHp);
  EXPECT_GT(Hull().hp(), Hull().maxHp / 3) << "one of them doesn't sink a ship so soon";
}
}  // namespace
