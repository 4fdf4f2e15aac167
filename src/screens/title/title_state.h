#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class TitleStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> startButton;
  engine::Ref<engine::Image> titleImage;  // the still picture, when there is no animated one
  DESCRIBE(TitleStateConnector, UIConnector, startButton, titleImage)
  REQUIRED(startButton)
};

/// The title screen: a picture, music and the play button. Game time is stopped.
class TitleState : public PellmorUIState<TitleStateConnector> {
 public:
  std::shared_ptr<engine::Sprite> titleScreen;
  /// A 3D scene with its own camera, shown instead of the still picture.
  std::shared_ptr<engine::Template> animatedTitleScreen;
  engine::Color playButtonColor, playFontColor{0.134f, 0.134f, 0.134f, 1};
  DESCRIBE(TitleState, PellmorUIState<TitleStateConnector>, titleScreen, animatedTitleScreen,
           playButtonColor, playFontColor)

  /// If set, the play button calls this instead of loading the world.
  std::function<void()> customOnStartAction;

  bool hasBackground() const override { return !animatedTitleScreen; }
  bool hasBackgroundOverlay() const override { return !animatedTitleScreen; }
  AutoAdsConfig autoAdsConfig() const override { return {.autoShowOnStart = true}; }

  void StartState(const StartParameterPtr& parameter) override;
  void FinishState() override;
  World world() const override { return {.drawn = true}; }  // the animated title needs it

 private:
  void OnStartButton();
  engine::Ref<engine::Object> animatedTitle_;
};

}  // namespace States
