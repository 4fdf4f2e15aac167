#include "crafting/blueprints/placed_blueprint.h"

#include <algorithm>

#include "ports/crafting.h"
#include "ports/player_port.h"
#include "voxel/behaviours/auto_connection_voxel_events.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"

using namespace Dunmarl;
using engine::vec3;

VoxelInfo CellAt(Index place) { return Engine::PositionToVoxelInfo(place.ToVector3()); }

bool PlacedBlueprint::Cell::IsFilledBy(std::uint16_t there) const {
  if (there == block) return true;
  if (there == Engine::usefulIDs.dirtBlockID)
    return Engine::GetVoxelType(block).isItSomeKindOfGrass;
  if (Engine::Traits[there].ordinary && !Engine::Traits[there].hasStartBehaviour) return false;
  const auto* behaviour = Engine::GetVoxelType(there).Owner().Get<VoxelEvents>();
  const auto* wanted = Engine::GetVoxelType(block).Owner().Get<VoxelEvents>();
  return behaviour && wanted && behaviour->PlacedAs(there) == wanted->PlacedAs(block);
}

namespace {
/// A step around the middle: forward becomes right.
Index Turned(Index step, int quarters) {
  for (int i = 0; i < (quarters & 3); ++i) step = {step.z, step.y, -step.x};
  return step;
}

Index SizeOf(const BlueprintData& blueprint) {
  return {blueprint.width, blueprint.height, blueprint.depth};
}
Index MiddleOf(const BlueprintData& blueprint) {
  return {blueprint.width / 2, blueprint.height / 2, blueprint.depth / 2};
}
}  // namespace

BlueprintBox::BlueprintBox(const BlueprintData& blueprint, Index middle, int rotation) {
  const Index first = Index() - MiddleOf(blueprint);
  const Index one = middle + Turned(first, rotation);
  const Index other = middle + Turned(first + SizeOf(blueprint) - Index(1, 1, 1), rotation);
  low = {std::min(one.x, other.x), one.y, std::min(one.z, other.z)};
  high = {std::max(one.x, other.x), other.y, std::max(one.z, other.z)};
}

PlacedBlueprint::PlacedBlueprint(PlacedBlueprintData data,
                                 std::shared_ptr<const BlueprintData> blueprint)
    : data_(std::move(data)), blueprint_(std::move(blueprint)) {
  Arrange();
}

void PlacedBlueprint::Arrange() {
  const Index middle = MiddleOf(*blueprint_);
  const Index center{engine::RoundToInt(data_.position.x), engine::RoundToInt(data_.position.y),
                     engine::RoundToInt(data_.position.z)};
  const BlueprintBox box(*blueprint_, center, data_.rotation);
  low = box.low;
  high = box.high;
  bounds = engine::Bounds::Between(low.ToVector3() - 0.5f, high.ToVector3() + 0.5f);
  triggerBounds = {bounds.center, bounds.size + 10.0f};

  cells_.clear();
  numbers_.assign(blueprint_->voxelsArray.size(), -1);
  blueprint_->ForEachVoxel([&](std::uint16_t block, int x, int y, int z) {
    if (IsNeutral(block)) return;
    const int turn = blueprint_->rotationsArray[blueprint_->At(x, y, z)] + data_.rotation;
    cells_.push_back(
        {center + Turned(Index(x, y, z) - middle, data_.rotation), block, std::uint8_t(turn & 3)});
  });
  std::erase_if(cells_, [&](const Cell& cell) {
    return std::ranges::binary_search(data_.givenUp, cell.place);
  });
  std::ranges::stable_sort(cells_, {}, [](const Cell& cell) { return cell.place.y; });
  for (std::size_t i = 0; i < cells_.size(); ++i) numbers_[PlaceInBox(cells_[i].place)] = int(i);
}

std::size_t PlacedBlueprint::PlaceInBox(Index place) const {
  const Index at = place - low, size = high - low + Index(1, 1, 1);
  return (std::size_t(at.y) * size.z + at.z) * size.x + at.x;
}

const PlacedBlueprint::Cell* PlacedBlueprint::Find(Index place) const {
  if (place.x < low.x || place.y < low.y || place.z < low.z || place.x > high.x ||
      place.y > high.y || place.z > high.z)
    return nullptr;
  const int number = numbers_[PlaceInBox(place)];
  return number < 0 ? nullptr : &cells_[number];
}

const PlacedBlueprint::Cell* PlacedBlueprint::FindNext(vec3 place, vec3 eyes, float reach) const {
  const Cell* next = nullptr;
  float least = INFINITY;
  for (const Cell& cell : cells_) {
    if (next && cell.place.y > next->place.y) break;
    if (cell.state != Cell::Shown) continue;
    const vec3 there = cell.place.ToVector3();
    const float distance = glm::distance(place, there);
    if (distance >= least || glm::distance(eyes, there) > reach) continue;
    least = distance;
    next = &cell;
  }
  return next;
}

void PlacedBlueprint::Recount() {
  built_ = 0;
  for (Cell& cell : cells_) {
    const std::uint16_t there = CellAt(cell.place).GetVoxel();
    cell.state = there == Dunmarl::NotLoaded              ? Cell::NotLoaded
                 : there == Engine::usefulIDs.blueprintID ? Cell::Shown
                 : cell.IsFilledBy(there)                 ? Cell::Built
                                                          : Cell::Missing;
    built_ += cell.state == Cell::Built;
  }
}

bool PlacedBlueprint::IsNearBuilt(const Cell& cell) const {
  constexpr int Reach = REACHABLE_VOXELS_DISTANCE;
  for (int x = -Reach; x <= Reach; ++x)
    for (int left = Reach - std::abs(x), y = -left; y <= left; ++y)
      for (int rest = left - std::abs(y), z = -rest; z <= rest; ++z) {
        const Cell* near = Find(cell.place + Index(x, y, z));
        if (near && near->state == Cell::Built) return true;
      }
  return false;
}

void PlacedBlueprint::Show(Cell& cell) const {
  const VoxelInfo there = CellAt(cell.place);
  there.chunk->SetVoxel(there.index, Engine::usefulIDs.blueprintID, true, cell.rotation);
  cell.state = Cell::Shown;
}

void PlacedBlueprint::ShowNext() {
  bool goesOn = false;  // here, or where the land isn't loaded yet
  for (Cell& cell : cells_) {
    if (cell.state == Cell::Missing && (cell.place.y == low.y || IsNearBuilt(cell))) Show(cell);
    goesOn |= cell.state == Cell::Shown || cell.state == Cell::NotLoaded;
  }
  // A thing that touches nothing else, such as a lamp in the middle of a hall
  if (!goesOn)
    for (Cell& cell : cells_)
      if (cell.state == Cell::Missing) Show(cell);
}

bool PlacedBlueprint::Build(const Cell& wanted) {
  Cell& cell = cells_[&wanted - cells_.data()];
  const VoxelInfo there = CellAt(cell.place);
  if (!there) return false;
  const float height = Engine::Traits[cell.block].solidHeight;
  const vec3 corner = cell.place.ToVector3() - 0.5f;
  if (height > 0 &&
      PlayerPort::get().StandsIn(engine::Bounds::Between(corner, corner + vec3(1, height, 1))))
    return false;
  Voxel::ChangeBlock(there, cell.block, cell.rotation);
  if (!CraftingCatalogue::get().IsBlockCraftable(cell.block)) MarkAsFree(there);
  const engine::Object& type = Engine::GetVoxelType(cell.block).Owner();
  if (Engine::Traits[cell.block].hasStartBehaviour || type.Get<AutoConnectionVoxelEvents>()) {
    if (auto* behaviour = VoxelEventsInstancesCache::GetInstanceForVoxelId(cell.block))
      behaviour->OnBlockPlace(there);
  } else {
    PlayerPort::get().BlockPlaced();
  }
  built_ += cell.state != Cell::Built;
  cell.state = Cell::Built;
  return true;
}

void PlacedBlueprint::GiveUp(const PlacedBlueprint& to) {
  for (const Cell& cell : cells_)
    if (to.Find(cell.place)) data_.givenUp.push_back(cell.place);
  std::ranges::sort(data_.givenUp);
  Arrange();
}

void PlacedBlueprint::TakeBack(const PlacedBlueprint& from) {
  std::erase_if(data_.givenUp, [&](Index place) { return from.Find(place); });
  Arrange();
}
