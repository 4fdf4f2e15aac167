/*
 * Shows a burst of debris with a single particle object, which is created on first use and then
 * moved and restarted for later blocks. A block outside the camera's area or with a custom mesh is
 * skipped before anything is created. The quads come from a small cache that is filled on demand.
 */
#include "voxel/behaviours/voxel_destroyed_particles.h"

#include "common/scene/camera_handle.h"
#include "engine/graphics/particles.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(VoxelDestroyedParticles)

void VoxelDestroyedParticles::Play(engine::vec3 position, std::uint16_t blockId) {
  const Voxel& type = Engine::GetVoxelType(blockId);
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera || !particleTemplate || type.VCustomMesh) return;
  engine::vec3 pixel = camera->ToScreen(position);
  engine::vec4 area = camera->PixelArea();
  if (pixel.z < 0 || pixel.x < area.x || pixel.x > area.x + area.z || pixel.y < area.y ||
      pixel.y > area.y + area.w)
    return;
  if (!effect_) effect_ = engine::Instantiate(*particleTemplate, &Owner());
  effect_->SetPosition(position);
  effect_->SetRotation(camera->Owner().Rotation());
  auto* particles = effect_->Get<engine::ParticleSystem>();
  particles->materials = {type.VMaterial};
  particles->meshes = {GetMeshFor(blockId)};
  particles->Restart();
}

std::shared_ptr<engine::Mesh> VoxelDestroyedParticles::GetMeshFor(std::uint16_t blockId) {
  for (const auto& [id, mesh] : createdMeshesCache_)
    if (id == blockId) return mesh;
  // The entry that was added first makes room, even if it was used recently, since a hit doesn't
  // reorder the queue.
  if (createdMeshesCache_.size() == MAX_CACHED_MESHES) createdMeshesCache_.pop_front();
  return createdMeshesCache_.emplace_back(blockId, CreateMesh(blockId)).second;
}

std::shared_ptr<engine::Mesh> VoxelDestroyedParticles::CreateMesh(std::uint16_t blockId) {
  engine::vec2 tile = Engine::GetTextureOffset(blockId, Facing::forward);
  // The padding moves each edge inwards: for tile 2 with padding 0.1 and unit 0.25, the texture
  // runs from 0.525 to 0.725 instead of 0.5 to 0.75.
  engine::vec2 low = (tile + Engine::TexturePadding) * Engine::TextureUnit;
  engine::vec2 high = (tile + 1.0f - Engine::TexturePadding) * Engine::TextureUnit;
  auto mesh = std::make_shared<engine::Mesh>();
  mesh->AddQuad({-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}, low, high);
  mesh->Changed();
  return mesh;
}

}  // namespace Dunmarl
