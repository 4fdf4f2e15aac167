// Cars on the streets around the player. They are made when he comes, and nothing of them is
// stored.
#include <map>

#include "common/scene/camera_handle.h"
#include "player/player.h"
#include "vehicles/traffic/car_mob.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::Chunk, Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;

/// In the world's scene, with all its cars below it. A car comes where nobody looks; it goes with
/// the land below it.
class Traffic : public engine::Component {
 public:
  struct Kind {
    std::shared_ptr<engine::Template> vehicle;
    int block = 0;  // that the player gets if he digs one up
    float weight = 1;
    DESCRIBE(Kind, void, vehicle, block, weight)
    REQUIRED(vehicle)
  };
  std::vector<Kind> kinds;
  int most = 8;  // cars
  std::shared_ptr<engine::Sound> horn;
  DESCRIBE(Traffic, engine::Component, kinds, most, horn)

  void OnCreated() override {
    using Dunmarl::ChunkManager;
    ChunkManager::ChunkSpawned.Add(*this, [this](Chunk& chunk) { FindStreet(chunk); });
    ChunkManager::ChunkDespawned.Add(*this, [this](Chunk& chunk) { Leave(chunk); });
  }
  void OnStart() override { StartRoutine(ComeAndGo()); }

 private:
  /// Where a street is, one place for each chunk.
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

  void Leave(const Chunk& chunk) {
    streets_.erase(chunk.ChunkIndex);
    for (const auto& car : Cars())
      if (Engine::PositionToChunkIndex(car->way().place()) == chunk.ChunkIndex)
        engine::Destroy(&car->Owner());
  }

  const std::vector<engine::Ref<CarMob>>& Cars() {
    std::erase(cars_, nullptr);
    return cars_;
  }

  engine::Routine ComeAndGo() {
    constexpr float Interval = 0.7f;
    constexpr int StreetForOne = 2;  // chunks
    for (;; co_await engine::Seconds(Interval)) {
      const int enough = std::min(most, (int(streets_.size()) + 1) / StreetForOne);
      if (std::ssize(Cars()) >= enough || kinds.empty() || !Player::get()) continue;
      auto street = streets_.begin();
      std::advance(street, engine::Random::Range(0, int(streets_.size())));
      if (IsHidden(street->second.ToVector3())) Bring(street->second);
    }
  }

  /// From the player, who must not see a car come out of nothing.
  bool IsHidden(vec3 place) {
    constexpr float Near = 14, Far = 42, Between = 9;
    for (const auto& car : Cars())
      if (glm::distance(car->way().place(), place) < Between) return false;
    const float away = glm::distance(Player::get()->Feet(), place);
    const auto* eyes = CameraHandle::Main();
    if (away < Near || !eyes) return false;
    const vec3 way = engine::Normalized(place - eyes->Owner().Position());
    return away > Far || glm::dot(eyes->Owner().Forward(), way) < 0.3f;
  }

  void Bring(Index street) {
    float sum = 0;
    for (const Kind& kind : kinds) sum += kind.weight;
    float luck = engine::Random::Value() * sum;
    const auto kind =
        std::ranges::find_if(kinds, [&](const Kind& one) { return (luck -= one.weight) < 0; });
    if (kind == kinds.end()) return;
    engine::Object& vehicle = engine::Instantiate(*kind->vehicle, &Owner());
    auto& driver = vehicle.Add<CarMob>();
    driver.horn = horn;
    driver.sleepy = engine::Random::Range(0.0f, 6.0f);
    driver.vehicleSpeed *= engine::Random::Range(0.85f, 1.1f);
    if (driver.Begin(street, std::uint16_t(kind->block)))
      cars_.emplace_back(driver);
    else
      engine::Destroy(&vehicle);
  }

  std::map<Index, Index> streets_;  // a cell, by its chunk
  std::vector<engine::Ref<CarMob>> cars_;
};
REGISTER_COMPONENT(Traffic)
}  // namespace
