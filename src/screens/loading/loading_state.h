// The loading screens.
#pragma once

#include <functional>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/core/scene.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class LoadingStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Text> loadingText;
  DESCRIBE(LoadingStateConnector, UIConnector, loadingText)
  REQUIRED(loadingText)
};

/// The splash screen at start-up. The title follows after three real seconds.
class LoadingState : public PellmorUIState<LoadingStateConnector> {
 public:
  DESCRIBE(LoadingState, PellmorUIState<LoadingStateConnector>)

  bool hasBackground() const override { return false; }
  bool canShowBanner() const override { return false; }
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;

 private:
  double endTime_ = 0;
};

class LoadLevelStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Image> progressBar;
  engine::Ref<engine::Text> subtitle;
  DESCRIBE(LoadLevelStateConnector, UIConnector, progressBar, subtitle)

  void Init(const std::string& subtitleText);
  void UpdateLoadProgress(float value);  // fills the progress bar to `value`, 0..1
  void OnCreated() override;
};

/// Chooses the text of an EmptyLoadingState: its translation key is "loading.tag." + `reason`.
struct LoadingStartParameter : StartParameter {
  LoadingStartParameter(std::string reason = {}, std::string defaultText = {})
      : reason(std::move(reason)), defaultText(std::move(defaultText)) {}
  std::string reason, defaultText;
};

/// A loading screen that loads nothing itself. The code that does the work reports its progress.
class EmptyLoadingState : public PellmorUIState<LoadLevelStateConnector> {
 public:
  DESCRIBE(EmptyLoadingState, PellmorUIState<LoadLevelStateConnector>)

  /// Opens the screen with the text that `parameter` chooses. Throws unless that is a
  /// LoadingStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateProgressState(const std::string& text, float value);
};

class LoadLevelState;

/// Tells a LoadLevelState what to load and which screen comes next.
struct LoadLevelStateStartParameter : StartParameter {
  virtual void SetupLoadLevelState(LoadLevelState& screen) const = 0;
};

/// Loads a scene, then opens the screen that plays in it. Without a parameter it loads the world
/// and opens the play screen.
class LoadLevelState : public PellmorUIState<LoadLevelStateConnector> {
 public:
  DESCRIBE(LoadLevelState, PellmorUIState<LoadLevelStateConnector>)

  std::function<void()> startLoading;
  /// Polled until it returns true, when loading is done; empty while nothing is loading.
  std::function<bool()> isLoaded;
  std::function<void()> onLoaded;

  /// Sets `startLoading` to load the named scene. It loads nothing yet.
  void LoadScene(const std::string& name);
  /// Sets `onLoaded` to open `screen`.
  void LoadStateAfter(const engine::Type& screen);

  void StartState(const StartParameterPtr& parameter) override;
  void OnGui() override;
  void OnFrame() override;

 private:
  void InitDefaultBehaviour();

  StartParameterPtr parameter_;
  double loadIn_ = 0;
  bool waitingToLoad_ = false;
};

struct LoadLevelDefaultStartParameter : LoadLevelStateStartParameter {
  LoadLevelDefaultStartParameter(std::string scene, const engine::Type& screen)
      : sceneToLoadName(std::move(scene)), stateType(&screen) {}
  std::string sceneToLoadName;
  const engine::Type* stateType;
  void SetupLoadLevelState(LoadLevelState& screen) const override;
};

/// Shows the loading screen and goes on to `stateType` without loading a scene.
struct LoadLevelOnlyStateStartParameter : LoadLevelStateStartParameter {
  explicit LoadLevelOnlyStateStartParameter(const engine::Type& screen) : stateType(&screen) {}
  const engine::Type* stateType;
  void SetupLoadLevelState(LoadLevelState& screen) const override;
};

struct LoadLevelCustomStartParameter : LoadLevelStateStartParameter {
  std::function<void()> startLoading;
  std::function<bool()> isLoaded;
  std::function<void()> onLoadAction;
  void SetupLoadLevelState(LoadLevelState& screen) const override;
};

}  // namespace States
