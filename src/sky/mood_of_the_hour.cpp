#include "common/scene/camera_handle.h"
#include "framework/audio/music_manager.h"
#include "sky/sun_controller.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::Engine;
using Gameplay::Audio::MusicManager;

/// Beside the clock of the world: lets the music fit the hour, or the water around the player.
class MoodOfTheHour : public engine::Component {
 public:
  DESCRIBE(MoodOfTheHour, engine::Component)

  void OnStart() override { StartRoutine(Tell()); }

 private:
  engine::Routine Tell() {
    for (;; co_await engine::Seconds(2))
      if (Common::Managers::Manager::Contains<MusicManager>())
        Common::Managers::Manager::Get<MusicManager>().mood = IsAtWater() ? "water" : Hour();
  }

  std::string Hour() const {
    const auto& sun = *Owner().Get<SunController>();
    if (sun.IsNight()) return "night";
    const float time = sun.currentTimeOfDay();
    return time < 0.45f ? "morning" : time < 0.75f ? "day" : "evening";
  }

  /// Most of what lies around, a few steps away and a little below the eyes.
  static bool IsAtWater() {
    constexpr int Steps = 6, Depth = 5, Most = 5;
    const engine::Camera* eyes = CameraHandle::Main();
    if (!eyes) return false;
    const engine::vec3 here = eyes->Owner().Position();
    int wet = 0;
    for (int x : {-Steps, 0, Steps})
      for (int z : {-Steps, 0, Steps})
        for (int down = 0; down < Depth; ++down) {
          const auto cell = Engine::PositionToVoxelInfo(here + engine::vec3(x, -down, z));
          if (!cell || cell.GetVoxel() != Engine::usefulIDs.waterBlockID) continue;
          ++wet;
          break;
        }
    return wet >= Most;
  }
};
REGISTER_COMPONENT(MoodOfTheHour)
}  // namespace
