// The two entrances to kitchens: a stove block in the world, and a button in the menu.
#include "cooking/cooking_manager.h"
#include "cooking/cooking_module.h"
#include "engine/canvas/button.h"
#include "engine/core/log.h"
#include "interactive/interactive_object.h"

namespace Cooking {

class InteractiveKitchen : public InteractiveObject {
 public:
  // The key of the kitchen's progress; if empty, the block's position is the key.
  std::string customKey;
  std::string sceneToLoad = "Cooking";
  DESCRIBE(InteractiveKitchen, InteractiveObject, customKey, sceneToLoad)

  void OnStart() override { isUsable = Settings().IsCookingEnabled(); }
  void OnUse() override {
    const auto cell = glm::ivec3(glm::floor(Owner().Position()));
    CookingManager::Get<CookingManager>().GoToCooking(
        customKey.empty() ? engine::Join(cell.x, ".", cell.y, "..", cell.z) : customKey,
        sceneToLoad);
  }
};
REGISTER_COMPONENT(InteractiveKitchen)

class KitchenButton : public engine::Component {
 public:
  DESCRIBE(KitchenButton, engine::Component)

  void OnCreated() override {
    Owner().SetActive(Settings().IsCookingEnabled());
    Owner().Get<engine::Button>()->clicked.Add(
        *this, [] { CookingManager::Get<CookingManager>().GoToCooking(); });
  }
};
REGISTER_COMPONENT(KitchenButton)

}  // namespace Cooking
