#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"

/// Puts a value in the place of the "{0}" of a translated text.
void FillIn(TranslateText& words, const std::string& value);

namespace GameUI {

/// Shows the kitchen's prestige and money on the screens between two waves.
class CookingTopBar : public engine::Component {
 public:
  engine::Ref<engine::Text> prestigeLevel, gold;
  engine::Ref<engine::Slider> prestigeProgress;
  /// Offers the day's free coins when a restock is too expensive.
  engine::Ref<engine::Button> watchAdButton;
  engine::Ref<TranslateText> watchAdText;
  DESCRIBE(CookingTopBar, engine::Component, prestigeLevel, gold, prestigeProgress, watchAdButton,
           watchAdText)
  REQUIRED(prestigeLevel, gold, prestigeProgress, watchAdButton, watchAdText)

  void OnCreated() override;
  void OnGui() override { InitVariables(); }

  /// Offers the free coins of this kitchen day, or shows a toast if they have been taken already.
  static void OnWatchAd();

 private:
  void InitVariables();
};

}  // namespace GameUI
