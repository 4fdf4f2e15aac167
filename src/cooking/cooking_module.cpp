/*
 * Declares the default settings of the kitchen devices and computes their requirements, prices and
 * effect values. The constructor gets the device keys from Kitchens and declares settings for each
 * key, and for each pair of key and effect. The getters build the same setting names again to read
 * them, so both sides must go through the key functions below.
 */
#include "cooking/cooking_module.h"

#include <algorithm>

#include "framework/config/model_manager.h"
#include "ports/kitchens.h"

namespace Common::Managers {

REGISTER_MODULE(CookingModule)

namespace {
std::string keyDevicePrestigeRequired(const std::string& D) {
  return "cooking.device.prestige.req." + D;
}
std::string keyDeviceUnlockPrice(const std::string& D) {
  return "cooking.device.unlock.price." + D;
}
std::string keyDeviceBaseUpgradePrice(const std::string& D) {
  return "cooking.device.base.upgrade.price." + D;
}
std::string keyDeviceUpgradePriceIncrease(const std::string& D) {
  return "cooking.device.upgrade.price.increase." + D;
}
std::string keyDeviceMaxUpgrade(const std::string& D) { return "cooking.device.upgrade.max." + D; }
std::string keyDeviceUpgradeBaseValue(const std::string& D, CookingModule::Effect effect) {
  return "cooking.device.upgrade.base." + D + "." + KeyPart(effect);
}
std::string keyDeviceUpgradeValueIncrease(const std::string& D, CookingModule::Effect effect) {
  return "cooking.device.upgrade.increase." + D + "." + KeyPart(effect);
}
}  // namespace

CookingModule::CookingModule() {
  // With price and prestige requirement both 0, Device::Unlocked() can grant these without a
  // purchase.
  constexpr std::string_view free[] = {"pizza.oven", "pizza.base", "tomato", "chopping.block"};
  for (const auto& D : Kitchens::get().GetAllDevicesKeys()) {
    bool isFree = std::find(std::begin(free), std::end(free), D) != std::end(free);
    Declare(keyDevicePrestigeRequired(D), isFree ? 0 : 2);
    Declare(keyDeviceUnlockPrice(D), isFree ? 0 : 50);
    Declare(keyDeviceBaseUpgradePrice(D), 100);
    Declare(keyDeviceUpgradePriceIncrease(D), 10.0f);
    Declare(keyDeviceMaxUpgrade(D), 50);
    // Declared for each effect, because only the keys are known here, not which effects a device
    // lists in its upgradeEffects.
    for (const auto& [name, effect] : NamedValues(Effect())) {
      Declare(keyDeviceUpgradeBaseValue(D, effect), 10.0f);
      Declare(keyDeviceUpgradeValueIncrease(D, effect), 1.0f);
    }
  }
}

int CookingModule::GetDevicePrestigeRequirement(const std::string& D) const {
  return settings().GetInt(keyDevicePrestigeRequired(D));
}
int CookingModule::GetDeviceUnlockPrice(const std::string& D) const {
  return settings().GetInt(keyDeviceUnlockPrice(D));
}
int CookingModule::GetDeviceMaxUpgradeLevel(const std::string& D) const {
  // The setting counts the levels including level 0, so the default of 50 makes 49 the highest
  // level.
  return settings().GetInt(keyDeviceMaxUpgrade(D)) - 1;
}

int CookingModule::GetUpgradePrice(const std::string& D, int level) const {
  float increase = settings().GetFloat(keyDeviceUpgradePriceIncrease(D));
  float base = settings().GetInt(keyDeviceBaseUpgradePrice(D));
  // The increase is a percentage of the base price and isn't compounded: with base 100 and
  // increase 10, level 1 costs 110 and level 5 costs 150.
  return engine::RoundToInt((increase * level / 100 + 1) * base);
}

float CookingModule::GetUpgradeValue(const std::string& D, Effect effect, int level) const {
  float increase = settings().GetFloat(keyDeviceUpgradeValueIncrease(D, effect));
  // Grows linearly like the price, but isn't rounded: base 10 and increase 1 give 10 at level 0
  // and 12 at level 20.
  return settings().GetFloat(keyDeviceUpgradeBaseValue(D, effect)) * (increase * level / 100 + 1);
}

}  // namespace Common::Managers

const Common::Managers::CookingModule& Cooking::Settings() {
  return Gameplay::ModelManager::Of<Common::Managers::CookingModule>();
}
