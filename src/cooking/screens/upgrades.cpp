/*
 * Runs the shop: choosing a category fills and sorts the device list, choosing an entry fills the
 * details and the buy button, and buying changes the device and rebuilds the list. The category,
 * the index into the list and the money last shown are the state that these steps share. The
 * list's entries on screen must stay in the same order as the devices in memory, because both are
 * reached by the same index. Badges mark devices that have come within the player's prestige and
 * go away once they are looked at.
 */
#include "cooking/screens/upgrades.h"

#include <algorithm>
#include <optional>

#include "common/core/fill_in.h"
#include "cooking/screens/exclamation_marks.h"
#include "cooking/work_controller.h"
#include "engine/core/utf.h"
#include "engine/input/input.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"

using Cooking::Device, Cooking::WorkController;

namespace {
Cooking::WorkData& Data() { return WorkController::Current().workData; }

/// Returns a text such as "10.00 +0.10". A gain of 0 gets no sign.
std::string ValueAndGain(float value, std::optional<float> gain) {
  auto decimal = [](float number) {
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", double(number));
    return std::string(text);
  };
  // A negative gain brings its own minus sign, so 8 and -0.5 give "8.00 -0.50".
  return gain ? decimal(value) + (*gain > 0 ? " +" : " ") + decimal(*gain) : decimal(value);
}

/// Returns the effect's name in the player's language. A device's SPEED is the time that it takes,
/// so that a smaller value is better.
std::string NameOf(Cooking::UpgradeEffect effect) {
  std::string name(effect == Cooking::UpgradeEffect::SPEED ? "cooking time"
                                                           : engine::NameOf(effect));
  // This name is only the default text for the translation lookup below.
  std::ranges::replace(name, '_', ' ');
  return Common::Managers::TranslationsManager::GetText(
      "cooking.upgrade." + Common::Managers::KeyPart(effect), name);
}

/// True if the device is still locked although the kitchen has enough prestige for it.
bool IsNew(Device& device) {
  return !device.Unlocked() && device.GetPrestigeRequired() <= Data().prestigeLevel();
}
std::string ItemMark(const Device& device) { return "cooking.upgrade.item." + device.Key(); }
std::string CategoryMark(const Device& device) {
  return "cooking.upgrade.category." + device.Key();
}
}  // namespace

namespace GameUI {

REGISTER_COMPONENT(DeviceListItem)
REGISTER_COMPONENT(UpgradeBar)

void DeviceListItem::Init(Device& device) {
  const bool locked = !device.Unlocked();
  picture->sprite = device.sprite;
  picture->color.a = locked ? 0.5f : 1;
  deviceName->text = device.TranslatedName();
  lockGO->SetActive(locked);
  deviceLevel->Owner().SetActive(!locked);
  if (device.GetUpgradeLevel() >= device.MaxLevel()) {
    deviceLevel->translationKey = "cooking.max";
    deviceLevel->defaultText = "max";
    deviceLevel->transformation = TranslateText::TransformationMode::TO_UPPER;
  }
  // Levels count from 0 but are shown from 1, so a new device reads 1. This comes last because it
  // also refreshes the text, which makes the key and default set above take effect.
  FillIn(*deviceLevel, std::to_string(device.GetUpgradeLevel() + 1));
}

void UpgradeBar::Init(Device& device, Cooking::UpgradeEffect effect) {
  const int level = device.GetUpgradeLevel(), last = device.MaxLevel();
  const auto* storage = dynamic_cast<const Cooking::StorageDevice*>(&device);
  auto valueAt = [&](int atLevel) {
    const float value = Cooking::Settings().GetUpgradeValue(device.Key(), effect, atLevel);
    // The settings may name more slots than the device has, and the surplus can't be opened. With
    // 4 slots and a setting of 6, the row shows 4, and the gain from level to level is limited in
    // the same way.
    const bool isSlotCount = storage && effect == Cooking::UpgradeEffect::CAPACITY;
    return isSlotCount ? std::min(value, static_cast<float>(storage->slots().size())) : value;
  };
  // The last level has no upgrade to buy, so it shows no gain.
  const auto gain =
      level < last ? std::optional(valueAt(level + 1) - valueAt(level)) : std::nullopt;
  upgradeName->text =
      engine::Utf::ToUpper(NameOf(effect)) + ": " + ValueAndGain(valueAt(level), gain);
  // Measuring from the first value to the last works for falling values, too. A cooking time that
  // goes from 10 to 6 and is now 9 fills (9 - 10) / (6 - 10) = 0.25 of the bar. An effect that
  // never changes would divide by 0, so its bar is full.
  const float range = valueAt(last) - valueAt(0);
  fillImage->fillAmount = range != 0 ? (valueAt(level) - valueAt(0)) / range : 1;
}

}  // namespace GameUI

namespace States {

REGISTER_COMPONENT(CookingUpgradesStateConnector)
REGISTER_COMPONENT(CookingUpgradesState)

void CookingUpgradesState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto& view = *connector();
  for (Category category : {Category::FOOD, Category::DEVICE, Category::FURNITURE})
    GetCategoryButton(category).clicked.Add(*this, [this, category] { OnCategory(category); });
  view.upgradeButton->clicked.Add(*this, [this] { OnUpgrade(); });
  view.returnButton->clicked.Add(*this, [] {
    Common::Managers::Manager::Get<Common::Managers::StateMachineManager>().PopState();
  });
  const auto* asked = dynamic_cast<CookingUpgradesStartParameter*>(parameter.get());
  // This must come before the search below, as it fills devices_ with the category of the device
  // that was asked for.
  OnCategory(asked ? asked->device->category : Category::DEVICE);
  // If the device isn't in the list, the search gives the list's size, which OnDeviceItem ignores.
  if (asked) OnDeviceItem(std::ranges::find(devices_, asked->device) - devices_.begin());
  // Only the categories that aren't open get a badge, since the open one already shows its new
  // devices in the list. NONE has to be skipped because GetCategoryButton would return the devices
  // button for it.
  for (auto& device : WorkController::Current().workPlace->devices())
    if (device->category != currentCategory_ && device->category != Category::NONE &&
        IsNew(*device))
      ExclamationMarkController::ShowExclamationMark(CategoryMark(*device),
                                                     GetCategoryButton(device->category).Owner());
}

engine::Button& CookingUpgradesState::GetCategoryButton(Category category) const {
  auto& view = *connector();
  return category == Category::FOOD        ? *view.foodButton
         : category == Category::FURNITURE ? *view.furnitureButton
                                           : *view.devicesButton;
}

void CookingUpgradesState::OnCategory(Category category) {
  currentCategory_ = category;
  for (Category other : {Category::FOOD, Category::DEVICE, Category::FURNITURE})
    GetCategoryButton(other).Owner().Find("chosen")->SetActive(other == category);
  devices_.clear();
  for (auto& device : WorkController::Current().workPlace->devices())
    if (device->category == category) {
      devices_.push_back(device);
      // Opening the category counts as having seen its new devices, so the badges on its button
      // go.
      ExclamationMarkController::ClearMarksWithKey(CategoryMark(*device));
    }
  // Devices that need the same prestige keep the order that they have in the work place, so the
  // list doesn't shuffle between visits.
  std::stable_sort(devices_.begin(), devices_.end(), [](const auto& a, const auto& b) {
    return a->GetPrestigeRequired() < b->GetPrestigeRequired();
  });
  currentChosen_ = 0;
  InitDevicesList();
}

void CookingUpgradesState::InitDevicesList() {
  auto& view = *connector();
  // The old entries must be gone at once, not at the end of the frame: OnDeviceItem takes child i
  // for devices_[i], and leftovers would shift the count.
  for (engine::Object* old : view.devices->Children()) engine::DestroyNow(old);
  for (std::size_t i = 0; i < devices_.size(); ++i) {
    auto& entry = engine::Instantiate(*view.device, view.devices);
    entry.SetActive(true);
    auto& item = *entry.Get<GameUI::DeviceListItem>();
    item.Init(*devices_[i]);
    // The index is captured by value and stays right because any change to devices_ is followed by
    // a rebuild of these entries.
    item.button->clicked.Add(*this, [this, i] { OnDeviceItem(i); });
    if (IsNew(*devices_[i]))
      ExclamationMarkController::ShowExclamationMark(ItemMark(*devices_[i]), entry);
  }
  // Choosing the entry again restores its highlight and fills the details with the current values.
  // After a purchase this keeps the same device selected.
  OnDeviceItem(currentChosen_);
}

void CookingUpgradesState::OnDeviceItem(std::size_t index) {
  if (index >= devices_.size()) return;
  currentChosen_ = index;
  // UpdateState compares this with the current money, so that coins from elsewhere, such as a
  // watched ad, refresh the price button.
  shownMoney_ = Data().money();
  Device& device = *devices_[index];
  auto& view = *connector();
  for (std::size_t i = 0; i < devices_.size(); ++i)
    view.devices->Child(static_cast<int>(i))
        .Get<GameUI::DeviceListItem>()
        ->SetHighlight(i == index);
  ExclamationMarkController::ClearMarksWithKey(ItemMark(device));

  const bool locked = !device.Unlocked();
  const bool hasPrestige = Data().prestigeLevel() >= device.GetPrestigeRequired();
  const int price = locked ? device.GetUnlockPrice() : device.GetUpgradePrice();
  view.deviceName->text = device.TranslatedName();
  view.deviceImage->sprite = device.sprite;
  for (engine::Object* old : view.effects->Children()) engine::DestroyNow(old);
  for (auto effect : device.upgradeEffects) {
    auto& row = engine::Instantiate(*view.effect, view.effects);
    row.SetActive(true);
    row.Get<GameUI::UpgradeBar>()->Init(device, effect);
  }
  view.upgradeCostText->text = std::to_string(price);
  view.upgradeLabel->translationKey = locked ? "cooking.unlock" : "cooking.upgrade";
  view.upgradeLabel->defaultText = locked ? "buy" : "upgrade";
  view.upgradeLabel->ForceRefresh();
  // The button is hidden if the prestige is too low or nothing is left to buy. If only the money
  // is missing, it stays visible but can't be pressed, so the player still sees the price.
  view.upgradeButton->Owner().SetActive(hasPrestige &&
                                        (locked || device.GetUpgradeLevel() < device.MaxLevel()));
  view.upgradeButton->interactable = Data().money() >= price;
  view.unlocksOnPrestigeText->Owner().SetActive(!hasPrestige);
  FillIn(*view.unlocksOnPrestigeText, std::to_string(device.GetPrestigeRequired()));
}

void CookingUpgradesState::UpdateState() {
  PellmorScreen::UpdateState();
  if (shownMoney_ != Data().money()) OnDeviceItem(currentChosen_);
}

void CookingUpgradesState::OnUpgrade() {
  Device& device = *devices_[currentChosen_];
  const bool locked = !device.Unlocked();
  const int price = locked ? device.GetUnlockPrice() : device.GetUpgradePrice();
  // The button may be pressed twice in one frame, so the price is checked here, too.
  if (Data().money() < price || (!locked && device.GetUpgradeLevel() >= device.MaxLevel())) return;
  // The price was read before the device changes, as unlocking or upgrading makes the device ask
  // for a different one.
  Data().SetMoney(Data().money() - price);
  if (locked) {
    device.Unlock();
    engine::Input::ViewChanged();  // or a double click on "Buy" would also press "Upgrade"
  } else {
    device.IncrementUpgradeLevel();
  }
  WorkController::Current().workPlace->InitDevices();
  Common::Managers::Manager::Get<Common::Managers::StatsManager>().CookingUpgradeBought();
  Gameplay::Audio::MixersManager::Play(Gameplay::Audio::GameSound::RESOURCE_PICKUP);
  // The rebuild comes last so that it reads the new level, price and money. It also updates
  // shownMoney_, so UpdateState doesn't redraw the details again for this purchase.
  InitDevicesList();
}

}  // namespace States
