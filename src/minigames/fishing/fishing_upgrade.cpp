#include "engine/canvas/button.h"
#include "minigames/fishing/fishing_manager.h"

/// Gives the player a fishing upgrade when the Button of the same object is pressed.
class FishingUpgrade : public engine::Component {
 public:
  FishingManager::UpgradeType upgrade = FishingManager::UpgradeType::Line;
  DESCRIBE(FishingUpgrade, engine::Component, upgrade)

  void OnCreated() override {
    if (auto* button = Owner().Get<engine::Button>())
      button->clicked.Add(*this, [this] { EnableUpgrade(); });
  }
  void EnableUpgrade() const {
    Common::Managers::Manager::Get<FishingManager>().EnableUpgrade(upgrade);
  }
};
REGISTER_COMPONENT(FishingUpgrade)
