/*
 * Derives the key, shown name, price and unlock state of products, and builds a product's model.
 * Key() comes first: the translated name and the price are both looked up by it. Init picks the
 * look for a level and swaps the model under its parent.
 */
#include "cooking/game_product.h"

#include "common/scene/misc.h"
#include "common/scene/renderers_bounds.h"
#include "cooking/work_controller.h"
#include "engine/core/utf.h"
#include "framework/config/translations_manager.h"

namespace Cooking {

REGISTER_COMPONENT(GameProduct)

std::string CookingBaseObject::Key() const {
  return Common::Utils::Misc::CustomNameToKey(UniqueName());
}

std::string CookingBaseObject::TranslatedName() const {
  return engine::Utf::ToUpper(Common::Managers::TranslationsManager::GetText(Key(), UniqueName()));
}

const UpgradeConfig* LookAt(const std::vector<UpgradeConfig>& looks, int level) {
  const UpgradeConfig* best = nullptr;
  // With minimum levels 0, 2 and 5, level 3 picks the entry for 2; of equal entries, the first
  // wins.
  for (const auto& look : looks)
    if (look.minLevel <= level && (!best || look.minLevel > best->minLevel)) best = &look;
  return best;
}

int GameProduct::Price() const {
  return WorkController::Current().recipesList->GetProductPrice(Key());
}

bool GameProduct::Unlocked() {
  return WorkController::Current().recipesList->IsProductUnlocked(*this);
}

void GameProduct::Init(int level) {
  level_ = level;
  const UpgradeConfig* look = LookAt(upgradeLooks, level);
  // Without a look, the present children stay, though the new level is already stored.
  if (!look || !look->look) return;
  engine::Object& parent = visualizationParent ? *visualizationParent : Owner();
  // Everything under the parent goes, so a repeated Init doesn't stack models.
  for (engine::Object* child : parent.Children()) engine::DestroyNow(child);
  engine::Object& model = engine::Instantiate(*look->look, &parent);
  // The model's lowest point is moved to the product's origin, so that it rests on any surface.
  const float lowest = Common::Utils::RenderersBounds::MaximumBounds(model).Min().y;
  model.SetPosition(model.Position() - engine::Up * lowest);
}

}  // namespace Cooking
