#include "mobs/pets/resource_search.h"

#include "engine/core/clock.h"
#include "engine/core/template.h"
#include "player/player.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

using Dunmarl::VoxelInfo;
using engine::vec3;

namespace {
/// A random block of natural ground ahead of the player, at about that height; may be empty.
VoxelInfo FindTopBlock(const Player& player, float height) {
  constexpr float Ahead = 10, Around = 5, Climbs = 6;
  vec3 place = player.Feet() + Ahead * player.Owner().Forward() +
               Around * engine::Random::InsideUnitSphere();
  place.y = height + Climbs;
  const auto ground = Dunmarl::Standing::GroundBelow(place, static_cast<int>(2 * Climbs));
  return ground ? Dunmarl::Engine::PositionToVoxelInfo(*ground - engine::Up * 0.5f) : VoxelInfo();
}
}  // namespace

bool ResourceSearch::TryToSearch(const engine::Object& pet) {
  constexpr int Tries = 3;
  const double now = engine::Clock::Time();
  if (now < nextSearchTime_) return false;
  const bool hasJustCome = nextSearchTime_ == 0;
  nextSearchTime_ = now + engine::Random::Range(searchingTimerMin, searchingTimerMax);
  const Player* player = Player::get();
  if (hasJustCome || !player) return false;
  Forget();
  for (int i = 0; i < Tries && !cell_; ++i) cell_ = FindTopBlock(*player, pet.Position().y);
  if (!cell_) return false;
  place_ = cell_.Position() + engine::Up * 0.5f;
  spawnedSign_ = engine::Instantiate("mobs/dig-sign", pet.Parent());
  if (spawnedSign_) spawnedSign_->SetPosition(place_ + engine::Up * 0.5f);
  shouldGoToResource = true;
  return true;
}

void ResourceSearch::Forget() {
  cell_ = {};
  shouldGoToResource = false;
  engine::Destroy(spawnedSign_);
}
