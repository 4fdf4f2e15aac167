// The furniture of a kitchen. Each piece is a template in
// content/cooking/devices/, whose file is named like its key: "pizza-oven.xml"
// holds "pizza.oven".
#pragma once

#include "cooking/cooking_module.h"
#include "cooking/game_product.h"

namespace Cooking {

/// A piece of kitchen equipment that can be bought and upgraded. Its object is inactive while it is
/// locked.
class Device : public CookingBaseObject, public IUsable {
 public:
  enum class Category { FOOD, DEVICE, FURNITURE, NONE = 999 };

  Category category = Category::NONE;  // the device's tab on the upgrades screen
  std::vector<UpgradeConfig> upgradeLooks;
  std::vector<UpgradeEffect> upgradeEffects;
  engine::Ref<engine::Object> visualizationParent;
  bool unlockedFromBeginning = false;
  DESCRIBE(Device, CookingBaseObject, category, upgradeLooks, upgradeEffects, visualizationParent,
           unlockedFromBeginning)

  int Price() const override;  // the coins that this device adds to a dish's price
  std::string GetKey() const override { return Key(); }
  int GetPrice() const override { return Price(); }
  std::shared_ptr<engine::Sprite> GetSprite() const override { return sprite; }
  /// True if the player owns the device. Asking unlocks a free device once the prestige level
  /// allows it.
  bool Unlocked() override;
  void Unlock();

  int GetUpgradeLevel() const;
  int MaxLevel() const;
  int GetPrestigeRequired() const;
  int GetUnlockPrice() const;
  int GetUpgradePrice() const;  // in coins, for the next upgrade level
  bool HasEffect(UpgradeEffect effect) const;
  float GetUpgradeValue(UpgradeEffect effect) const;  // at the current upgrade level
  void IncrementUpgradeLevel();

  /// Applies the 3D model and the upgrade effects of the device's current upgrade level.
  virtual void Init();
  void OnStart() override { Init(); }
  /// Spawns the result of using `baseProduct` on `usable`, or on this device if that is null.
  /// Without a matching recipe it spawns the burnt dish.
  GameProduct& SpawnNewProduct(const GameProduct* baseProduct, IUsable* usable = nullptr);

 protected:
  virtual void SetVisualization(int level);
  virtual void SetUpgradeValues(UpgradeEffect, float /*value*/) {}

 private:
  std::shared_ptr<engine::Template> shownLook_;
};
DESCRIBE_ENUM_IN(Device, Category, FOOD, DEVICE, FURNITURE, NONE)

/// A passive device that raises patience, tips or the cook's speed. Each addition is shown from its
/// upgrade level on.
class DecorationDevice : public Device {
 public:
  struct Addition {
    engine::Ref<engine::Object> object;
    int minLevel = 0;
    DESCRIBE(Addition, void, object, minLevel)
  };
  std::vector<Addition> additions;
  DESCRIBE(DecorationDevice, Device, additions)

 protected:
  void SetVisualization(int level) override;
};

class TappableDevice : public Device, public ITapObject {
 public:
  engine::Ref<engine::Object> deviceWorkerPlace;
  DESCRIBE(TappableDevice, Device, deviceWorkerPlace)
  REQUIRED(deviceWorkerPlace)

  engine::Object& GetSceneObject() override { return Owner(); }
  engine::vec3 GetWorkerPlace() override { return deviceWorkerPlace->Position(); }
};

/// A box that ingredients are taken from until it is empty.
class BaseIngredientDevice : public TappableDevice {
 public:
  int portionsMax = 20;
  /// The pile of ingredients; its children are hidden one by one as the box empties.
  engine::Ref<engine::Object> heap;
  DESCRIBE(BaseIngredientDevice, TappableDevice, portionsMax, heap)
  REQUIRED(heap)

  int portionsLeft() const;
  void Refill();
  /// Stores what is left at the end of a day. Until then, the portions taken are only counted, so
  /// that a day that isn't finished takes nothing.
  void StorePortions();
  void ReturnPortions();
  void Init() override;
  bool CanTap(const Worker& worker) override;
  void OnInteraction(Worker& worker) override;

 private:
  void SetPortions(int portions);
  void ShowHeap();

  int takenToday_ = 0;
};

class TrashDevice : public TappableDevice {
 public:
  DESCRIBE(TrashDevice, TappableDevice)
  bool Unlocked() override { return true; }
  bool CanTap(const Worker& worker) override;
  void OnInteraction(Worker& worker) override;
};

}  // namespace Cooking
