#include "framework/config/model_manager.h"
#include "framework/config/translate_text.h"
#include "minigames/fishing/fishing_module.h"

/// Puts the last text of the fishing lesson, which is a setting, into the TranslateText beside it.
class FishingClosingWords : public engine::Component {
 public:
  DESCRIBE(FishingClosingWords, engine::Component)

  void OnStart() override {
    auto& words = Owner().GetOrAdd<TranslateText>();
    words.translationKey = "fishing.tutorial.popup.8";
    words.defaultText =
        Gameplay::ModelManager::Of<Common::Managers::FishingModule>().FishingTutorial8Title();
    words.ForceRefresh();
  }
};
REGISTER_COMPONENT(FishingClosingWords)
