// What is cooked and carried: ingredients, what becomes of them, and dishes.
// Each is a template in content/cooking/dishes/.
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
  std::string uniqueName;  // empty: the name of the object
  DESCRIBE(CookingBaseObject, engine::Component, sprite, uniqueName)

  const std::string& UniqueName() const { return uniqueName.empty() ? Owner().Name() : uniqueName; }
  /// Such as "pizza.oven": names it in recipes, settings and what is stored.
  std::string Key() const;
  /// In capital letters.
  std::string TranslatedName() const;
  virtual int Price() const = 0;
};

/// How something looks from an upgrade level on.
struct UpgradeConfig {
  std::shared_ptr<engine::Template> look;
  int minLevel = 0;
  DESCRIBE(UpgradeConfig, void, look, minLevel)
};
/// The one with the highest level that isn't above `level`; none if there is
/// none.
const UpgradeConfig* LookAt(const std::vector<UpgradeConfig>& looks, int level);

class GameProduct : public CookingBaseObject, public IPickable, public IUsable {
 public:
  std::vector<UpgradeConfig> upgradeLooks;
  bool canBeOrdered = false;
  bool canBePickedUp = true;                        // from where it was cooked
  float baseWaitTime = 30;                          // seconds that a guest is patient
  engine::Ref<engine::Object> visualizationParent;  // itself, if none is given
  DESCRIBE(GameProduct, CookingBaseObject, upgradeLooks, canBeOrdered, canBePickedUp, baseWaitTime,
           visualizationParent)

  /// Made by a device of this level.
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
