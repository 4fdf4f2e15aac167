// Draws the icons of blocks that are no cubes, as they look to a player who just placed them: all
// on one picture, content/blocks/icons.png, from which content/blocks/icons/<id>.sprite are cut.
// Run build/everyday/tools/build-icons in the game's folder after changing a block or a model.
// (Cubes and plants get their icons from their tiles, in the game.)
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>

#include "engine/core/loop.h"
#include "engine/core/resources.h"
#include "engine/graphics/air.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/window.h"
#include "voxel/behaviours/auto_connection_voxel_events.h"
#include "voxel/behaviours/template_spawner_voxel_events.h"
#include "voxel/behaviours/voxel_door_open_close.h"
#include "voxel/types/block_file.h"

using namespace engine;
using Dunmarl::Voxel;

namespace {
constexpr int Side = 96, Columns = 16;
constexpr int Finer = 8;  // drawn so much larger, so that the edges get smooth

bool NeedsIcon(const Voxel& block) {
  return block.VCustomMesh && !block.isThatFlower && block.blockCategory != Voxel::Category::none &&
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

/// Draws it small into a place of another picture, counted from the lower left.
void AddSmaller(const Texture& large, Texture& all, int left, int bottom) {
  for (int y = 0; y < Side; ++y)
    for (int x = 0; x < Side; ++x) {
      vec4 sum(0);
      for (int i = 0; i < Finer * Finer; ++i) {
        Pixel p = large.Get(x * Finer + i % Finer, y * Finer + i / Finer);
        sum += vec4(p.r * p.a, p.g * p.a, p.b * p.a, p.a);
      }
      vec3 color = vec3(sum) / std::max(sum.a, 1.0f);
      all.Set(left + x, bottom + y,
              {std::uint8_t(color.r), std::uint8_t(color.g), std::uint8_t(color.b),
               std::uint8_t(sum.a / (Finer * Finer))});
    }
}
}  // namespace

int main() {
  const std::string picture = "content/blocks/icons", folder = picture + "/";
  Resources::MountContent();
  if (!Window::Open("icons", Side * Finer, Side * Finer, true)) return 1;

  Camera& camera = CreateObject("camera").Add<Camera>();
  camera.clear = Camera::Clear::Color;
  camera.background = {0, 0, 0, 0};
  camera.target = Target::Create(Side * Finer, Side * Finer);
  camera.Owner().SetAngles({28, 35, 0});
  Light& sun = CreateObject("sun").Add<Light>();
  sun.kind = Light::Kind::Sun;
  sun.intensity = 0.6f;
  sun.Owner().SetAngles({50, 10, 0});

  std::map<int, const Voxel*> blocks;
  auto files = LoadAll<Dunmarl::BlockFile>("blocks");
  for (const auto& file : files)
    for (const Voxel* block : file->Blocks()) blocks[block->index] = block;
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);

  const int count = std::ranges::count_if(blocks, [](auto& b) { return NeedsIcon(*b.second); });
  Texture all(Columns * Side, (count + Columns - 1) / Columns * Side, {0, 0, 0, 0});
  int number = 0;
  for (auto [id, block] : blocks) {
    if (!NeedsIcon(*block)) continue;
    Object& shown = CreateObject(block->VName);
    shown.SetAngles({0, Dunmarl::RotationsUtility::MeshRotationToDegrees(block->VRotation), 0});
    // One of a family alone says little.
    auto* family = block->Owner().Get<Dunmarl::AutoConnectionVoxelEvents>();
    auto& model = shown.Add<Model>();
    model.mesh = MeshOf(family ? *blocks[family->blockConnectionsID[2]] : *block);
    model.materials = {block->VMaterial};
    auto* spawner = block->Owner().Get<Dunmarl::TemplateSpawnerVoxelEvents>();
    if (spawner && spawner->templateToSpawn) Instantiate(*spawner->templateToSpawn, &shown);

    vec3 low(1e9f), high(-1e9f);  // as the camera sees it
    for (const Model* part : shown.GetAllInChildren<Model>())
      for (const Vertex& vertex : part->mesh->vertices) {
        vec3 seen = camera.Owner().ToLocal(part->Owner().ToWorld(vertex.position));
        low = glm::min(low, seen);
        high = glm::max(high, seen);
      }
    camera.orthographicSize = std::max(high.x - low.x, high.y - low.y) * 0.52f;
    vec2 center = (vec2(low) + vec2(high)) * 0.5f;
    camera.Owner().SetPosition(camera.Owner().ToWorld({center, low.z - 1}));
    camera.DrawNow();
    const int left = number % Columns * Side, bottom = number / Columns * Side;
    AddSmaller(*camera.target->Read(), all, left, bottom);
    std::ofstream(folder + std::to_string(id) + ".sprite")
        << "<Sprite texture=\"blocks/icons\" rectangle=\"" << left << ' ' << bottom << ' ' << Side
        << ' ' << Side << "\" smooth=\"true\"/>\n";
    DestroyNow(&shown);
    ++number;
  }
  std::ofstream out(picture + ".png", std::ios::binary);
  out << all.ToPng();
  if (!out.flush()) return std::cerr << picture << ".png can't be written\n", 1;
  std::cout << count << " icons\n";
}
