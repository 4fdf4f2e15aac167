#include "common/scene/camera_handle.h"
#include "framework/audio/music_manager.h"
#include "sky/sun_controller.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::Engine;
using Gameplay::Audio::MusicManager;

/// Sets the mood of the music by the time of day, or to "water" near a lake or the sea. It belongs
/// on the SunController's object.
class MoodOfTheHour : public engine::Component {
 public:
  DESCRIBE(MoodOfTheHour, engine::Component)

  void OnStart() override { StartRoutine(UpdateMood()); }

 private:
  engine::Routine UpdateMood() {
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

  /// Whether at least 5 of 9 columns around the camera have water a little below its height.
  static bool IsAtWater() {
    // The columns are `Spacing` cells apart. Water counts if it is less than `Depth` cells below
    // the camera.
    constexpr int Spacing = 6, Depth = 5;
    constexpr int MinWetColumns = 5;
    const engine::Camera* camera = CameraHandle::Main();
    if (!camera) return false;
    const engine::vec3 position = camera->Owner().Position();
    int wet = 0;
    for (int x : {-Spacing, 0, Spacing})
      for (int z : {-Spacing, 0, Spacing})
        for (int down = 0; down < Depth; ++down) {
          const auto cell = Engine::PositionToVoxelInfo(position + engine::vec3(x, -down, z));
          if (!cell || cell.GetVoxel() != Engine::usefulIDs.waterBlockID) continue;
          ++wet;
          break;
        }
    return wet >= MinWetColumns;
  }
};
REGISTER_COMPONENT(MoodOfTheHour)
}  // namespace
