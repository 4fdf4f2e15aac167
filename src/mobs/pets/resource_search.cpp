#include "mobs/pets/resource_search.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/template.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "interactive/interactive_object.h"
#include "player/player.h"
#include "screens/popups/toast_manager.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

using Common::Managers::Manager;
using Dunmarl::VoxelInfo;
using engine::vec3;

namespace {
/// Whether something to use stands there, such as a gate that the digging player would walk into.
bool IsBesideUsable(vec3 ground) {
  return std::ranges::any_of(engine::FindAll<InteractiveObject>(), [&](const auto* object) {
    return object->Contains(ground + engine::Up * 0.5f);
  });
}

/// Returns a random block of natural ground in front of the player, at about that height, or an
/// empty cell if there is none or if something to use stands there.
VoxelInfo FindTopBlock(const Player& player, float height) {
  // The block is at most Spread units from a point that is Distance units in front of the player,
  // and at most MaxClimb units above or below `height`.
  constexpr float Distance = 10, Spread = 5, MaxClimb = 6;
  vec3 position = player.Feet() + Distance * player.Owner().Forward() +
                  Spread * engine::Random::InsideUnitSphere();
  position.y = height + MaxClimb;
  const auto ground = Dunmarl::Standing::GroundBelow(position, static_cast<int>(2 * MaxClimb));
  if (!ground || IsBesideUsable(*ground)) return {};
  return Dunmarl::Engine::PositionToVoxelInfo(*ground - engine::Up * 0.5f);
}

/// Tells a new player once what the sign is, because it looks like something to pick up.
void ExplainSign() {
  constexpr auto ShownKey = "guides.digSign";
  constexpr float Seconds = 4;
  if (engine::Store::GetInt(ShownKey) || !Manager::Contains<ToastManager>()) return;
  engine::Store::Set(ShownKey, 1);
  Manager::Get<ToastManager>().ShowToast(
      Common::Managers::TranslationsManager::GetText(
          "pets.digs", "Your pet has found something! It digs below the pickaxe."),
      Seconds);
}
}  // namespace

bool ResourceSearch::TryToSearch(const engine::Object& pet) {
  constexpr int Tries = 3;
  const double now = engine::Clock::Time();
  if (now < nextSearchTime_) return false;
  const bool isFirstCall = nextSearchTime_ == 0;
  nextSearchTime_ = now + engine::Random::Range(searchingTimerMin, searchingTimerMax);
  const Player* player = Player::get();
  if (isFirstCall || !player) return false;
  // The spot stays while the player may be on his way to it.
  constexpr float Near = 18;
  if (cell_ && glm::distance(player->Feet(), position_) < Near) return false;
  Forget();
  for (int i = 0; i < Tries && !cell_; ++i) cell_ = FindTopBlock(*player, pet.Position().y);
  if (!cell_) return false;
  position_ = cell_.Position() + engine::Up * 0.5f;
  spawnedSign_ = engine::Instantiate("mobs/dig-sign", pet.Parent());
  if (spawnedSign_) spawnedSign_->SetPosition(position_ + engine::Up * 0.5f);
  shouldGoToResource = true;
  ExplainSign();
  return true;
}

void ResourceSearch::Forget() {
  cell_ = {};
  shouldGoToResource = false;
  engine::Destroy(spawnedSign_);
}
