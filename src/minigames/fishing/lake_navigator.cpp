#include "minigames/fishing/lake_navigator.h"

#include <unordered_set>

#include "engine/core/clock.h"
#include "minigames/fishing/fishing_manager.h"
#include "player/player.h"
#include "voxel/core/engine.h"
#include "voxel/stream/chunk_manager.h"

REGISTER_COMPONENT(LakeNavigator)

using Dunmarl::Chunk, Dunmarl::ChunkManager, Dunmarl::Direction;
using engine::vec3;

namespace {
// Water that is closer than this to a known lake counts as a part of it, in units.
constexpr float LakeSpacing = 64;

vec3 MiddleOf(const Chunk& chunk) {
  const int half = chunk.SideLength / 2;
  return chunk.VoxelIndexToPosition(half, half, half);
}
float Distance(vec3 a, vec3 b) { return glm::distance(engine::vec2(a.x, a.z), {b.x, b.z}); }
}  // namespace

void LakeNavigator::OnCreated() {
  auto noteChange = [this](Chunk& chunk) { changed_ |= chunk.hasWater; };
  ChunkManager::ChunkSpawned.Add(*this, noteChange);
  ChunkManager::ChunkDespawned.Add(*this, noteChange);
}

void LakeNavigator::OnFrame() {
  if (engine::Clock::Time() < nextSearch_) return;
  nextSearch_ = engine::Clock::Time() + 1;
  if (std::exchange(changed_, false)) Search();
  ShowSigns();
}

std::vector<LakeNavigator::Waters> LakeNavigator::FindLakes() {
  // Water of at most this many chunks is a pond, not a lake.
  constexpr std::size_t MaxPondSize = 2;
  std::vector<Waters> lakes;
  std::unordered_set<const Chunk*> visited;
  for (const auto& [index, first] : ChunkManager::Chunks) {
    if (!first->hasWater || !visited.insert(first).second) continue;
    Waters lake{first};
    for (std::size_t next = 0; next < lake.size(); ++next)
      for (const auto side :
           {Direction::left, Direction::right, Direction::back, Direction::forward})
        if (const Chunk* chunk = lake[next]->Neighbor(side); chunk && chunk->hasWater &&
                                                             lake[next]->WaterCollides(*chunk) &&
                                                             visited.insert(chunk).second)
          lake.push_back(chunk);
    if (lake.size() > MaxPondSize) lakes.push_back(std::move(lake));
  }
  return lakes;
}

/// Returns the known lake whose stored position is in one of these chunks, or else one close to
/// `near`, or null.
const LakeNavigator::Lake* LakeNavigator::Find(const Waters& waters, vec3 near) const {
  const Lake* best = nullptr;
  float nearest = INFINITY;
  for (const Lake& lake : *lakes_) {
    const bool isInside =
        std::ranges::count(waters, Dunmarl::Engine::PositionToChunk(lake.position));
    const float distance = Distance(lake.position, near) + (isInside ? 0 : LakeSpacing);
    if (distance < nearest && (isInside || distance <= 2 * LakeSpacing))
      best = &lake, nearest = distance;
  }
  return best;
}

void LakeNavigator::Search() {
  for (const Waters& waters : FindLakes()) {
    vec3 middle(0);
    for (const Chunk* chunk : waters) middle += MiddleOf(*chunk) / float(waters.size());
    if (Find(waters, middle)) continue;
    // The middle of a curved lake can be on land, so the closest of its chunks is stored.
    const Chunk* closest = *std::ranges::min_element(
        waters, {}, [&](const Chunk* chunk) { return Distance(MiddleOf(*chunk), middle); });
    lakes_->push_back({MiddleOf(*closest), engine::Random::Range(0, FishTable::Waters)});
    lakes_.Save();
  }
}

int LakeNavigator::GetCurrentLakeBatch(vec3 water) {
  Search();
  const Chunk* here = Dunmarl::Engine::PositionToChunk(water - engine::Up * 0.5f);
  for (const Waters& waters : FindLakes())
    if (std::ranges::count(waters, here))
      if (const Lake* lake = Find(waters, water)) currentLakeBatch_ = lake->batch;
  return currentLakeBatch_;
}

void LakeNavigator::ShowSigns() {
  // The sign that marks a lake floats this many units above the lake's stored position.
  constexpr float SignHeight = 11.5f;
  const Player* player = Player::get();
  const auto& game = Common::Managers::Manager::Get<FishingManager>();
  if (!player || !game.HasCollection() || !game.isTutorialFinished()) return;
  signs_.resize(lakes_->size());
  for (std::size_t i = 0; i < signs_.size(); ++i) {
    const vec3 position = (*lakes_)[i].position;
    const bool far = Distance(position, player->Owner().Position()) > LakeSpacing;
    if (far && !signs_[i]) {
      signs_[i] = engine::Instantiate(*navigationPointTemplate, &Owner());
      signs_[i]->SetPosition(position + engine::Up * SignHeight);
    }
    if (signs_[i]) signs_[i]->SetActive(far);
  }
}
