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

/// The first thing a player sees for longer: a picture, music and one large button. The game's time
/// stands still.
class TitleState : public PellmorUIState<TitleStateConnector> {
 public:
  std::shared_ptr<engine::Sprite> titleScreen;
  /// A small world with a camera of its own, shown in place of the picture.
  std::shared_ptr<engine::Template> animatedTitleScreen;
  engine::Color playButtonColor, playFontColor{0.134f, 0.134f, 0.134f, 1};
  DESCRIBE(TitleState, PellmorUIState<TitleStateConnector>, titleScreen, animatedTitleScreen,
           playButtonColor, playFontColor)

  /// In place of the way into the world.
  std::function<void()> customOnStartAction;

  bool hasBackground() const override { return !animatedTitleScreen; }
  bool hasBackgroundOverlay() const override { return !animatedTitleScreen; }
  AutoAdsConfig autoAdsConfig() const override { return {.autoShowOnStart = true}; }

  void StartState(const StartParameterPtr& parameter) override;
  void FinishState() override;
  World world() const override { return {.drawn = true}; }  // the small one

 private:
  void OnStartButton();
  engine::Ref<engine::Object> animatedTitle_;
};

}  // namespace States
