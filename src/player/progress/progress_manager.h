#pragma once

#include "engine/core/template.h"
#include "framework/managers/game_callbacks.h"
#include "framework/managers/manager.h"
#include "screens/popups/top_notification.h"

/// The player's level, and the experience on the way to the next one.
class ProgressManager : public Common::Managers::Manager,
                        public Common::Managers::IGameCallbacksListener {
 public:
  std::shared_ptr<engine::Template> levelUpTemplate;  // holds a TopNotification; may be absent
  std::string categoryToOpenOnNotificationClick;      // panel of the pause menu
  DESCRIBE(ProgressManager, Manager, levelUpTemplate, categoryToOpenOnNotificationClick)
  OPERATIONS(ProgressManager, IncreaseLevel)

  std::function<void()> onLevelUpCallbacks;  // after each level gained

  int level() const { return level_; }
  int experience() const { return experience_; }
  int experienceNeededToNextLevel() const { return needed_; }  // 1 at least

  void IncreaseExperience(int amount);
  /// A whole level, for which the experience gathered so far is used up.
  void IncreaseLevel();
  void HideLevelUpNotificationImmediately();

  /// Back to the first level.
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
