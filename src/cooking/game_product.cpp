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
  if (!look || !look->look) return;
  engine::Object& parent = visualizationParent ? *visualizationParent : Owner();
  for (engine::Object* child : parent.Children()) engine::DestroyNow(child);
  engine::Object& seen = engine::Instantiate(*look->look, &parent);
  // It rests on the product's origin, whatever it is put on.
  const float lowest = Common::Utils::RenderersBounds::MaximumBounds(seen).Min().y;
  seen.SetPosition(seen.Position() - engine::Up * lowest);
}

}  // namespace Cooking
