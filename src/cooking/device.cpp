/*
 * Implements the kitchen's equipment: owning and upgrading it, showing the model of its level, and
 * tapping ingredient boxes and the trash. Unlocks, levels and stored portions are kept in the
 * current WorkController's WorkData under the device's key, and prices come from Settings(), so a
 * device needs a current WorkController for nearly everything. After each unlock or upgrade,
 * Init() applies the model and the effect values again. The device keys for the configuration are
 * also made here.
 */
#include "cooking/device.h"

#include <algorithm>

#include "cooking/work_controller.h"
#include "ports/kitchens.h"

namespace Cooking {

REGISTER_COMPONENT(DecorationDevice)
REGISTER_COMPONENT(BaseIngredientDevice)
REGISTER_COMPONENT(TrashDevice)

namespace {

WorkData& Data() { return WorkController::Current().workData; }
RecipesList& Recipes() { return *WorkController::Current().recipesList; }

/// Returns the keys of all kitchen devices. They are derived from file names, because the
/// configuration needs them before any kitchen is loaded.
struct : Kitchens {
  std::vector<std::string> GetAllDevicesKeys() override {
    std::vector<std::string> keys;
    for (const auto& file :
         engine::Resources::List("cooking/devices", engine::Template::Extensions)) {
      // Example: "cooking/devices/pizza-oven" becomes "pizza.oven". A path without a slash is used
      // whole, because npos + 1 wraps to 0.
      std::string key = file.path.substr(file.path.rfind('/') + 1);
      std::replace(key.begin(), key.end(), '-', '.');
      keys.push_back(std::move(key));
    }
    return keys;
  }
} kitchens;

}  // namespace

int Device::Price() const {
  // Rounding hides small upgrades: with base 10 and increase 1, level 4 gives 10.4 and still adds
  // 10 coins, while level 10 adds 11.
  return HasEffect(UpgradeEffect::COINS) ? engine::RoundToInt(GetUpgradeValue(UpgradeEffect::COINS))
                                         : 0;
}

bool Device::Unlocked() {
  if (Data().IsDeviceUnlocked(Key())) return true;
  // A price of 0 isn't enough, the prestige level must be reached too. unlockedFromBeginning skips
  // both conditions. Either way the unlock is stored, so later calls return at the first line.
  const bool isFree = GetUnlockPrice() == 0 && Data().prestigeLevel() >= GetPrestigeRequired();
  if (!unlockedFromBeginning && !isFree) return false;
  Unlock();
  return true;
}

// Takes no coins and checks no prestige; that is up to the caller.
void Device::Unlock() {
  Data().UnlockDevice(Key());
  Init();
}

int Device::GetUpgradeLevel() const { return Data().GetUpgradeLevel(Key()); }
int Device::MaxLevel() const { return Settings().GetDeviceMaxUpgradeLevel(Key()); }
int Device::GetPrestigeRequired() const { return Settings().GetDevicePrestigeRequirement(Key()); }
int Device::GetUnlockPrice() const { return Settings().GetDeviceUnlockPrice(Key()); }
int Device::GetUpgradePrice() const {
  return Settings().GetUpgradePrice(Key(), GetUpgradeLevel() + 1);
}
bool Device::HasEffect(UpgradeEffect effect) const {
  return std::find(upgradeEffects.begin(), upgradeEffects.end(), effect) != upgradeEffects.end();
}
float Device::GetUpgradeValue(UpgradeEffect effect) const {
  return Settings().GetUpgradeValue(Key(), effect, GetUpgradeLevel());
}

// Checks neither coins nor MaxLevel(), so the caller must do both first.
void Device::IncrementUpgradeLevel() {
  Data().SetUpgradeLevel(Key(), GetUpgradeLevel() + 1);
  Init();
}

void Device::Init() {
  SetVisualization(GetUpgradeLevel());
  for (UpgradeEffect effect : upgradeEffects) SetUpgradeValues(effect, GetUpgradeValue(effect));
}

void Device::SetVisualization(int level) {
  const UpgradeConfig* look = LookAt(upgradeLooks, level);
  // Init() runs again after each unlock and upgrade, so an unchanged model is kept rather than
  // rebuilt. As shownLook_ starts as null, a first look without a template leaves the existing
  // children alone; after another model, such a look empties the parent.
  if (!visualizationParent || !look || look->look == shownLook_) return;
  shownLook_ = look->look;
  for (engine::Object* child : visualizationParent->Children()) engine::DestroyNow(child);
  if (look->look) engine::Instantiate(*look->look, visualizationParent);
}

void DecorationDevice::SetVisualization(int level) {
  Device::SetVisualization(level);
  // Runs even if the base method returned early, since an addition can appear at a level that
  // keeps the same model.
  for (const auto& addition : additions) addition.object->SetActive(level >= addition.minLevel);
}

GameProduct& Device::SpawnNewProduct(const GameProduct* baseProduct, IUsable* usable) {
  const engine::Template* result = Recipes().GetResult(baseProduct, usable ? *usable : *this);
  engine::Object& made = engine::Instantiate(result ? *result : *Recipes().burntDish,
                                             &WorkController::Current().Owner());
  auto& product = *made.Get<GameProduct>();
  // The product gets the level of this device, even if the recipe was looked up for `usable`.
  product.Init(GetUpgradeLevel());
  return product;
}

// Ingredient boxes

int BaseIngredientDevice::portionsLeft() const {
  const int left = Data().PortionsLeft(Key(), portionsMax) - takenToday_;
  // During the tutorial a box never counts as empty, so the lesson can't get stuck on the refill
  // offer.
  return KitchenScreen::get().isTutorial() ? std::max(left, 1) : left;
}

void BaseIngredientDevice::SetPortions(int portions) {
  Data().SetPortionsLeft(Key(), portions);
  // The count of taken portions must be cleared with the store, or they would be subtracted twice:
  // 20 stored and 3 taken become 17 stored and 0 taken.
  ReturnPortions();
}

void BaseIngredientDevice::Refill() { SetPortions(portionsMax); }
void BaseIngredientDevice::StorePortions() { SetPortions(portionsLeft()); }

// Called without storing first, this puts the box back to its stored amount, as if nothing had
// been taken today.
void BaseIngredientDevice::ReturnPortions() {
  takenToday_ = 0;
  ShowHeap();
}

void BaseIngredientDevice::Init() {
  Device::Init();
  ShowHeap();
}

void BaseIngredientDevice::ShowHeap() {
  const int count = heap->ChildCount(), left = portionsLeft();
  // Compares i / count with left / portionsMax without a division, and so rounds up: with 5
  // children, a maximum of 20 and 9 left, children 0 to 2 are shown. The last one disappears only
  // when the box is empty.
  for (int i = 0; i < count; ++i) heap->Child(i).SetActive(i * portionsMax < left * count);
}

// An empty box can be tapped, too: that brings the offer to refill it.
bool BaseIngredientDevice::CanTap(const Worker& worker) {
  return worker.FirstUsableOn(*this) ||
         (worker.CanPickSomething() && Recipes().GetResult(nullptr, *this));
}

void BaseIngredientDevice::OnInteraction(Worker& worker) {
  if (!CanTap(worker)) return;
  // Must come before the product is made, so that an empty box gives nothing.
  if (portionsLeft() <= 0) return KitchenScreen::get().OnFillIngredients();
  // A held product that can be used here is combined with the ingredient first; only without one
  // is a new product picked up.
  if (GameProduct* held = worker.FirstUsableOn(*this))
    worker.ReplaceProduct(*this, *held);
  else
    worker.PickUpProduct(SpawnNewProduct(nullptr));
  // Portions taken during the tutorial aren't counted.
  if (KitchenScreen::get().isTutorial()) return;
  ++takenToday_;
  ShowHeap();
}

bool TrashDevice::CanTap(const Worker& worker) { return !worker.heldProducts().empty(); }

void TrashDevice::OnInteraction(Worker& worker) {
  if (!CanTap(worker)) return;
  // One item goes with each tap, a burnt dish before anything else. CanTap() has made sure that
  // the list has a front element.
  GameProduct* burnt = worker.Held(Recipes().burntDish->Get<GameProduct>()->Key());
  GameProduct& waste = burnt ? *burnt : *worker.heldProducts().front();
  worker.DisposeHeldItem(waste);
  engine::Destroy(&waste.Owner());
}

}  // namespace Cooking
