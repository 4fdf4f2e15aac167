#include "engine/graphics/renderer.h"

namespace engine {

REGISTER_COMPONENT(Model)

Material& Renderer::OwnMaterial(int index) {
  auto place = static_cast<std::size_t>(std::max(index, 0));
  if (materials.size() <= place) materials.resize(place + 1);
  if (own_.size() <= place) own_.resize(place + 1);
  auto& material = materials[place];
  if (!material || own_[place] != material.get()) {
    material = material ? std::make_shared<Material>(*material) : std::make_shared<Material>();
    own_[place] = material.get();
  }
  return *material;
}

Bounds Model::WorldBounds() const {
  return mesh ? mesh->GetBounds().Moved(Owner().Matrix()) : Bounds{};
}

void Model::Draw(const Camera&, DrawList& list) {
  static const Material plain;
  for (int i = 0; i < static_cast<int>(mesh->triangles.size()); ++i) {
    const Material* material = mesh->material.get();
    if (!materials.empty())
      material = materials[std::min<std::size_t>(i, materials.size() - 1)].get();
    list.Add(*mesh, i, material ? *material : plain, Owner().Matrix());
  }
}

}  // namespace engine
