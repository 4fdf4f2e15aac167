#pragma once

#include "cooking/device.h"
#include "cooking/screens/top_bar.h"
#include "engine/canvas/image.h"
#include "framework/states/pellmor_ui_state.h"

namespace GameUI {

class DeviceListItem : public engine::Component {
 public:
  engine::Ref<engine::Button> button;
  engine::Ref<engine::Image> picture;
  engine::Ref<engine::Text> deviceName;
  engine::Ref<TranslateText> deviceLevel;
  engine::Ref<engine::Object> lockGO, chosen;
  DESCRIBE(DeviceListItem, engine::Component, button, picture, deviceName, deviceLevel, lockGO,
           chosen)
  REQUIRED(button, picture, deviceName, deviceLevel, lockGO, chosen)

  void Init(Cooking::Device& device);
  void SetHighlight(bool highlight) { chosen->SetActive(highlight); }
};

/// A row that shows one effect of a device: its current value, and the next upgrade's gain.
class UpgradeBar : public engine::Component {
 public:
  engine::Ref<engine::Image> fillImage;
  engine::Ref<engine::Text> upgradeName;  // the effect's name, value and gain: "COINS: 10.00 +0.10"
  DESCRIBE(UpgradeBar, engine::Component, fillImage, upgradeName)
  REQUIRED(fillImage, upgradeName)

  void Init(Cooking::Device& device, Cooking::UpgradeEffect effect);
};

}  // namespace GameUI

namespace States {

class CookingUpgradesStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Object> devices, device;  // the shop's device list, and its entry template
  engine::Ref<engine::Object> effects, effect;
  engine::Ref<engine::Text> deviceName, upgradeCostText;
  engine::Ref<engine::Image> deviceImage;
  engine::Ref<engine::Button> foodButton, devicesButton, furnitureButton, upgradeButton,
      returnButton;
  engine::Ref<TranslateText> upgradeLabel, unlocksOnPrestigeText;
  DESCRIBE(CookingUpgradesStateConnector, UIConnector, devices, device, effects, effect, deviceName,
           upgradeCostText, deviceImage, foodButton, devicesButton, furnitureButton, upgradeButton,
           returnButton, upgradeLabel, unlocksOnPrestigeText)
  REQUIRED(devices, device, effects, effect, deviceName, upgradeCostText, deviceImage, foodButton,
           devicesButton, furnitureButton, upgradeButton, returnButton, upgradeLabel,
           unlocksOnPrestigeText)
};

/// Opens the shop with this device chosen.
struct CookingUpgradesStartParameter : StartParameter {
  engine::Ref<Cooking::Device> device;
};

/// The shop in which the player buys and upgrades devices with the kitchen's money.
class CookingUpgradesState : public PellmorUIState<CookingUpgradesStateConnector> {
 public:
  using Category = Cooking::Device::Category;
  DESCRIBE(CookingUpgradesState, PellmorUIState<CookingUpgradesStateConnector>)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  World world() const override { return {.goesOn = true, .drawn = true}; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;

 private:
  engine::Button& GetCategoryButton(Category category) const;
  void OnCategory(Category category);
  void InitDevicesList();
  void OnDeviceItem(std::size_t index);
  void OnUpgrade();

  /// The kitchen devices in the shop's list, in display order.
  std::vector<engine::Ref<Cooking::Device>> devices_;
  Category currentCategory_ = Category::DEVICE;
  std::size_t currentChosen_ = 0;
  int shownMoney_ = 0;
};

}  // namespace States
