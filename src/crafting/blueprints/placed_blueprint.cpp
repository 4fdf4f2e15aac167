/*
 * Turns a blueprint's position and rotation into a list of world cells, and compares that list
 * with the world to show ghost blocks and replace them by real ones. Arrange makes the list with
 * each state NotLoaded, so Recount must read the world before ShowNext and FindNext have anything
 * to work on. ShowNext turns Missing cells into Shown ones, and Build makes a cell Built. GiveUp
 * and TakeBack arrange the plan anew, which resets the states, so they need another Recount after
 * them.
 */
#include "crafting/blueprints/placed_blueprint.h"

#include <algorithm>

#include "ports/crafting.h"
#include "ports/player_port.h"
#include "voxel/behaviours/auto_connection_voxel_events.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"

using namespace Dunmarl;
using engine::vec3;

VoxelInfo CellAt(Index position) { return Engine::PositionToVoxelInfo(position.ToVector3()); }

bool PlacedBlueprint::Cell::IsFilledBy(std::uint16_t there) const {
  if (there == block) return true;
  if (there == Engine::usefulIDs.dirtBlockID)
    return Engine::GetVoxelType(block).isItSomeKindOfGrass;
  // An ordinary block without a start behaviour has no variants to compare: it fills the cell only
  // if it is the needed block itself.
  if (Engine::Traits[there].ordinary && !Engine::Traits[there].hasStartBehaviour) return false;
  const auto* behaviour = Engine::GetVoxelType(there).Owner().Get<VoxelEvents>();
  const auto* needed = Engine::GetVoxelType(block).Owner().Get<VoxelEvents>();
  // Variants match if their behaviours trace both ids back to the same placed block.
  return behaviour && needed && behaviour->PlacedAs(there) == needed->PlacedAs(block);
}

namespace {
/// Rotates an offset by quarter turns around the vertical axis. After one quarter turn, an offset
/// that pointed forward points to the right.
Index Rotated(Index offset, int quarters) {
  // One turn takes (0, 0, 1) to (1, 0, 0). The mask lets -1 stand for three turns.
  for (int i = 0; i < (quarters & 3); ++i) offset = {offset.z, offset.y, -offset.x};
  return offset;
}

Index SizeOf(const BlueprintData& blueprint) {
  return {blueprint.width, blueprint.height, blueprint.depth};
}
Index MiddleOf(const BlueprintData& blueprint) {
  return {blueprint.width / 2, blueprint.height / 2, blueprint.depth / 2};
}
}  // namespace

// An even size has no middle cell, so the box reaches one cell farther to one side, and the
// rotation decides to which. A width of 4 covers the offsets -2 to 1 along x; after one quarter
// turn they are -1 to 2 along z. Turning swaps which corner is lower, hence the minimum and
// maximum.
BlueprintBox::BlueprintBox(const BlueprintData& blueprint, Index middle, int rotation) {
  const Index first = Index() - MiddleOf(blueprint);
  const Index corner = middle + Rotated(first, rotation);
  const Index opposite = middle + Rotated(first + SizeOf(blueprint) - Index(1, 1, 1), rotation);
  low = {std::min(corner.x, opposite.x), corner.y, std::min(corner.z, opposite.z)};
  high = {std::max(corner.x, opposite.x), opposite.y, std::max(corner.z, opposite.z)};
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
    // The block's own turns and the plan's add up: 3 + 2 = 5, which the mask makes 1.
    const int turn = blueprint_->rotationsArray[blueprint_->At(x, y, z)] + data_.rotation;
    cells_.push_back(
        {center + Rotated(Index(x, y, z) - middle, data_.rotation), block, std::uint8_t(turn & 3)});
  });
  // The binary search needs `givenUp` to be sorted; GiveUp sorts it.
  std::erase_if(cells_, [&](const Cell& cell) {
    return std::ranges::binary_search(data_.givenUp, cell.position);
  });
  // FindNext relies on this order by height. The numbers are filled in afterwards, because erasing
  // and sorting move the cells.
  std::ranges::stable_sort(cells_, {}, [](const Cell& cell) { return cell.position.y; });
  for (std::size_t i = 0; i < cells_.size(); ++i) numbers_[IndexInBox(cells_[i].position)] = int(i);
}

// The position must lie inside the box. In a box of 3 x 2 x 4 cells, the local cell (1, 1, 2) gets
// (1 * 4 + 2) * 3 + 1 = 19.
std::size_t PlacedBlueprint::IndexInBox(Index position) const {
  const Index local = position - low, size = high - low + Index(1, 1, 1);
  return (std::size_t(local.y) * size.z + local.z) * size.x + local.x;
}

// Without the test against the box, a position just past `high.x` would get the index of a cell in
// the next row.
const PlacedBlueprint::Cell* PlacedBlueprint::Find(Index position) const {
  if (position.x < low.x || position.y < low.y || position.z < low.z || position.x > high.x ||
      position.y > high.y || position.z > high.z)
    return nullptr;
  const int number = numbers_[IndexInBox(position)];
  return number < 0 ? nullptr : &cells_[number];
}

bool PlacedBlueprint::IsPlayerIn(const Cell& cell) {
  const auto& traits = Engine::Traits[cell.block];
  // Chairs and other irregular shapes have no solid height. A full block may not even touch the
  // feet of a player who jumps below a ceiling: he would be pushed through the floor.
  const float height = traits.solidHeight > 0 && traits.solidHeight < 1 ? traits.solidHeight : 1.5f;
  // Cells are centred on whole coordinates: the one at x = 5 spans 4.5 to 5.5. A block with a
  // solid height of 0.5 is tested at that height, a full one at 1.5.
  const vec3 corner = cell.position.ToVector3() - 0.5f;
  return traits.collider != Dunmarl::ColliderType::none &&
         PlayerPort::get().StandsIn(engine::Bounds::Between(corner, corner + vec3(1, height, 1)));
}

const PlacedBlueprint::Cell* PlacedBlueprint::FindNext(vec3 position, vec3 eyes,
                                                       float reach) const {
  const Cell *next = nullptr, *occupied = nullptr;
  float shortest = INFINITY;
  for (const Cell& cell : cells_) {
    // The cells are sorted by height, so once one is found, no higher layer can win.
    if (next && cell.position.y > next->position.y) break;
    if (cell.state != Cell::Shown) continue;
    const vec3 there = cell.position.ToVector3();
    const float distance = glm::distance(position, there);
    if (distance >= shortest || glm::distance(eyes, there) > reach) continue;
    // An occupied cell leaves `shortest` and `next` alone, so a free cell that is farther away, or
    // even in a higher layer, is still preferred to it.
    if (IsPlayerIn(cell)) {
      occupied = &cell;
      continue;
    }
    shortest = distance;
    next = &cell;
  }
  return next ? next : occupied;
}

void PlacedBlueprint::Recount() {
  built_ = 0;
  isBegun_ = false;
  for (Cell& cell : cells_) {
    const VoxelInfo place = CellAt(cell.position);
    const std::uint16_t there = place.GetVoxel();
    // The value for an unloaded chunk is sorted out first, so that IsFilledBy never has to look it
    // up as a block.
    cell.state = there == Dunmarl::NotLoaded              ? Cell::NotLoaded
                 : there == Engine::usefulIDs.blueprintID ? Cell::Shown
                 : cell.IsFilledBy(there)                 ? Cell::Built
                                                          : Cell::Missing;
    built_ += cell.state == Cell::Built;
    // A block that matches the plan counts as built, but it makes the plan begun only if IsFree
    // holds for its cell.
    isBegun_ |= cell.state == Cell::Built && IsFree(place);
  }
}

// The nested limits visit just the 25 offsets with |x| + |y| + |z| <= 2. For x = 1 and y = 1,
// nothing is left for z but 0.
bool PlacedBlueprint::IsNearBuilt(const Cell& cell) const {
  constexpr int Reach = REACHABLE_VOXELS_DISTANCE;
  for (int x = -Reach; x <= Reach; ++x)
    for (int left = Reach - std::abs(x), y = -left; y <= left; ++y)
      for (int rest = left - std::abs(y), z = -rest; z <= rest; ++z) {
        const Cell* near = Find(cell.position + Index(x, y, z));
        if (near && near->state == Cell::Built) return true;
      }
  return false;
}

/// If the player has put a chair or a chest where the plan needs another block, lets it drop, so
/// that he gets it back.
static void DropFurniture(const PlacedBlueprint::Cell& needed, const VoxelInfo& there) {
  const std::uint16_t block = there.GetVoxel();
  if (CraftingCatalogue::get().IsBlockCraftable(block) && !needed.IsFilledBy(block))
    Voxel::DestroyBlock(there);
}

// The cell's chunk must be loaded. ShowNext passes only cells that Recount found Missing.
void PlacedBlueprint::Show(Cell& cell) const {
  const VoxelInfo there = CellAt(cell.position);
  DropFurniture(cell, there);
  there.chunk->SetVoxel(there.index, Engine::usefulIDs.blueprintID, true, cell.rotation);
  cell.state = Cell::Shown;
}

void PlacedBlueprint::ShowNext() {
  bool canContinue = false;  // some block can be built next, maybe in a chunk that isn't loaded
  for (Cell& cell : cells_) {
    // A cell shown here isn't Built, so ghosts don't spread from ghost to ghost within one call.
    if (cell.state == Cell::Missing && (cell.position.y == low.y || IsNearBuilt(cell))) Show(cell);
    canContinue |= cell.state == Cell::Shown || cell.state == Cell::NotLoaded;
  }
  // The only missing blocks are those that touch no other block, such as a lamp in the middle of a
  // hall. They are all shown now.
  if (!canContinue)
    for (Cell& cell : cells_)
      if (cell.state == Cell::Missing) Show(cell);
}

bool PlacedBlueprint::Build(const Cell& needed) {
  // The offset from the start of `cells_` leads to the changeable cell, so `needed` must be an
  // element of this plan's own list and not a copy.
  Cell& cell = cells_[&needed - cells_.data()];
  const VoxelInfo there = CellAt(cell.position);
  if (!there || IsPlayerIn(cell)) return false;
  DropFurniture(cell, there);
  Voxel::ChangeBlock(there, cell.block, cell.rotation);
  if (!CraftingCatalogue::get().IsBlockCraftable(cell.block)) MarkAsFree(there);
  const engine::Object& type = Engine::GetVoxelType(cell.block).Owner();
  if (Engine::Traits[cell.block].hasStartBehaviour || type.Get<AutoConnectionVoxelEvents>()) {
    if (auto* behaviour = VoxelEventsInstancesCache::GetInstanceForVoxelId(cell.block))
      behaviour->OnBlockPlace(there);
  } else {
    PlayerPort::get().BlockPlaced();
  }
  // Compared before the state changes, so that building a cell again doesn't count it twice.
  built_ += cell.state != Cell::Built;
  cell.state = Cell::Built;
  return true;
}

// Find knows only the cells that `to` still holds, so cells which that plan gave up itself stay
// here. Arrange rebuilds the list, so pointers from Find or FindNext are invalid afterwards.
void PlacedBlueprint::GiveUp(const PlacedBlueprint& to) {
  for (const Cell& cell : cells_)
    if (to.Find(cell.position)) data_.givenUp.push_back(cell.position);
  std::ranges::sort(data_.givenUp);
  Arrange();
}

void PlacedBlueprint::TakeBack(const PlacedBlueprint& from) {
  // Erasing keeps the rest in order, so no new sort is needed.
  std::erase_if(data_.givenUp, [&](Index position) { return from.Find(position); });
  Arrange();
}
