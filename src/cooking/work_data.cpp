/*
 * Reads and writes a kitchen's progress as single values in the engine's store. Nothing is cached
 * here: each getter asks the store again, under a key that contains currentKey, so changing
 * currentKey switches every WorkData to another kitchen at once. The free refill and the free
 * coins are stored as the number of the wave in which they were taken, so they become available
 * again without a reset when the wave number rises.
 */
#include "cooking/work_data.h"

#include <cmath>

#include "cooking/cooking_module.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"

namespace Cooking {

namespace Store = engine::Store;

// With currentKey "modes.kitchen", "money" becomes "kitchen.modes.kitchen.money". Progress that is
// already stored can't be found if this format changes.
std::string WorkData::Key(const std::string& name) { return "kitchen." + currentKey + "." + name; }

int WorkData::wave() const { return Store::GetInt(Key("wave")); }
void WorkData::SetWave(int wave) { Store::Set(Key("wave"), wave); }
int WorkData::money() const { return Store::GetInt(Key("money")); }
void WorkData::SetMoney(int money) { Store::Set(Key("money"), money); }
int WorkData::prestigeLevel() const { return Store::GetInt(Key("prestige.level"), 1); }
void WorkData::SetPrestigeLevel(int level) { Store::Set(Key("prestige.level"), level); }
int WorkData::intensity() const { return Store::GetInt(Key("intensity")); }
void WorkData::SetIntensity(int intensity) { Store::Set(Key("intensity"), intensity); }

float WorkData::prestige() const { return Store::GetFloat(Key("prestige")); }
void WorkData::SetPrestige(float prestige) {
  // Each pass pays for one level. The price must be subtracted before the level rises, because
  // prestigeToLevelUp() reads the stored level. If two levels cost 40 and 60, a prestige of 110
  // drops to 70 and then to 10, two levels higher. A prestige equal to the price doesn't raise the
  // level yet.
  while (prestige > static_cast<float>(prestigeToLevelUp())) {
    prestige -= static_cast<float>(prestigeToLevelUp());
    SetPrestigeLevel(prestigeLevel() + 1);
  }
  Store::Set(Key("prestige"), prestige);
}

int WorkData::prestigeToLevelUp() const {
  const float slope =
      Gameplay::ModelManager::Of<Common::Managers::CookingModule>().GetBaseExpFactor();
  // The price grows almost exponentially. With a factor of 0.1, level 1 costs sinh(1.1) * 10,
  // rounded to 13, and level 10 costs sinh(2) * 10, rounded to 36.
  const double steep = std::sinh(double(slope * static_cast<float>(prestigeLevel()) + 1));
  return engine::RoundToInt(static_cast<float>(steep) * 10);
}

int WorkData::PortionsLeft(const std::string& device, int defaultValue) const {
  return Store::GetInt(Key("portions." + device), defaultValue);
}
void WorkData::SetPortionsLeft(const std::string& device, int portions) {
  Store::Set(Key("portions." + device), portions);
}
bool WorkData::IsDeviceUnlocked(const std::string& device) const {
  return Store::GetInt(Key(device + ".unlocked")) == 1;
}
void WorkData::UnlockDevice(const std::string& device) { Store::Set(Key(device + ".unlocked"), 1); }
// The level is stored under the device's bare key, so a device must not be called "money", "wave"
// or another name used here.
int WorkData::GetUpgradeLevel(const std::string& device) const {
  return Store::GetInt(Key(device));
}
void WorkData::SetUpgradeLevel(const std::string& device, int level) {
  Store::Set(Key(device), level);
}
bool WorkData::WasProductTutorialShown(const std::string& product) const {
  return Store::GetInt(Key(product + ".tutorial")) == 1;
}
void WorkData::ProductTutorialShown(const std::string& product) {
  Store::Set(Key(product + ".tutorial"), 1);
}
// The default of -1 matches no wave, so a kitchen without a stored refill hasn't been refilled
// today, even in wave 0.
bool WorkData::RefilledToday() const { return Store::GetInt(Key("refilled"), -1) == wave(); }
bool WorkData::HadCoinsToday() const { return Store::GetInt(Key("coins"), -1) == wave(); }
void WorkData::GiveCoinsToday(int coins) {
  if (HadCoinsToday()) return;
  Store::Set(Key("coins"), wave());
  SetMoney(money() + coins);
}
void WorkData::RefillToday() { Store::Set(Key("refilled"), wave()); }

}  // namespace Cooking
