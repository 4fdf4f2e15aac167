#include "screens/popups/resource_gathered_animator.h"

#include "crafting/crafting.h"

REGISTER_COMPONENT(ResourceGatheredAnimator)

std::shared_ptr<engine::Sprite> ResourceGatheredAnimator::ResourceInformation::GetImage() const {
  return CraftingCatalogue::get().GetResourceImage(resourceId);
}

std::shared_ptr<engine::Sprite> ResourceGatheredAnimator::CraftableInformation::GetImage() const {
  const Craftable* craftable = CraftingCatalogue::get().GetCraftable(craftableId);
  return craftable ? craftable->GetGraphic() : nullptr;
}

void ResourceGatheredAnimator::SetElement(const ShowInformation& information) {
  image->color = {0, 0, 0, 0};  // the animation brings it into view
  image->SetEnabled(true);
  if (auto* gathered = dynamic_cast<const ResourceInformation*>(&information))
    image->sprite = gathered->GetImage();
}

void ResourceGatheredAnimator::HideImmediately() {
  Forget();
  image->SetEnabled(false);
}
