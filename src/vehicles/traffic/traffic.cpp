// Spawns cars on the streets around the player. They are not stored.
#include <map>

#include "common/scene/camera_handle.h"
#include "player/player.h"
#include "vehicles/traffic/car_mob.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::Chunk, Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;

/// A component of the world's scene; the cars are its children. A car spawns where the player
/// doesn't see it, and despawns with the chunk that it is in.
class Traffic : public engine::Component {
 public:
  struct Kind {
    std::shared_ptr<engine::Template> vehicle;
    int block = 0;  // the id of the block that the player gets for digging the car up
    float weight = 1;
    DESCRIBE(Kind, void, vehicle, block, weight)
    REQUIRED(vehicle)
  };
  std::vector<Kind> kinds;
  int most = 8;  // the maximum number of cars
  std::shared_ptr<engine::Sound> horn;
  DESCRIBE(Traffic, engine::Component, kinds, most, horn)

  void OnCreated() override {
    using Dunmarl::ChunkManager;
    ChunkManager::ChunkSpawned.Add(*this, [this](Chunk& chunk) { FindStreet(chunk); });
    ChunkManager::ChunkDespawned.Add(*this, [this](Chunk& chunk) { RemoveCars(chunk); });
  }
  void OnStart() override { StartRoutine(SpawnCars()); }

 private:
  /// Remembers a random road cell of the chunk, if it has enough of them, for cars to spawn at.
  void FindStreet(const Chunk& chunk) {
    const auto street = std::ranges::find(chunk.VoxelData, Engine::usefulIDs.roadBlockID);
    if (street == chunk.VoxelData.end()) return;
    const int side = chunk.SideLength;
    std::vector<Index> cells;
    for (int z = 0; z < side; ++z)
      for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
          if (chunk.GetVoxelSimple(x, y, z) == Engine::usefulIDs.roadBlockID)
            cells.push_back(chunk.InWorld(x, y, z));
    if (std::ssize(cells) >= side)
      streets_[chunk.ChunkIndex] = cells[engine::Random::Range(0, int(cells.size()))];
  }

  void RemoveCars(const Chunk& chunk) {
    streets_.erase(chunk.ChunkIndex);
    for (const auto& car : Cars())
      if (Engine::PositionToChunkIndex(car->navigator().position()) == chunk.ChunkIndex)
        engine::Destroy(&car->Owner());
  }

  const std::vector<engine::Ref<CarMob>>& Cars() {
    std::erase(cars_, nullptr);
    return cars_;
  }

  engine::Routine SpawnCars() {
    constexpr float Interval = 0.7f;  // seconds between two attempts to spawn a car
    // There is at most one car for this many chunks with a street.
    constexpr int ChunksPerCar = 2;
    for (;; co_await engine::Seconds(Interval)) {
      const int enough = std::min(most, (int(streets_.size()) + 1) / ChunksPerCar);
      if (std::ssize(Cars()) >= enough || kinds.empty() || !Player::get()) continue;
      auto street = streets_.begin();
      std::advance(street, engine::Random::Range(0, int(streets_.size())));
      if (IsHidden(street->second.ToVector3())) SpawnCar(street->second);
    }
  }

  /// Whether a car could spawn at the position without the player seeing it, and away from other
  /// cars.
  bool IsHidden(vec3 position) {
    // Units: cars spawn at least MinDistance from the player and MinSpacing from other cars. Beyond
    // FarDistance, they may also spawn where the player looks.
    constexpr float MinDistance = 14, FarDistance = 42, MinSpacing = 9;
    for (const auto& car : Cars())
      if (glm::distance(car->navigator().position(), position) < MinSpacing) return false;
    const float distance = glm::distance(Player::get()->Feet(), position);
    const auto* camera = CameraHandle::Main();
    if (distance < MinDistance || !camera) return false;
    const vec3 direction = engine::Normalized(position - camera->Owner().Position());
    return distance > FarDistance || glm::dot(camera->Owner().Forward(), direction) < 0.3f;
  }

  void SpawnCar(Index street) {
    float sum = 0;
    for (const Kind& kind : kinds) sum += kind.weight;
    float random = engine::Random::Value() * sum;
    const auto chosen =
        std::ranges::find_if(kinds, [&](const Kind& kind) { return (random -= kind.weight) < 0; });
    if (chosen == kinds.end()) return;
    engine::Object& vehicle = engine::Instantiate(*chosen->vehicle, &Owner());
    auto& driver = vehicle.Add<CarMob>();
    driver.horn = horn;
    driver.sleepy = engine::Random::Range(0.0f, 6.0f);
    driver.vehicleSpeed *= engine::Random::Range(0.85f, 1.1f);
    if (driver.Begin(street, std::uint16_t(chosen->block)))
      cars_.emplace_back(driver);
    else
      engine::Destroy(&vehicle);
  }

  std::map<Index, Index> streets_;  // a road cell for each chunk index
  std::vector<engine::Ref<CarMob>> cars_;
};
REGISTER_COMPONENT(Traffic)
}  // namespace
