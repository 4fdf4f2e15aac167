#include "voxel/stream/far_land.h"

#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/graphics/window.h"
#include "voxel/core/engine.h"
#include "voxel/mesh/common_mesh_creator.h"
#include "voxel/store/chunk_data_files.h"

namespace Dunmarl {

REGISTER_COMPONENT(FarLand)

namespace {
/// Up to this distance land is shown with all its cells; up to the second one with cells of twice
/// the size.
constexpr float Reach[] = {0, 80, 176};
/// Work in a frame ends with whichever comes first.
constexpr int ColumnsInAFrame = 8;
constexpr double SecondsInAFrame = 0.004;
/// Distances are counted from the middle of the player's chunk, and he may be in its corner.
constexpr float Slack = 12;

/// Its chunk shows that layer itself.
bool IsNear(Index chunk) {
  Chunk* there = ChunkManager::GetChunkComponent(chunk);
  return there && !there->Fresh && !there->DisableMesh;
}

/// Writes cells into the part of a larger piece that they belong to, each `size`³ of them as one.
void Shrink(const ChunkCells& from, ChunkCells& to, int size) {
  const int side = from.SideLength, parts = side / size;
  const Index corner{(from.ChunkIndex.x - to.ChunkIndex.x * size) * parts,
                     (from.ChunkIndex.y - to.ChunkIndex.y * size) * parts,
                     (from.ChunkIndex.z - to.ChunkIndex.z * size) * parts};
  for (int z = 0; z < parts; ++z)
    for (int y = 0; y < parts; ++y)
      for (int x = 0; x < parts; ++x) {
        // What is on top is seen. Ground never gets lower, so that no gap opens to what is nearer;
        // leaves and the like must fill some of it.
        std::uint16_t ground = 0, other = 0;
        int grounds = 0, others = 0;
        for (int up = size - 1; up >= 0; --up)
          for (int i = 0; i < size * size; ++i) {
            const std::uint16_t id =
                from.GetVoxelSimple(x * size + i % size, y * size + up, z * size + i / size);
            const BlockTraits& traits = Engine::Traits[id];
            if (!id || traits.customMesh) continue;
            const bool solid = traits.transparency == Transparency::solid;
            if (++(solid ? grounds : others) == 1) (solid ? ground : other) = id;
          }
        const bool full = others * 3 >= size * size * size;
        const std::uint16_t id = full && others > grounds ? other : ground;
        to.SetVoxelSimple(corner.x + x, corner.y + y, corner.z + z, id);
      }
}

/// Nobody asks for the triangles of far land, and there are many.
void KeepOnCardAlone(engine::Mesh& mesh) {
  if (!engine::Window::IsOpen()) return;
  mesh.Bind(0);
  mesh.vertices = std::vector<engine::Vertex>();
  for (auto& list : mesh.triangles) list = std::vector<std::uint32_t>();
}
}  // namespace

void FarLand::Changed(Index chunk) {
  auto* land = Engine::EngineInstance ? Engine::EngineInstance->Owner().Get<FarLand>() : nullptr;
  if (!land) return;
  for (int level = 0; level < Levels; ++level) {
    auto found = land->pieces_.find({level, chunk.x >> level, chunk.z >> level});
    if (found != land->pieces_.end()) found->second.stale = true;
  }
  land->next_ = 0;
}

float FarLand::Distance(Place place) const {
  const float wide = float(Engine::ChunkSideLength << place.level);
  const engine::vec2 low = engine::vec2(place.x, place.z) * wide;
  const engine::vec2 eye =
      (engine::vec2(center_->x, center_->z) + 0.5f) * float(Engine::ChunkSideLength);
  return glm::distance(eye, glm::clamp(eye, low, low + wide));
}

void FarLand::Want(Place place) {
  const float distance = Distance(place);
  if (distance > sight_ + Slack) return;
  if (place.level > 0 && distance < Reach[place.level]) {
    for (int i = 0; i < 4; ++i) Want(place.Quarter(i));
    return;
  }
  pieces_[place].wanted = true;
  wanted_.push_back(place);
}

void FarLand::Plan() {
  for (auto& [place, piece] : pieces_) piece.wanted = false;
  wanted_.clear();
  ForEachRoot([this](Place place) { Want(place); });
  std::ranges::sort(wanted_, {}, [this](Place place) { return Distance(place); });
  next_ = 0;
  changed_ = true;
}

template <class Visit>
void FarLand::ForEachRoot(const Visit& visit) const {
  const int top = Levels - 1;
  const int reach = int(sight_ + Slack) / (Engine::ChunkSideLength << top) + 1;
  for (int x = -reach; x <= reach; ++x)
    for (int z = -reach; z <= reach; ++z)
      visit(Place{top, (center_->x >> top) + x, (center_->z >> top) + z});
}

bool FarLand::CanCover(Place place) const {
  if (Distance(place) > sight_ + Slack) return true;
  auto found = pieces_.find(place);
  if (found != pieces_.end() && found->second.ready) return true;
  for (int i = 0; i < 4 && place.level > 0; ++i)
    if (!CanCover(place.Quarter(i))) return false;
  return place.level > 0;
}

void FarLand::Show(Place place) {
  auto found = pieces_.find(place);
  const bool ready = found != pieces_.end() && found->second.ready;
  bool whole = ready;
  if (ready && place.level > 0 && !found->second.wanted) {
    whole = false;
    for (int i = 0; i < 4; ++i) whole |= !CanCover(place.Quarter(i));
  }
  if (whole) {
    found->second.shown = true;
  } else if (place.level > 0) {
    for (int i = 0; i < 4; ++i) Show(place.Quarter(i));
  }
}

void FarLand::ShowPieces() {
  for (auto& [place, piece] : pieces_) piece.shown = false;
  ForEachRoot([this](Place place) { Show(place); });
  std::erase_if(pieces_, [](auto& entry) {
    auto& piece = entry.second;
    for (const auto& layer : piece.layers)
      if (layer && !piece.shown && !piece.wanted)
        engine::Destroy(&layer->Owner());
      else if (layer)
        layer->visible = piece.shown;
    return !piece.shown && !piece.wanted;
  });
}

float FarLand::DistanceToHole() const {
  for (std::size_t i = next_; i < wanted_.size(); ++i) {
    Place place = wanted_[i];
    bool covered = CanCover(place);
    while (!covered && ++place.level < Levels) {
      place = {place.level, place.x >> 1, place.z >> 1};
      auto larger = pieces_.find(place);
      covered = larger != pieces_.end() && larger->second.shown;
    }
    if (!covered) return Distance(wanted_[i]);
  }
  return INFINITY;
}

void FarLand::LetSee() {
  constexpr float Least = 24, StepsASecond = 120;
  engine::Camera* camera = CameraHandle::Main();
  if (!camera) return;
  const float most = std::min(sight_, std::max(hole_ - Slack, Least));
  const float step = StepsASecond * engine::Clock::UnscaledDelta();
  camera->farClip = std::min(most, std::max(camera->farClip, Least) + step);
}

void FarLand::HideBehindChunks() {
  const int reach = Engine::ChunkSpawnDistance + Engine::ChunkDespawnDistance + 1;
  for (int x = -reach; x <= reach; ++x)
    for (int z = -reach; z <= reach; ++z) {
      auto found = pieces_.find({0, center_->x + x, center_->z + z});
      if (found == pieces_.end()) continue;
      auto& piece = found->second;
      for (int y = 0; y < int(piece.layers.size()); ++y)
        if (auto& layer = piece.layers[y])
          layer->visible = piece.shown && !IsNear({center_->x + x, y, center_->z + z});
    }
}

void FarLand::Clear() {
  if (!center_) return;
  for (auto& [place, piece] : pieces_)
    for (const auto& layer : piece.layers)
      if (layer) engine::Destroy(&layer->Owner());
  pieces_.clear();
  wanted_.clear();
  work_.reset();
  center_.reset();
}

void FarLand::OnLateFrame() {
  if (!ChunkManager::Initialized) return Clear();
  if (!player_) player_ = engine::FindFirst<ChunkLoader>();
  if (!player_) return;
  const Index now = Engine::PositionToChunkIndex(player_->Owner().Position());
  if (center_ != now || sight_ != ViewDistance) {
    center_ = now;
    sight_ = ViewDistance;
    Plan();
  }
  const double start = engine::Clock::SinceStart();
  for (int i = 0; i < ColumnsInAFrame && MakeSome(); ++i)
    if (engine::Clock::SinceStart() - start > SecondsInAFrame) break;
  if (std::exchange(changed_, false)) {
    ShowPieces();
    hole_ = DistanceToHole();
  }
  HideBehindChunks();
  LetSee();
}

bool FarLand::NeedsWork(Place place) const {
  const Piece& piece = pieces_.at(place);
  if (!piece.stale) return !piece.ready;
  // Where the player builds, chunks show it. It must be seen from afar before they go.
  return place.level > 0 ||
         Distance(place) > float(Engine::ChunkSpawnDistance * Engine::ChunkSideLength);
}

bool FarLand::MakeSome() {
  if (work_ && !pieces_.contains(work_->place)) work_.reset();
  if (!work_) {
    while (next_ < wanted_.size() && !NeedsWork(wanted_[next_])) ++next_;
    if (next_ == wanted_.size()) return false;
    work_.emplace(wanted_[next_]);
    auto& [place, columns, layers] = *work_;
    for (int y = 0; y < Height >> place.level; ++y)
      layers.push_back(
          std::make_unique<ChunkCells>(Index{place.x, y, place.z}, Engine::ChunkSideLength));
  }
  const auto& place = work_->place;
  const int wide = 1 << place.level, at = work_->columns++;
  AddColumn({place.x * wide + at % wide, 0, place.z * wide + at / wide});
  if (work_->columns == wide * wide) Finish();
  return true;
}

void FarLand::AddColumn(Index column) {
  static ChunkCells made;
  const int level = work_->place.level;
  for (column.y = 0; column.y < Height; ++column.y) {
    ChunkCells& layer = *work_->layers[column.y >> level];
    ChunkCells& cells = level ? made : layer;
    cells.Reset(column, Engine::ChunkSideLength);
    if (Chunk* there = ChunkManager::GetChunkComponent(column)) {
      cells.VoxelData = there->VoxelData;
      cells.VoxelRotation = there->VoxelRotation;
    } else {
      ChunkDataFiles::FillCells(cells);
    }
    // What is only planned can't be seen from afar.
    std::ranges::replace(cells.VoxelData, Engine::usefulIDs.blueprintID, std::uint16_t(0));
    if (level) Shrink(cells, layer, 1 << level);
  }
}

void FarLand::Finish() {
  auto& piece = pieces_[work_->place];
  const float size = float(1 << work_->place.level);
  auto& layers = work_->layers;
  for (std::size_t y = 1; y < layers.size(); ++y) layers[y - 1]->Link(Direction::up, *layers[y]);
  piece.layers.resize(layers.size());
  for (std::size_t y = 0; y < layers.size(); ++y) {
    auto& model = piece.layers[y];
    if (!model) {
      auto& object = engine::CreateObject("Far land", &Owner());
      object.SetLayer(engine::Layer::Terrain);
      object.SetPosition(layers[y]->InWorld(0, 0, 0).ToVector3() * size + (size - 1) / 2);
      object.SetLocalScale(engine::vec3(size));
      model = object.Add<engine::Model>();
    }
    using Detail = CommonMeshCreator::Detail;
    Owner().Get<CommonMeshCreator>()->GenerateLook(
        *layers[y], *model, work_->place.level ? Detail::Coarse : Detail::WithoutSmallThings);
    if (model->mesh->vertices.empty())
      engine::Destroy(&model->Owner());
    else
      KeepOnCardAlone(*model->mesh);
  }
  piece.ready = true;
  piece.stale = false;
  changed_ = true;
  work_.reset();
}

}  // namespace Dunmarl
