/*
 * Copies the level and experience from ProgressManager to a text and a slider in each frame, and
 * leaves them as they are while there is no such manager.
 */
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "player/progress/progress_manager.h"

namespace {
/// Shows the player's level and the progress towards the next one.
class ExperienceBar : public engine::Component {
 public:
  engine::Ref<engine::Text> currentLevelText;
  engine::Ref<engine::Slider> levelSlider;
  DESCRIBE(ExperienceBar, engine::Component, currentLevelText, levelSlider)
  REQUIRED(currentLevelText, levelSlider)

  void OnFrame() override {
    using Common::Managers::Manager;
    if (!Manager::Contains<ProgressManager>()) return;
    const auto& progress = Manager::Get<ProgressManager>();
    // The text is rewritten only when the level changes.
    if (std::exchange(level_, progress.level()) != progress.level())
      currentLevelText->text = std::to_string(progress.level());
    levelSlider->min = 0;
    // The limit is set before the value, so that the value is measured against the current level:
    // 50 of 200 fills a quarter.
    levelSlider->max = static_cast<float>(progress.experienceNeededToNextLevel());
    levelSlider->Set(static_cast<float>(progress.experience()));
  }

 private:
  // The level shown last; -1 makes the first real level count as a change.
  int level_ = -1;
};
REGISTER_COMPONENT(ExperienceBar)
}  // namespace
