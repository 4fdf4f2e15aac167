#pragma once

#include <deque>

#include "engine/core/template.h"
#include "engine/graphics/mesh.h"

namespace Dunmarl {

/// Plays the debris particles of a destroyed block. The world's scene has one.
class VoxelDestroyedParticles : public engine::Component {
 public:
  /// A template with a ParticleSystem that draws meshes.
  std::shared_ptr<engine::Template> particleTemplate;
  DESCRIBE(VoxelDestroyedParticles, engine::Component, particleTemplate)
  REQUIRED(particleTemplate)

  void Play(engine::vec3 position, std::uint16_t blockId);

 private:
  static constexpr std::size_t MAX_CACHED_MESHES = 5;
  std::shared_ptr<engine::Mesh> GetMeshFor(std::uint16_t blockId);
  static std::shared_ptr<engine::Mesh> CreateMesh(std::uint16_t blockId);

  engine::Ref<engine::Object> effect_;
  std::deque<std::pair<std::uint16_t, std::shared_ptr<engine::Mesh>>> createdMeshesCache_;
};

}  // namespace Dunmarl
