#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/slider.h"
#include "framework/config/translate_text.h"
#include "framework/states/fragment.h"

namespace States {

/// The panel with the player's options. They are stored when the menu closes, and the play screen
/// applies them then.
class SettingsFragment : public Fragment {
 public:
  engine::Ref<engine::Slider> fovSlider, timeOfDaySlider, qualitySlider, viewDistanceSlider,
      sensitivitySlider, volumeSlider;
  engine::Ref<TranslateText> fovText, timeOfDayText, qualityText, viewDistanceText, sensitivityText,
      volumeText;  // the sliders' captions; "{x}" stands for a slider's value
  /// The time-of-day controls; hidden if the time can't be changed.
  engine::Ref<engine::Object> timePanelGO;
  engine::Ref<engine::Button> saveButton;  // hidden if saving isn't allowed
  DESCRIBE(SettingsFragment, Fragment, fovSlider, timeOfDaySlider, qualitySlider,
           viewDistanceSlider, sensitivitySlider, volumeSlider, fovText, timeOfDayText, qualityText,
           viewDistanceText, sensitivityText, volumeText, timePanelGO, saveButton)
  REQUIRED(fovSlider, timeOfDaySlider, qualitySlider, viewDistanceSlider, sensitivitySlider,
           volumeSlider, fovText, timeOfDayText, qualityText, viewDistanceText, sensitivityText,
           volumeText, timePanelGO, saveButton)

  void Init(std::shared_ptr<FragmentStartParameter> parameter) override;
  void Destroy() override;

 private:
  void OnSaveWorld();
  float timeAtStart_ = 0;
};

}  // namespace States
