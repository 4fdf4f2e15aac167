#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"

/// Puts a value in the place of the "{0}" of a translated text.
void FillIn(TranslateText& words, const std::string& value);

namespace GameUI {

/// The kitchen's level and money, between two days.
class CookingTopBar : public engine::Component {
 public:
  engine::Ref<engine::Text> prestigeLevel, gold;
  engine::Ref<engine::Slider> prestigeProgress;
  engine::Ref<engine::Button> watchAdButton;  // for whoever can't buy ingredients
  engine::Ref<TranslateText> watchAdText;
  DESCRIBE(CookingTopBar, engine::Component, prestigeLevel, gold, prestigeProgress, watchAdButton,
           watchAdText)
  REQUIRED(prestigeLevel, gold, prestigeProgress, watchAdButton, watchAdText)

  void OnCreated() override;
  void OnGui() override { InitVariables(); }

  /// Shows the player that he can have some coins for nothing.
  static void OnWatchAd();

 private:
  void InitVariables();
};

}  // namespace GameUI
