// Products are everything that the cook carries: ingredients, intermediate steps and dishes. Each
// is a template in content/cooking/dishes/.
#pragma once

#include <vector>

#include "cooking/contracts.h"
#include "engine/canvas/image.h"
#include "engine/core/template.h"

namespace Cooking {

/// Base of devices and products.
class CookingBaseObject : public engine::Component {
 public:
  std::shared_ptr<engine::Sprite> sprite;
  std::string uniqueName;  // the name that Key() is built from; if empty, the object's name is used
  DESCRIBE(CookingBaseObject, engine::Component, sprite, uniqueName)

  const std::string& UniqueName() const { return uniqueName.empty() ? Owner().Name() : uniqueName; }
  /// Returns the identifier used in recipes, settings and the store, such as "pizza.oven".
  std::string Key() const;
  /// Returns the device's or product's name in the player's language, in upper case.
  std::string TranslatedName() const;
  virtual int Price() const = 0;
};

/// The model that a device or a product has from an upgrade level on.
struct UpgradeConfig {
  std::shared_ptr<engine::Template> look;
  int minLevel = 0;
  DESCRIBE(UpgradeConfig, void, look, minLevel)
};
/// Picks the look for an upgrade level: the entry of `looks` with the highest `minLevel` that isn't
/// above `level`. Null if there is none.
const UpgradeConfig* LookAt(const std::vector<UpgradeConfig>& looks, int level);

class GameProduct : public CookingBaseObject, public IPickable, public IUsable {
 public:
  std::vector<UpgradeConfig> upgradeLooks;
  bool canBeOrdered = false;
  bool canBePickedUp = true;  // if false, the cook can't take it off a stove
  /// Base seconds that a guest waits for this dish; intensity and patience change it.
  float baseWaitTime = 30;
  engine::Ref<engine::Object> visualizationParent;  // the model's parent; if null, this object
  DESCRIBE(GameProduct, CookingBaseObject, upgradeLooks, canBeOrdered, canBePickedUp, baseWaitTime,
           visualizationParent)

  /// Chooses the model by the upgrade level of the device that made the product.
  void Init(int level);
  int level() const { return level_; }

  int Price() const override;
  engine::Object& GetSceneObject() override { return Owner(); }
  GameProduct& GetProduct() override { return *this; }
  std::string GetKey() const override { return Key(); }
  bool Unlocked() override;
  int GetPrice() const override { return Price(); }
  std::shared_ptr<engine::Sprite> GetSprite() const override { return sprite; }

 private:
  int level_ = 0;
};

}  // namespace Cooking
