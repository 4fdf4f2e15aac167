#pragma once

#include "engine/animation/animator.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "framework/states/fragment.h"
#include "minigames/hospital/hospital_manager.h"
#include "screens/pause/pause_state.h"
#include "screens/popups/picture_notification.h"

/// One row of the equipment list.
class HospitalUpgradeItem : public engine::Component {
 public:
  enum class ItemState { LOCKED, UNLOCKED, BOUGHT, UPGRADEABLE };
  engine::Ref<engine::Image> itemIcon;
  engine::Ref<TranslateText> itemName;
  engine::Ref<engine::Text> itemLevel;  // the reward bonus, such as "+20 %"
  engine::Ref<engine::Button> itemUnlockButton, itemUpgradeButton;  // each shows its price
  engine::Ref<engine::Text> itemUnlockPriceText, itemUpgradePriceText;
  engine::Ref<engine::Object> boughtPanel, itemLockedPanel;
  engine::Ref<engine::Text> itemPrestigeRequirementText;
  engine::Color lockedColor;  // tints the icon of equipment that isn't owned
  DESCRIBE(HospitalUpgradeItem, engine::Component, itemIcon, itemName, itemLevel, itemUnlockButton,
           itemUpgradeButton, itemUnlockPriceText, itemUpgradePriceText, boughtPanel,
           itemLockedPanel, itemPrestigeRequirementText, lockedColor)
  REQUIRED(itemIcon, itemName, itemLevel, itemUnlockButton, itemUpgradeButton, itemUnlockPriceText,
           itemUpgradePriceText, boughtPanel, itemLockedPanel, itemPrestigeRequirementText)

  void UpdateItem(int index);
  static ItemState StateOf(int index);
};

/// The menu's tab in which the player buys equipment and sees the hospital's counters.
class HospitalUpgradesFragment : public States::Fragment {
 public:
  engine::Ref<HospitalUpgradeItem> hospitalUpgradeItemTemplate;
  engine::Ref<engine::Object> upgradesContentPanel;
  engine::Ref<engine::Text> curedPatientsText, curedStarsText, hospitalPrestigeText, coinsCountText,
      freeCoinsText;
  engine::Ref<engine::Button> coinsButton;
  engine::Ref<engine::Animator> coinsAnimator;  // has the trigger "Show", and a Text below it
  DESCRIBE(HospitalUpgradesFragment, Fragment, hospitalUpgradeItemTemplate, upgradesContentPanel,
           curedPatientsText, curedStarsText, hospitalPrestigeText, coinsCountText, freeCoinsText,
           coinsButton, coinsAnimator)
  OPERATIONS(HospitalUpgradesFragment, Close)
  REQUIRED(hospitalUpgradeItemTemplate, upgradesContentPanel, curedPatientsText, curedStarsText,
           hospitalPrestigeText, coinsCountText, freeCoinsText, coinsButton, coinsAnimator)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;
  void Close() { startParameter->pauseState->OnReturn(); }

 private:
  void BuyUpgrade(int index);
  void AddCoins();
  static int FreeCoins();
  /// Lets "+50" or "-30" float up from the coin counter.
  void PlayCoinsAnimator(int amount);
  static void ShowPatientUnlockedNotification(std::shared_ptr<engine::Sprite> icon);
  void UpdateHospitalStats();

  std::vector<engine::Ref<HospitalUpgradeItem>> upgradesList_;
};

/// The notice that is shown when a piece of equipment is bought for the first time.
class PatientUnlockedNotification : public PictureNotification {
 public:
  DESCRIBE(PatientUnlockedNotification, PictureNotification)
};
