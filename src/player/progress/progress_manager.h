#pragma once

#include "engine/core/template.h"
#include "framework/managers/game_callbacks.h"
#include "framework/managers/manager.h"
#include "screens/popups/top_notification.h"

/// The player's level, and the experience gathered towards the next one.
class ProgressManager : public Common::Managers::Manager,
                        public Common::Managers::IGameCallbacksListener {
 public:
  std::shared_ptr<engine::Template> levelUpTemplate;  // optional; must contain a TopNotification
  std::string categoryToOpenOnNotificationClick;      // a panel of the pause menu
  DESCRIBE(ProgressManager, Manager, levelUpTemplate, categoryToOpenOnNotificationClick)
  OPERATIONS(ProgressManager, IncreaseLevel)

  std::function<void()> onLevelUpCallbacks;  // called after each level gained

  int level() const { return level_; }
  int experience() const { return experience_; }
  /// The experience that the current level takes in all, not what is still missing; at least 1.
  int experienceNeededToNextLevel() const { return needed_; }

  void IncreaseExperience(int amount);
  /// Raises the level by one, even without enough experience, and further while the remaining
  /// experience suffices. Each level uses up the experience that it needs.
  void IncreaseLevel();
  void HideLevelUpNotificationImmediately();

  /// Resets the player to the first level.
  void ResetProgress();
  void Save();
  void Load();

  std::vector<const engine::Type*> GetDependencies() override;
  void Init() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override { Save(); }
  void OnGameSavedFrequent() override { Save(); }
  void OnMomentKept() override { Save(); }

 private:
  void UpdateNeededExperience();
  engine::Routine ShowNotice();

  int level_ = 1, experience_ = 0, needed_ = 1;
  engine::Ref<TopNotification> notice_;
};
