/*
 * Copies a blueprint into a temporary chunk of its own, connects the blocks there and turns the
 * chunk into a model on a new child object.
 */
#include "crafting/blueprints/blueprint_look.h"

#include "crafting/blueprints/placed_blueprint.h"
#include "voxel/behaviours/auto_connection_voxel_events.h"
#include "voxel/core/engine.h"
#include "voxel/mesh/common_mesh_creator.h"

REGISTER_COMPONENT(BlueprintLook)

using Dunmarl::CommonMeshCreator, Dunmarl::Index;

void BlueprintLook::Show(const Dunmarl::BlueprintData& blueprint) {
  // The blueprint is surrounded by one layer of air, because the mesh has faces only beside air.
  const int side = std::max({blueprint.width, blueprint.height, blueprint.depth}) + 2;
  // The chunk is a cube, so the longest dimension decides: 5 x 9 x 7 blocks give a side of 11,
  // with the blocks in cells 1 to 9 at most.
  Dunmarl::ChunkCells cells({0, 0, 0}, side);
  blueprint.ForEachVoxel([&](std::uint16_t block, int x, int y, int z) {
    if (PlacedBlueprint::IsNeutral(block)) return;
    const int cell = cells.RawIndex(x + 1, y + 1, z + 1);
    cells.SetVoxelSimple(cell, block);
    cells.SetRotation(cell, blueprint.rotationsArray[blueprint.At(x, y, z)]);
  });
  Dunmarl::AutoConnectionVoxelEvents::Connect(cells);
  engine::Object& shown = engine::CreateObject("blocks", &Owner());
  shown.SetLayer(Owner().Layer());
  const BlueprintBox box(blueprint, {0, 0, 0}, 0);
  // The extra -1 makes up for the layer of air, which shifted the blocks by one cell.
  shown.SetLocalPosition((box.low - Index(1, 1, 1)).ToVector3());
  auto* meshes = Dunmarl::Engine::EngineInstance->Owner().Get<CommonMeshCreator>();
  meshes->GenerateLook(cells, shown.Add<engine::Model>(), CommonMeshCreator::Detail::All);
}
