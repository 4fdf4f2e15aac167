#include "engine/canvas/button.h"
#include "worlds/storage/saved_world_manager.h"

/// Saves the world and leads back to the title, where the other games are, too.
class TitleButton : public engine::Component {
 public:
  DESCRIBE(TitleButton, engine::Component)
  void OnCreated() override {
    Owner().Get<engine::Button>()->clicked.Add(
        *this, [] { Common::Managers::Manager::Get<SavedWorldManager>().OnReturnToTitleScreen(); });
  }
};
REGISTER_COMPONENT(TitleButton)
