#include "engine/canvas/button.h"
#include "screens/play/play.h"
#include "worlds/storage/saved_world_manager.h"

/// Makes its button save the world and return to the title screen, where the player can also choose
/// another game.
class TitleButton : public engine::Component {
 public:
  DESCRIBE(TitleButton, engine::Component)
  void OnCreated() override {
    Owner().Get<engine::Button>()->clicked.Add(*this, [] { Worlds().StartRoutine(Leave()); });
  }

 private:
  static SavedWorldManager& Worlds() { return Common::Managers::Manager::Get<SavedWorldManager>(); }
  /// Closes the menu first, because closing it applies the player's choices to the world.
  static engine::Routine Leave() {
    States::ReturnToPlay();
    co_await engine::NextFrame();
    Worlds().OnReturnToTitleScreen();
  }
};
REGISTER_COMPONENT(TitleButton)
