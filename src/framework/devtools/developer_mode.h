// Developer mode.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "common/scene/singletons.h"

namespace Common::Managers {

/// Holds the switch for developer mode. It is off in every run until DeveloperOn is called: by
/// `./play --developer`, the walkthrough command "developer", or a secret sequence of 18 taps on
/// the left and right half of the screen.
class DeveloperModeBehaviour : public SceneSingleton<DeveloperModeBehaviour> {
 public:
  DESCRIBE(DeveloperModeBehaviour, engine::Component)

  /// Registers a callback that runs once when developer mode is switched on, or at once if it is
  /// on. It is ignored if one of the same name is already waiting.
  void AddOnActivatedCallback(const std::string& name, std::function<void()> callback);
  void DeveloperOn();
  void DeveloperOff() { isDeveloper_ = false; }
  bool isDeveloper() const { return isDeveloper_; }
  /// If true, developer mode is on from the start.
  static inline bool atStart = false;

  /// The index of the last correct tap in `leftRightTapCheatSequence`; -1 before the first.
  int currentCorrectSequenceIndex = -1;
  /// The secret taps: true is the right half of the screen, and false the left.
  static constexpr std::array<bool, 18> leftRightTapCheatSequence{
      false, false, true, false, true,  true, false, true, false,
      true,  true,  true, false, false, true, false, true, false};

  void Init() override {
    if (atStart) DeveloperOn();
  }
  void OnFrame() override;

 private:
  void TriggerCallbacks();

  bool isDeveloper_ = false;
  std::vector<std::pair<std::string, std::function<void()>>> onActivatedCallbacks_;
};

/// Collects warnings about mistakes in the scenes' set-up.
class DeveloperWarning : public SceneSingleton<DeveloperWarning> {
 public:
  bool duplicatedManagersContainer = false;
  DESCRIBE(DeveloperWarning, engine::Component, duplicatedManagersContainer)

  void DuplicatedManagersContainer();
};

}  // namespace Common::Managers
