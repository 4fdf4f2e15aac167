#include "engine/input/input.h"
#include "framework/managers/manager.h"
#include "options/global_settings.h"

namespace {
/// What a phone has buttons for: how loud it is, and how much of the screen the game takes.
class DesktopManager : public Common::Managers::Manager {
 public:
  DESCRIBE(DesktopManager, Manager)

  void Init() override {
    GlobalSettings::SetVolume(GlobalSettings::volume());
    if (GlobalSettings::fullScreen()) GlobalSettings::SetFullScreen(true);
  }
  void OnFrame() override {
    if (engine::Input::Pressed(engine::Key::F11))
      GlobalSettings::SetFullScreen(!GlobalSettings::fullScreen());
  }
};
REGISTER_COMPONENT(DesktopManager)
}  // namespace
