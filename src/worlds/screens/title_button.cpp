#include "engine/canvas/button.h"
#include "screens/play/play.h"
#include "worlds/storage/saved_world_manager.h"

/// Saves the world and leads back to the title, where the other games are, too.
class TitleButton : public engine::Component {
 public:
  DESCRIBE(TitleButton, engine::Component)
  void OnCreated() override {
    Owner().Get<engine::Button>()->clicked.Add(*this, [] { Worlds().StartRoutine(Leave()); });
  }

 private:
  static SavedWorldManager& Worlds() { return Common::Managers::Manager::Get<SavedWorldManager>(); }
  /// What was chosen in the menu counts when it closes, so it closes while the world is there.
  static engine::Routine Leave() {
    States::ReturnToPlay();
    co_await engine::NextFrame();
    Worlds().OnReturnToTitleScreen();
  }
};
REGISTER_COMPONENT(TitleButton)
