/*
 * Fills the pickup notification with an icon and a count. TopNotification calls Joins when a
 * message arrives, to add it to one that is already known, and SetElement when a message gets its
 * turn.
 */
#include "screens/popups/resource_gathered_animator.h"

#include "ports/crafting.h"

REGISTER_COMPONENT(ResourceGatheredAnimator)

std::shared_ptr<engine::Sprite> ResourceGatheredAnimator::ResourceInformation::GetImage() const {
  return CraftingCatalogue::get().GetResourceImage(id);
}

std::shared_ptr<engine::Sprite> ResourceGatheredAnimator::CraftableInformation::GetImage() const {
  const Craftable* craftable = CraftingCatalogue::get().GetCraftable(id);
  return craftable ? craftable->GetGraphic() : nullptr;
}

void ResourceGatheredAnimator::SetElement(const ShowInformation& information) {
  image->color = {0, 0, 0, 0};  // transparent at first; the animation fades the image in
  image->SetEnabled(true);
  if (auto* gathered = dynamic_cast<const ResourceInformation*>(&information)) {
    image->sprite = gathered->GetImage();
    ShowCount(gathered->count);
  }
}

bool ResourceGatheredAnimator::Joins(ShowInformation& known, const ShowInformation& next) {
  auto* before = dynamic_cast<ResourceInformation*>(&known);
  auto* more = dynamic_cast<const ResourceInformation*>(&next);
  // The casts accept craftables as well as plain resources, so typeid keeps the two apart when
  // their ids are equal.
  if (!before || !more || typeid(*before) != typeid(*more) || before->id != more->id) return false;
  before->count += more->count;
  // A queued message gets its count written later by SetElement; writing it now would label
  // another message's icon.
  if (IsShown(known)) ShowCount(before->count);
  return true;
}

void ResourceGatheredAnimator::ShowCount(int number) {
  count->text = number > 1 ? "+" + std::to_string(number) : "";
}

void ResourceGatheredAnimator::HideImmediately() {
  Forget();
  image->SetEnabled(false);
  count->text.clear();
}
