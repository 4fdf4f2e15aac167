/*
 * Gives a renderer private copies of shared materials, and queues each triangle list of a model's
 * mesh with its material, unless an enabled figure among the object and its parents draws instead.
 */
#include "engine/graphics/renderer.h"

#include "engine/graphics/figure.h"

namespace engine {

REGISTER_COMPONENT(Model)

Material& Renderer::OwnMaterial(int index) {
  auto slot = static_cast<std::size_t>(std::max(index, 0));
  if (materials.size() <= slot) materials.resize(slot + 1);
  if (own_.size() <= slot) own_.resize(slot + 1);
  auto& material = materials[slot];
  // A slot that was given another material since the last call no longer matches own_, so that
  // material is copied in turn.
  if (!material || own_[slot] != material.get()) {
    material = material ? std::make_shared<Material>(*material) : std::make_shared<Material>();
    own_[slot] = material.get();
  }
  return *material;
}

Bounds Model::WorldBounds() const {
  return mesh ? mesh->GetBounds().Transformed(Owner().Matrix()) : Bounds{};
}

const Material& Model::MaterialOf(int triangleList) const {
  static const Material plain;
  const Material* material = mesh->material.get();
  // The last material serves all remaining lists: with two materials, lists 1, 2 and 3 use
  // materials[1].
  if (!materials.empty())
    material = materials[std::min<std::size_t>(triangleList, materials.size() - 1)].get();
  return material ? *material : plain;
}

void Model::Draw(const Camera&, DrawList& list) {
  if (auto* figure = Owner().GetInParents<Figure>(); figure && figure->Enabled())
    return figure->Draw(list);
  for (int i = 0; i < static_cast<int>(mesh->triangles.size()); ++i)
    list.Add(*mesh, i, MaterialOf(i), Owner().Matrix());
}

}  // namespace engine
