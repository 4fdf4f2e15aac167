/*
 * Shows the world shop as a screen of its own, made of a WorldsFragment and a back button. OnStart
 * makes the title screen lead here, StartState fills the fragment, and UnfreezeState updates it
 * when the screen becomes active again.
 */
#include "framework/states/pellmor_ui_state.h"
#include "screens/loading/loading_state.h"
#include "screens/play/play.h"
#include "screens/title/title_state.h"
#include "worlds/screens/worlds_screen.h"
#include "worlds/shop/worlds_fragment.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

class WorldShopStateConnector : public UIConnector {
 public:
  engine::Ref<WorldsFragment> worlds;
  engine::Ref<engine::Button> returnButton;
  DESCRIBE(WorldShopStateConnector, UIConnector, worlds, returnButton)
  REQUIRED(worlds, returnButton)
};
REGISTER_COMPONENT(WorldShopStateConnector)

/// The screen that follows the title in an edition that sells worlds. It shows the world shop.
class WorldShopState : public PellmorUIState<WorldShopStateConnector>, public WorldsScreen {
 public:
  DESCRIBE(WorldShopState, PellmorUIState<WorldShopStateConnector>)

  bool hasBackgroundOverlay() const override { return false; }

  void OnStart() override {
    auto& screens = Manager::Get<StateMachineManager>();
    // The choice is made when the title screen runs this action, not now. With the startup windows
    // suppressed the shop is skipped and the level is loaded directly.
    screens.GetStateInstance<TitleState>().customOnStartAction = [&screens] {
      if (AreStartupWindowsSuppressed())
        screens.SetState<LoadLevelState>();
      else
        screens.SetState<WorldShopState>();
    };
  }

  void StartState(const StartParameterPtr& parameter) override {
    PellmorScreen::StartState(parameter);
    // `pauseState` keeps its default here. The fragment reads it to decide whether to ask about
    // saving before it changes the world.
    connector()->worlds->Init(std::make_shared<FragmentStartParameter>());
    connector()->returnButton->clicked.Add(*this, [] {
      auto& worlds = Manager::Get<SavedWorldManager>();
      // Closing the shop is enough only if there is a game to go back to.
      if (worlds.CanReturnToGame())
        Manager::Get<StateMachineManager>().PopState();
      else
        worlds.OnReturnToTitleScreen();
    });
  }
  void UnfreezeState() override {
    PellmorScreen::UnfreezeState();
    connector()->worlds->UpdateFragment();
  }
};
REGISTER_COMPONENT(WorldShopState)

}  // namespace States
