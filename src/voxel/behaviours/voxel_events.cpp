/*
 * Carries out what a player's click does to a block: it places or digs through Voxel, and the
 * callbacks then deal with the grass below, a flower above, the particles and the loot. Two
 * helpers create objects with different lifetimes, one set under the chunk and the other beside
 * it. A cache hands out one shared behaviour per block type, made on the first request from the
 * component in the type's record.
 */
#include "voxel/behaviours/voxel_events.h"

#include "common/core/copy_components.h"
#include "ports/drops.h"
#include "ports/made_from_block.h"
#include "ports/on_cell.h"
#include "ports/pets.h"
#include "ports/placed_objects.h"
#include "ports/player_port.h"
#include "voxel/behaviours/voxel_destroyed_particles.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"

namespace Dunmarl {

REGISTER_COMPONENT(VoxelEvents)
REGISTER_COMPONENT(DefaultVoxelEvents)

engine::Object& VoxelEvents::Attach(const engine::Template& original, const VoxelInfo& cell) {
  engine::Object& object = engine::Instantiate(original.Prototype(), cell.Position(),
                                               engine::NoTurn, &cell.chunk->Owner());
  // The components get their cell only after Instantiate has returned, so what depends on the cell
  // belongs in SetCell or later.
  for (OnCell* component : object.GetAllInChildren<OnCell>()) component->SetCell(cell);
  return object;
}

engine::Object& VoxelEvents::SpawnInWorld(const engine::Template& original, const VoxelInfo& cell,
                                          engine::vec3 position, engine::quat rotation,
                                          std::uint16_t block) {
  // The parent is the chunk's parent, so the object isn't destroyed along with the chunk's own
  // children.
  engine::Object& object =
      engine::Instantiate(original.Prototype(), position, rotation, cell.chunk->Owner().Parent());
  for (auto* component : object.GetAllInChildren<MadeFromBlock>())
    component->InitAfterSpawnByPlayer(block);
  PlacedObjects::get().RegisterTransform(object);
  return object;
}

bool DefaultVoxelEvents::OnMouseDown(int mouseButton, const VoxelInfo& cell) {
  // A flower gives up its own cell to the new block; other blocks get it in the adjacent cell.
  if (mouseButton == AddButton)
    return Voxel::PlaceBlock(cell.GetVoxelType().isThatFlower ? cell : cell.Adjacent(),
                             ExampleInventory::HeldBlock);
  if (mouseButton != DigButton || !cell) return false;
  Voxel::DestroyBlock(cell);
  return true;
}

bool DefaultVoxelEvents::OnBlockPlace(const VoxelInfo& cell) {
  VoxelInfo below = cell.Next(Direction::down);
  // Only a solid block smothers the grass.
  if (cell.GetVoxelType().VTransparency == Transparency::solid &&
      below.GetVoxelType().isItSomeKindOfGrass)
    Voxel::ChangeBlock(below, Engine::usefulIDs.dirtBlockID, 0);
  PlayerPort::get().BlockPlaced();
  return true;
}

void DefaultVoxelEvents::OnBlockDestroy(const VoxelInfo& cell) {
  if (auto* particles = engine::FindFirst<VoxelDestroyedParticles>())
    particles->Play(cell.Position(), cell.GetVoxel());
  VoxelInfo above = cell.Next(Direction::up);
  if (above.GetVoxelType().isThatFlower) Voxel::DestroyBlock(above);
  Spawn(cell, GetSpawnPosition(cell.Position()));
}

engine::vec3 DefaultVoxelEvents::GetSpawnPosition(engine::vec3 position) {
  using engine::Random::Range;
  // Loot for a block at (5, 2, 5) appears at height 3, with x and z between 4 and 6.
  return position + engine::vec3(Range(-DROP_RANGE, DROP_RANGE), 1, Range(-DROP_RANGE, DROP_RANGE));
}

void DefaultVoxelEvents::Spawn(const VoxelInfo& cell, engine::vec3 lootPosition) {
  // A pet that is dug up replaces the loot.
  if (cell && Pets::get().DigUp(cell, lootPosition)) return;
  if (!IsFree(cell)) Drops::get().Spawn(cell.GetVoxel(), lootPosition);
}

void DefaultVoxelEvents::OnBlockRotate(const VoxelInfo& cell) {
  Voxel::ChangeBlock(cell, cell.GetVoxel(), (cell.GetVoxelRotation() + 1) % 4);
}

VoxelEvents* VoxelEventsInstancesCache::GetInstanceForVoxelId(std::uint16_t voxelId) {
  // The instances outlast the loaded world. They are never destroyed, because some of them have
  // routines that are still waiting.
  static std::vector<engine::Ref<VoxelEvents>> instances;
  static engine::Ref<engine::Object> home;
  if (voxelId >= instances.size()) instances.resize(voxelId + std::size_t(1));
  auto& instance = instances[voxelId];
  if (instance) return instance;
  auto* original = Engine::GetVoxelType(voxelId).Owner().Get<VoxelEvents>();
  // The missing behaviour isn't remembered, so the next request looks it up again.
  if (!original) return nullptr;
  if (!home) home = engine::CreateObject("Block behaviours");
  // The new component gets the original's actual type, so that its overrides are kept, and then
  // the original's field values.
  instance = static_cast<VoxelEvents&>(home->Add(original->GetType()));
  Common::Utils::CopyComponents::CopyFields(*original, *instance);
  return instance;
}

}  // namespace Dunmarl
