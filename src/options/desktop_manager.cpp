#include "engine/input/input.h"
#include "framework/managers/manager.h"
#include "options/global_settings.h"

namespace {
/// Applies the stored volume and full-screen options at the start. F11 toggles full screen.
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
