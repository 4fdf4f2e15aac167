// The test-script command that plays a rhythm game.
#include "engine/core/loop.h"
#include "engine/input/devices.h"
#include "engine/walkthrough/command.h"
#include "minigames/rhythm/rhythmic_minigame_state.h"

namespace {
const engine::Command beat{
    "beat", "[SECONDS]: taps each marker in the ring, until the rhythm game is over",
    [](const engine::Words& words) {
      using Common::Managers::Manager, Common::Managers::StateMachineManager;
      // If the search finds no rhythm game, `screen` is null and the loop below doesn't run.
      const auto* screen =
          Manager::Get<StateMachineManager>().Owner().GetInChildren<States::RhythmicMinigameState>(
              engine::Search::All);
      // Without an argument the limit is 240 seconds of game time, counted in frames.
      const int frames = int(words.NumberOr(0, 240) / engine::FrameSeconds);
      bool held = false;
      for (int i = 0; i < frames && screen && screen->game(); ++i) {
        const auto& blobs = screen->game()->blobs();
        const bool isInRing =
            !blobs.empty() && blobs[0].position < RhythmGame::PERFECT_TAP_ANCHOR + 0.02f;
        // A key that was down in the last frame is let go for one frame, so each tap is a new
        // press. A marker that stays in the ring for three frames gives press, release, press.
        held = isInRing && !held;
        held ? engine::Devices::Press(engine::Key::Space)
             : engine::Devices::Release(engine::Key::Space);
        engine::Loop::Frame(engine::FrameSeconds);
      }
      // The loop can end just after a press, and the key would then stay down.
      engine::Devices::Release(engine::Key::Space);
      return "";
    }};
}  // namespace
