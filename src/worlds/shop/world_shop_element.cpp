#include "worlds/shop/world_shop_element.h"

#include "economy/product_model.h"
#include "framework/config/translations_manager.h"
#include "ports/crafting.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(WorldShopElement)

void WorldShopElement::Init(const DownloadWorld& world) {
  using Common::Managers::Manager, Common::Managers::TranslationsManager;
  worldId = world.id;
  titleText->text = TranslationsManager::GetText(world.title, world.display_name);
  descriptionText->text = TranslationsManager::GetText(world.description, world.text);
  // One that the player was in looks as he left it.
  auto own = Manager::Get<SavedWorldManager>().GetWorldById(world.id);
  mainScreen->sprite = own && own->screenWasMade ? own->GetThumbnailImage()
                                                 : engine::Load<engine::Sprite>(world.shop_image);
  const bool owned = ShopWorlds::IsBought(world);
  costText->text = std::to_string(world.price);
  price->SetActive(!owned);
  playText->SetActive(owned);
  PrepareLabel(world);
  CreateBlocks(world.recepies);
}

void WorldShopElement::CreateBlocks(const std::vector<Recipe>& recipes) {
  for (const Recipe& recipe : recipes) {
    const Craftable* craftable = CraftingCatalogue::get().GetCraftable(recipe.id);
    if (!craftable) continue;
    auto& picture = engine::Instantiate(blockPrefab->Owner(), blocksArray.Get());
    picture.Get<engine::Image>()->sprite = craftable->GetGraphic();
    picture.SetActive(true);
  }
}

void WorldShopElement::PrepareLabel(const DownloadWorld& world) {
  const auto& model = ZantheCraftModelDownloader::get();
  const char* tag = world.HasTag("new") ? "new" : world.HasTag("popular") ? "popular" : "";
  topLabel->Owner().SetActive(*tag && model.GetTagVisiblity(tag));
  topLabel->color = model.GetTagColor(tag);
  topLabelText->text = model.GetTagText(tag);
}
