#include "framework/config/model_manager.h"
#include "minigames/fishing/fishing_manager.h"
#include "minigames/fishing/fishing_module.h"
#include "minigames/fishing/fishing_state.h"
#include "screens/play/hud_element.h"

namespace {
using Common::Managers::Manager;

/// Two pages on the HUD that introduce fishing until its tutorial is finished. The second one opens
/// the fishing screen. An edition adds them to its HUD with the template "fishing/pages".
class FishingPages : public States::HudElement {
 public:
  engine::Ref<engine::Object> tutorialState1, tutorialState2;
  engine::Ref<engine::Button> tutorialNext1, tutorialNext2;
  DESCRIBE(FishingPages, HudElement, tutorialState1, tutorialState2, tutorialNext1, tutorialNext2)
  REQUIRED(tutorialState1, tutorialState2, tutorialNext1, tutorialNext2)

  void OnCreated() override {
    tutorialNext1->clicked.Add(*this, [this] { OnTutorialState1(); });
    tutorialNext2->clicked.Add(*this, [this] { OnTutorialState2(); });
  }
  bool Wanted() const override {
    return !read_ && Manager::Contains<FishingManager>() &&
           Gameplay::ModelManager::Of<Common::Managers::FishingModule>().IsFishingEnabled() &&
           !Manager::Get<FishingManager>().isTutorialFinished();
  }

 private:
  void OnTutorialState1() {
    tutorialState1->SetActive(false);
    tutorialState2->SetActive(true);
  }
  void OnTutorialState2() {
    read_ = true;
    Manager::Get<Common::Managers::StateMachineManager>().PushState<States::FishingState>();
  }

  bool read_ = false;
};
REGISTER_COMPONENT(FishingPages)
}  // namespace
