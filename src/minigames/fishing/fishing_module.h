#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings and the texts of fishing.
class FishingModule : public ModelModule {
 public:
  const Setting<bool> IsFishingEnabled{this, "fishing.enabled", false};
  // The relative weight with which each single fish of a rarity is drawn.
  const Setting<float> LegendaryChance{this, "fishing.legendary.chance", 4.3f};
  const Setting<float> EpicChance{this, "fishing.epic.chance", 6.88f};
  const Setting<float> RareChance{this, "fishing.rare.chance", 9.07f};
  const Setting<float> CommonChance{this, "fishing.common.chance", 12.03f};
  const Setting<float> TrashChance{this, "fishing.trash.chance", 9.17f};
  // The base width of the fight's bar for each rod, on a track that is 400 wide. Rarer fish narrow
  // it.
  const Setting<float> RodWoodenBaseWidth{this, "fishing.rod.wooden.width", 100};
  const Setting<float> RodSilverBaseWidth{this, "fishing.rod.silver.width", 200};
  const Setting<float> RodGoldenBaseWidth{this, "fishing.rod.golden.width", 300};
  // The number of scales that a catch of each rarity gives. The silver ones of a common fish and
  // the golden ones of a rare fish come only sometimes.
  const Setting<int> LegendaryBronzeScaleDrop{this, "fishing.legendary.drop.scales.bronze", 25};
  const Setting<int> LegendarySilverScaleDrop{this, "fishing.legendary.drop.scales.silver", 10};
  const Setting<int> LegendaryGoldenScaleDrop{this, "fishing.legendary.drop.scales.golden", 5};
  const Setting<int> EpicBronzeScaleDrop{this, "fishing.epic.drop.scales.bronze", 10};
  const Setting<int> EpicSilverScaleDrop{this, "fishing.epic.drop.scales.silver", 5};
  const Setting<int> EpicGoldenScaleDrop{this, "fishing.epic.drop.scales.golden", 1};
  const Setting<int> RareBronzeScaleDrop{this, "fishing.rare.drop.scales.bronze", 5};
  const Setting<int> RareSilverScaleDrop{this, "fishing.rare.drop.scales.silver", 1};
  const Setting<int> RareGoldenScaleDrop{this, "fishing.rare.drop.scales.golden", 1};
  const Setting<int> CommonBronzeScaleDrop{this, "fishing.common.drop.scales.bronze", 3};
  const Setting<int> CommonSilverScaleDrop{this, "fishing.common.drop.scales.silver", 1};
  const Setting<bool> IsFishingReminderEnabled{this, "fishing.reminder.enabled", true};
  // The factors of the upgrades. The line scales a catch's weight, the float the wait for a bite,
  // the reel the length of the fight, the hook the bar's width, and the baits the roll for rare
  // fish.
  const Setting<float> LineUpgrade{this, "fishing.upgrade.line", 1.25f};
  const Setting<float> FloatUpgrade{this, "fishing.upgrade.float", 0.8f};
  const Setting<float> ReelUpgrade{this, "fishing.upgrade.reel", 0.85f};
  const Setting<float> HookUpgrade{this, "fishing.upgrade.hook", 1.1f};
  const Setting<float> BaitsUpgrade{this, "fishing.upgrade.baits", 1.1f};
  /// True if a fishing reminder is due after `passedTime` seconds of total play. Returning true
  /// counts it as shown.
  bool HasToShowFishingReminder(int passedTime);

  // The English texts of the fishing screens.
  const Setting<std::string> FishingTutorial1Title{
      this, "fishing.tutorial.popup.1",
      "Hello, young Fisherman! I’ll teach you how to catch fish!"};
  const Setting<std::string> FishingTutorial2Title{this, "fishing.tutorial.popup.2",
                                                   "Tap the “fishing rod” button!"};
  const Setting<std::string> FishingTutorial3Title{
      this, "fishing.tutorial.popup.3",
      "To catch a fish, you need to keep the fish icon inside the inner bar for a few seconds."};
  const Setting<std::string> FishingTutorial4Title{
      this, "fishing.tutorial.popup.4",
      "You have to move the bar so that the fish stays inside it! Hold the “Fight” button!"};
  const Setting<std::string> FishingTutorial5Title{
      this, "fishing.tutorial.popup.5",
      "The inner bar turns green! It means that you are doing great!"};
  const Setting<std::string> FishingTutorial6Title{this, "fishing.tutorial.popup.6",
                                                   "Congratulations! You caught your first fish!"};
  const Setting<std::string> FishingTutorial7Title{this, "fishing.tutorial.popup.7",
                                                   "There are a lot more fish to catch there!"};
  const Setting<std::string> FishingTutorial8Title{
      this, "fishing.tutorial.popup.8", "Collect all fish and upgrade your fishing rod!"};
  const Setting<std::string> FishingReminder{
      this, "fishing.reminder",
      "Remember: you have to travel and explore other fishing pools "
      "(which are highlighted) to catch specific fish! Good luck!"};
  const Setting<std::string> FishingTutorialNext{this, "fishing.tutorial.next", "Go on"};
  const Setting<std::string> FishingStatusPull{this, "fishing.status.pull", "Pull"};
  const Setting<std::string> FishingStatusWait{this, "fishing.status.wait", "Wait"};
  const Setting<std::string> FishingStatusBreak{this, "fishing.status.break", "Fish breaks!"};
  const Setting<std::string> FishingStatusBreakTrash{this, "fishing.status.break.trash",
                                                     "Trash breaks!"};
  const Setting<std::string> FishingStatusTooStrong{this, "fishing.status.too.strong",
                                                    "Too strong for this rod!"};
  const Setting<std::string> FishingStatusSuccess{this, "fishing.status.success", " "};
  const Setting<std::string> FishingStatusSuccessTrash{this, "fishing.status.success.trash", " "};
  const Setting<std::string> FishingStatusThrow{this, "fishing.status.throw", "Throw"};
  const Setting<std::string> FishingStatusFight{this, "fishing.status.fight", "Fight"};

 private:
  const Setting<int> fishingReminderFirstTime_{this, "fishing.reminder.firsttime", 180};
  const Setting<int> fishingReminderTimeDivider_{this, "fishing.reminder.nexttimedivider", 60};
};

}  // namespace Common::Managers
