/*
 * Fills one card of the world shop from its offer. Init sets the texts, the picture and either the
 * price or "Play", then leaves the label and the frame's colour to PrepareLabel and the recipe
 * icons to CreateBlocks. It expects a fresh copy of the card, since CreateBlocks adds icons
 * without removing earlier ones.
 */
#include "worlds/shop/world_shop_element.h"

#include "economy/product_model.h"
#include "ports/crafting.h"
#include "screens/widgets/color_manager.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(WorldShopElement)

void WorldShopElement::Init(const DownloadWorld& world, std::shared_ptr<engine::Sprite> picture) {
  using Common::Managers::Manager;
  titleText->text = world.Title();
  descriptionText->text = world.Description();
  auto record = Manager::Get<SavedWorldManager>().GetWorldById(world.id);
  mainScreen->sprite =
      record && record->screenWasMade ? record->GetThumbnailImage() : std::move(picture);
  const bool owned = ShopWorlds::IsBought(world);
  costText->text = std::to_string(world.price);
  price->SetActive(!owned);
  playText->SetActive(owned);
  PrepareLabel(CheckTag(world));
  CreateBlocks(world.recepies);
}

void WorldShopElement::CreateBlocks(const std::vector<Recipe>& recipes) {
  for (const Recipe& recipe : recipes) {
    const Craftable* craftable = CraftingCatalogue::get().GetCraftable(recipe.id);
    // A recipe that the crafting catalogue doesn't know gets no icon.
    if (!craftable) continue;
    auto& picture = engine::Instantiate(blockPrefab->Owner(), blocksArray.Get());
    picture.Get<engine::Image>()->sprite = craftable->GetGraphic();
    picture.SetActive(true);
  }
}

std::string_view WorldShopElement::CheckTag(const DownloadWorld& world) {
  return world.HasTag("new") ? "new" : world.HasTag("popular") ? "popular" : "none";
}

void WorldShopElement::PrepareLabel(std::string_view tag) {
  const auto& model = ZantheCraftModelDownloader::get();
  topLabel->Owner().SetActive(model.GetTagVisiblity(tag));
  topLabelText->text = model.GetTagText(tag);
  frame->color = topLabel->color = model.GetTagColor(tag);
  if (tag != "none") return;
  const engine::Color baseColor =
      Common::Managers::Manager::Get<ColorManager>().GetColorForCategory(
          ColorManager::ColorCategory::SECONDARY_COLOR);
  // Each channel is scaled on its own: a red of 0.8 with an offset of 0.5 gives 0.4. This replaces
  // the tag's colour on the frame only, and the offset's alpha isn't used.
  frame->color = {baseColor.r * baseFrameOffset.r, baseColor.g * baseFrameOffset.g,
                  baseColor.b * baseFrameOffset.b, 1};
}
