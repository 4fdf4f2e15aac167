// Renders the icons of all blocks that aren't cubes, as they look when the player has placed them:
// content/blocks/icons.png, and a content/blocks/icons/<id>.sprite for each icon on it. Run
// build/everyday/tools/build-icons in the game's folder after changing a block or a model. (For
// cubes and plants the game makes icons from their tiles.)
#include <algorithm>
#include <iostream>
#include <map>

#include "engine/core/loop.h"
#include "engine/core/resources.h"
#include "icon-sheet.h"
#include "interactive/seat_voxel_events.h"
#include "voxel/behaviours/auto_connection_voxel_events.h"
#include "voxel/behaviours/one_time_spawner_events.h"
#include "voxel/behaviours/spawn_template.h"
#include "voxel/behaviours/template_spawner_voxel_events.h"
#include "voxel/behaviours/voxel_door_open_close.h"
#include "voxel/types/block_file.h"

using namespace engine;
using Dunmarl::Voxel;

namespace {
constexpr int Side = 96, Columns = 16;

bool NeedsIcon(const Voxel& block) {
  // Blocks that only editions with combat offer have no category, but one of these components.
  const bool offered = block.blockCategory != Voxel::Category::none ||
                       block.Owner().Get<Dunmarl::OneTimeSpawnerEvents>() ||
                       block.Owner().Get<Dunmarl::TemplateSpawnerVoxelEvents>();
  return block.VCustomMesh && !block.isThatFlower && offered &&
         !block.Owner().Get<Dunmarl::VoxelDoorOpenClose>();
}

/// The block's mesh, with the texture coordinates it gets in a chunk.
std::shared_ptr<Mesh> MeshOf(const Voxel& block) {
  auto mesh = std::make_shared<Mesh>();
  mesh->vertices = block.VMesh->vertices;
  mesh->triangles = block.VMesh->triangles;
  if (block.moveUvsByVTexture)
    for (Vertex& vertex : mesh->vertices) vertex.uv = (block.VTexture.at(0) + vertex.uv) / 32.0f;
  mesh->Changed();
  return mesh;
}
}  // namespace

int main() {
  Resources::MountContent();
  if (!IconSheet::OpenWindow()) return 1;
  std::map<int, const Voxel*> blocks;
  auto files = Dunmarl::BlockFile::All();
  for (const auto& file : files)
    for (const Voxel* block : file->Blocks()) blocks[block->index] = block;
  const int count = std::ranges::count_if(blocks, [](auto& b) { return NeedsIcon(*b.second); });
  IconSheet icons("blocks/icons", Side, Columns, count);
  for (auto [id, block] : blocks) {
    if (!NeedsIcon(*block)) continue;
    Object& object = CreateObject(block->VName);
    object.SetAngles({0, Dunmarl::RotationsUtility::MeshRotationToDegrees(block->VRotation), 0});
    // A block that connects to its neighbours, such as a fence, is shown in a connected form.
    auto* family = block->Owner().Get<Dunmarl::AutoConnectionVoxelEvents>();
    auto& model = object.Add<Model>();
    model.mesh = MeshOf(family ? *blocks[family->blockConnectionsID[2]] : *block);
    model.materials = {block->VMaterial};
    auto* spawner = block->Owner().Get<Dunmarl::TemplateSpawnerVoxelEvents>();
    if (spawner && spawner->templateToSpawn) Instantiate(*spawner->templateToSpawn, &object);
    if (auto* train = block->Owner().Get<Dunmarl::SpawnTemplate>(); train && train->trainTemplate)
      Instantiate(*train->trainTemplate, &object);
    auto* vehicle = block->Owner().Get<Dunmarl::OneTimeSpawnerEvents>();
    if (vehicle && vehicle->templateToSpawn) Instantiate(*vehicle->templateToSpawn, &object);
    if (auto* bed = block->Owner().Get<BedVoxelEvents>()) {
      Object& half = CreateObject("other half", &object);
      half.SetLocalPosition({0, 0, -1});
      auto& other = half.Add<Model>();
      other.mesh = MeshOf(*blocks[bed->otherHalf]);
      other.materials = {block->VMaterial};
    }
    icons.Add(object, std::to_string(id));
    DestroyNow(&object);
  }
  if (!icons.Save()) return std::cerr << "the icons can't be written\n", 1;
  std::cout << count << " icons\n";
}
