#include "voxel/stream/far_land.h"

#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/graphics/hidden.h"
#include "engine/graphics/window.h"
#include "voxel/core/engine.h"
#include "voxel/mesh/common_mesh_creator.h"
#include "voxel/store/chunk_data_files.h"

namespace Dunmarl {

REGISTER_COMPONENT(FarLand)

namespace {
/// Far land consists of square pieces, which are larger and coarser at higher levels. A piece of
/// level n that is nearer than SplitDistance[n] units is split into four pieces of level n - 1.
constexpr float SplitDistance[] = {0, 80, 176};
/// In each frame, the building of far land stops after this many columns or this many seconds.
constexpr int MaxColumnsPerFrame = 8;
constexpr double MaxSecondsPerFrame = 0.004;
/// The largest error of the distances, in units: they are measured from the middle of the player's
/// chunk, but the player may be in its corner.
constexpr float Margin = 12;

[[maybe_unused]] const auto registered = engine::isHidden = &FarLand::Hides;

constexpr Direction Sides[] = {Direction::left, Direction::right, Direction::back,
                               Direction::forward};

/// Whether the chunk is loaded and draws itself.
bool HasOwnMesh(Index index) {
  Chunk* chunk = ChunkManager::GetChunkComponent(index);
  return chunk && !chunk->Fresh && !chunk->DisableMesh;
}

/// Scales a chunk down into its part of a larger piece: each cube of `size`³ cells becomes one
/// cell.
void Shrink(const ChunkCells& from, ChunkCells& to, int size) {
  const int side = from.SideLength, cells = side / size;
  const Index corner{(from.ChunkIndex.x - to.ChunkIndex.x * size) * cells,
                     (from.ChunkIndex.y - to.ChunkIndex.y * size) * cells,
                     (from.ChunkIndex.z - to.ChunkIndex.z * size) * cells};
  for (int z = 0; z < cells; ++z)
    for (int y = 0; y < cells; ++y)
      for (int x = 0; x < cells; ++x) {
        // The topmost block is used, as it is the visible one. One solid block is enough, so that
        // the ground never gets lower than in the finer piece next to it, which would leave a gap.
        // Blocks that aren't solid, such as leaves, must fill a third of the cube.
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

/// Fills `beside`, the neighbour of a piece at one of its sides, where solid ground hides the
/// piece's border cells. `size` is the width of the piece's cells. The rest stays open, so that no
/// gap shows.
void FillBeside(const ChunkCells& piece, Direction side, int size, const SolidGround& ground,
                ChunkCells& beside) {
  beside.Reset(piece.ChunkIndex.GetAdjacentIndex(side), piece.SideLength);
  const int last = piece.SideLength - 1;
  const bool alongZ = side == Direction::left || side == Direction::right;
  const int border = side == Direction::left || side == Direction::back ? 0 : last;
  for (int i = 0; i <= last; ++i) {
    const int x = alongZ ? border : i, z = alongZ ? i : border;
    const int besideX = alongZ ? last - border : i, besideZ = alongZ ? i : last - border;
    const Index corner = beside.InWorld(besideX, 0, besideZ) * size;
    int height = 255;
    for (int cell = 0; cell < size * size; ++cell)
      height = std::min(height, ground.Height(corner.x + cell % size, corner.z + cell / size));
    for (int y = 0; y <= last; ++y) {
      const std::uint16_t id = piece.GetVoxelSimple(x, y, z);
      const bool hidden = corner.y + (y + 1) * size <= height &&
                          Engine::Traits[id].transparency == Transparency::solid;
      beside.SetVoxelSimple(besideX, y, besideZ, hidden ? id : NotLoaded);
    }
  }
}

/// Uploads a mesh to the graphics card and frees its copy in main memory, which nothing reads.
void MoveToGraphicsCard(engine::Mesh& mesh) {
  if (!engine::Window::IsOpen()) return;
  mesh.Bind(0);
  mesh.vertices = std::vector<engine::Vertex>();
  for (auto& list : mesh.triangles) list = std::vector<std::uint32_t>();
}
}  // namespace

FarLand* FarLand::Current() {
  return Engine::EngineInstance ? Engine::EngineInstance->Owner().Get<FarLand>() : nullptr;
}

bool FarLand::Hides(engine::vec3 eye, const engine::Bounds& box) {
  FarLand* land = Current();
  return land && land->ground_.Hides(eye, box);
}

void FarLand::Changed(const ChunkCells& chunk) {
  FarLand* land = Current();
  if (!land) return;
  land->MarkStale(chunk.ChunkIndex);
  // Where the ground got lower, the pieces beside it may show more of their sides.
  if (land->ground_.Read(chunk))
    for (Direction side : Sides) land->MarkStale(chunk.ChunkIndex.GetAdjacentIndex(side));
  land->next_ = 0;
}

void FarLand::MarkStale(Index chunk) {
  for (int level = 0; level < Levels; ++level) {
    auto found = pieces_.find({level, chunk.x >> level, chunk.z >> level});
    if (found != pieces_.end()) found->second.stale = true;
  }
}

float FarLand::Distance(Tile tile) const {
  const float width = float(Engine::ChunkSideLength << tile.level);
  const engine::vec2 low = engine::vec2(tile.x, tile.z) * width;
  const engine::vec2 eye =
      (engine::vec2(center_->x, center_->z) + 0.5f) * float(Engine::ChunkSideLength);
  return glm::distance(eye, glm::clamp(eye, low, low + width));
}

void FarLand::AddWanted(Tile tile) {
  const float distance = Distance(tile);
  if (distance > viewDistance_ + Margin) return;
  if (tile.level > 0 && distance < SplitDistance[tile.level]) {
    for (int i = 0; i < 4; ++i) AddWanted(tile.Quarter(i));
    return;
  }
  pieces_[tile].wanted = true;
  wanted_.push_back(tile);
}

void FarLand::Plan() {
  for (auto& [tile, piece] : pieces_) piece.wanted = false;
  wanted_.clear();
  ForEachRoot([this](Tile tile) { AddWanted(tile); });
  std::ranges::sort(wanted_, {}, [this](Tile tile) { return Distance(tile); });
  next_ = 0;
  changed_ = true;
}

template <class Visit>
void FarLand::ForEachRoot(const Visit& visit) const {
  const int top = Levels - 1;
  const int reach = int(viewDistance_ + Margin) / (Engine::ChunkSideLength << top) + 1;
  for (int x = -reach; x <= reach; ++x)
    for (int z = -reach; z <= reach; ++z)
      visit(Tile{top, (center_->x >> top) + x, (center_->z >> top) + z});
}

bool FarLand::CanCover(Tile tile) const {
  if (Distance(tile) > viewDistance_ + Margin) return true;
  auto found = pieces_.find(tile);
  if (found != pieces_.end() && found->second.ready) return true;
  for (int i = 0; i < 4 && tile.level > 0; ++i)
    if (!CanCover(tile.Quarter(i))) return false;
  return tile.level > 0;
}

void FarLand::Show(Tile tile) {
  auto found = pieces_.find(tile);
  const bool ready = found != pieces_.end() && found->second.ready;
  bool whole = ready;
  if (ready && tile.level > 0 && !found->second.wanted) {
    whole = false;
    for (int i = 0; i < 4; ++i) whole |= !CanCover(tile.Quarter(i));
  }
  if (whole) {
    found->second.shown = true;
  } else if (tile.level > 0) {
    for (int i = 0; i < 4; ++i) Show(tile.Quarter(i));
  }
}

void FarLand::ShowPieces() {
  for (auto& [tile, piece] : pieces_) piece.shown = false;
  ForEachRoot([this](Tile tile) { Show(tile); });
  std::erase_if(pieces_, [](auto& entry) {
    auto& piece = entry.second;
    for (const auto& layer : piece.layers)
      if (layer && !piece.shown && !piece.wanted)
        engine::Destroy(&layer->Owner());
      else if (layer)
        layer->visible = piece.shown;
    return !piece.shown && !piece.wanted;
  });
  float crownDistance = viewDistance_;
  for (const auto& [tile, piece] : pieces_)
    if (piece.shown && tile.level > 0) crownDistance = std::min(crownDistance, Distance(tile));
  ground_.SetCrownDistance(crownDistance);
}

float FarLand::DistanceToHole() const {
  for (std::size_t i = next_; i < wanted_.size(); ++i) {
    Tile tile = wanted_[i];
    bool covered = CanCover(tile);
    while (!covered && ++tile.level < Levels) {
      tile = {tile.level, tile.x >> 1, tile.z >> 1};
      auto larger = pieces_.find(tile);
      covered = larger != pieces_.end() && larger->second.shown;
    }
    if (!covered) return Distance(wanted_[i]);
  }
  return INFINITY;
}

void FarLand::UpdateFarClip() {
  // The camera draws everything up to the distance farClip. It starts at MinFarClip units, and
  // grows by GrowthSpeed units per second up to the end of the finished land.
  constexpr float MinFarClip = 24, GrowthSpeed = 120;
  engine::Camera* camera = CameraHandle::Main();
  if (!camera) return;
  const float maxFarClip = std::min(viewDistance_, std::max(holeDistance_ - Margin, MinFarClip));
  const float step = GrowthSpeed * engine::Clock::UnscaledDelta();
  camera->farClip = std::min(maxFarClip, std::max(camera->farClip, MinFarClip) + step);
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
          layer->visible = piece.shown && !HasOwnMesh({center_->x + x, y, center_->z + z});
    }
}

void FarLand::Clear() {
  if (!center_) return;
  for (auto& [tile, piece] : pieces_)
    for (const auto& layer : piece.layers)
      if (layer) engine::Destroy(&layer->Owner());
  pieces_.clear();
  wanted_.clear();
  work_.reset();
  ground_.Clear();
  center_.reset();
}

void FarLand::OnLateFrame() {
  if (!ChunkManager::Initialized) return Clear();
  if (!player_) player_ = engine::FindFirst<ChunkLoader>();
  if (!player_) return;
  const Index now = Engine::PositionToChunkIndex(player_->Owner().Position());
  if (center_ != now || viewDistance_ != ViewDistance) {
    center_ = now;
    viewDistance_ = ViewDistance;
    ground_.MoveTo(now);
    Plan();
  }
  const double start = engine::Clock::SinceStart();
  for (int i = 0; i < MaxColumnsPerFrame && BuildNextColumn(); ++i)
    if (engine::Clock::SinceStart() - start > MaxSecondsPerFrame) break;
  if (std::exchange(changed_, false)) {
    ShowPieces();
    holeDistance_ = DistanceToHole();
  }
  HideBehindChunks();
  UpdateFarClip();
}

bool FarLand::NeedsWork(Tile tile) const {
  const Piece& piece = pieces_.at(tile);
  if (!piece.stale) return !piece.ready;
  // Loaded chunks cover the smallest pieces near the player. If such a piece is outdated, it is
  // rebuilt only when the player moves away, before the chunks are unloaded.
  return tile.level > 0 ||
         Distance(tile) > float(Engine::ChunkSpawnDistance * Engine::ChunkSideLength);
}

bool FarLand::BuildNextColumn() {
  if (work_ && !pieces_.contains(work_->tile)) work_.reset();
  if (!work_) {
    while (next_ < wanted_.size() && !NeedsWork(wanted_[next_])) ++next_;
    if (next_ == wanted_.size()) return false;
    work_.emplace(wanted_[next_]);
    auto& [tile, columns, layers] = *work_;
    for (int y = 0; y < Height >> tile.level; ++y)
      layers.push_back(
          std::make_unique<ChunkCells>(Index{tile.x, y, tile.z}, Engine::ChunkSideLength));
  }
  const auto& tile = work_->tile;
  const int width = 1 << tile.level, at = work_->columns++;
  AddColumn({tile.x * width + at % width, 0, tile.z * width + at / width});
  if (work_->columns == width * width) Finish();
  return true;
}

void FarLand::AddColumn(Index column) {
  static ChunkCells fullSize;
  const int level = work_->tile.level;
  for (column.y = 0; column.y < Height; ++column.y) {
    ChunkCells& layer = *work_->layers[column.y >> level];
    ChunkCells& cells = level ? fullSize : layer;
    cells.Reset(column, Engine::ChunkSideLength);
    if (Chunk* loaded = ChunkManager::GetChunkComponent(column)) {
      cells.VoxelData = loaded->VoxelData;
      cells.VoxelRotation = loaded->VoxelRotation;
    } else {
      ChunkDataFiles::FillCells(cells);
    }
    // The missing blocks of blueprints aren't shown in far land.
    std::ranges::replace(cells.VoxelData, Engine::usefulIDs.blueprintID, std::uint16_t(0));
    ground_.Read(cells);
    if (level) Shrink(cells, layer, 1 << level);
  }
}

void FarLand::Finish() {
  auto& piece = pieces_[work_->tile];
  const float size = float(1 << work_->tile.level);
  auto& layers = work_->layers;
  for (std::size_t y = 1; y < layers.size(); ++y) layers[y - 1]->Link(Direction::up, *layers[y]);
  piece.layers.resize(layers.size());
  static ChunkCells beside[std::size(Sides)];
  for (std::size_t y = 0; y < layers.size(); ++y) {
    for (std::size_t i = 0; i < std::size(Sides); ++i) {
      FillBeside(*layers[y], Sides[i], int(size), ground_, beside[i]);
      layers[y]->Link(Sides[i], beside[i]);
    }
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
        *layers[y], *model, work_->tile.level ? Detail::Coarse : Detail::WithoutSmallThings);
    if (model->mesh->vertices.empty())
      engine::Destroy(&model->Owner());
    else
      MoveToGraphicsCard(*model->mesh);
    for (ChunkCells& neighbor : beside) neighbor.Unlink();
  }
  piece.ready = true;
  piece.stale = false;
  changed_ = true;
  work_.reset();
}

}  // namespace Dunmarl
