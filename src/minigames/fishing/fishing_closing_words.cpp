#include "framework/config/model_manager.h"
#include "framework/config/translate_text.h"
#include "minigames/fishing/fishing_module.h"

/// Shows the last text of the fishing tutorial in the TranslateText of the same object. The text
/// comes from the game's configuration.
class FishingClosingWords : public engine::Component {
 public:
  DESCRIBE(FishingClosingWords, engine::Component)

  void OnStart() override {
    auto& text = Owner().GetOrAdd<TranslateText>();
    text.translationKey = "fishing.tutorial.popup.8";
    text.defaultText =
        Gameplay::ModelManager::Of<Common::Managers::FishingModule>().FishingTutorial8Title();
    text.ForceRefresh();
  }
};
REGISTER_COMPONENT(FishingClosingWords)
