#include "voxel/types/collectible_voxel.h"

namespace Dunmarl {

REGISTER_COMPONENT(CollectibleVoxel)

void CollectibleVoxel::OnStart() {
  Owner().SetLayer(engine::Layer::Collectible);
  if (engine::Object* child = Owner().Find("Sprite"))
    child->GetOrAdd<engine::SpriteRenderer>().sprite = voxelSprite;
}

void CollectibleVoxel::OnFrame() {
  constexpr float bottomOfTheWorld = -64;  // the y below which fallen items are destroyed
  if (Owner().Position().y < bottomOfTheWorld) engine::Destroy(&Owner());
}

}  // namespace Dunmarl
