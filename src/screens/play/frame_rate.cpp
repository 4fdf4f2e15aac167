/*
 * Two independent tools work from the unscaled frame time. FPSDisplay rewrites a label each frame
 * from a smoothed value, while FPSMeasurer, added by a developer button, collects averages during
 * play, logs them in one line and removes itself. FpsCounter ties its HUD element to a stored
 * setting.
 */
#include "screens/play/frame_rate.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "framework/devtools/dev_fragment.h"
#include "screens/play/hud_element.h"
#include "screens/play/play.h"

namespace Common::Utils {

REGISTER_COMPONENT(FPSDisplay)

namespace {
template <class... Numbers>
std::string Format(const char* format, Numbers... numbers) {
  char text[64];
  std::snprintf(text, sizeof text, format, numbers...);
  return text;
}
}  // namespace

void FPSDisplay::OnFrame() {
  float frame = engine::Clock::UnscaledDelta();
  // The first frame sets the value, and later ones move it a tenth of the way: from 0.016, a frame
  // of 0.036 gives 0.018.
  smoothed_ = smoothed_ > 0 ? smoothed_ + (frame - smoothed_) * 0.1f : frame;
  passed_ += frame;
  ++frames_;
  if (passed_ >= 5) {
    // 300 frames in 5 s give "60.00". The text stays empty until the first five seconds have
    // passed.
    avgFps_ = Format("%.2f", static_cast<float>(frames_) / passed_);
    passed_ = 0;
    frames_ = 0;
  }
  auto* label = Owner().Get<engine::Text>();
  if (!label) return;
  // The second test also protects the divisions by `smoothed_` below.
  if (engine::Clock::Scale() == 0 || smoothed_ <= 0) return label->text.clear();
  label->text = milliseconds ? Format("%.1f ms (%.0f fps)", smoothed_ * 1000, 1 / smoothed_)
                             : Format("%.0f fps", 1 / smoothed_);
  if (average) label->text += "avg fps: " + avgFps_;
}

}  // namespace Common::Utils

REGISTER_COMPONENT(FPSMeasurer)

namespace {
using Common::Managers::Manager, Common::Managers::StateMachineManager;
const States::DevButton measure{
    61, [] { return "Measure frames"; },
    [] { Manager::Get<StateMachineManager>().Owner().GetOrAdd<FPSMeasurer>(); },
    [] { return Manager::Contains<StateMachineManager>(); }};
}  // namespace

/// Shows the frame rate on the HUD if a developer has switched it on.
class FpsCounter : public States::HudElement {
 public:
  DESCRIBE(FpsCounter, HudElement)
  bool Wanted() const override { return engine::Store::GetInt("debugFpsCounter") == 1; }
};
REGISTER_COMPONENT(FpsCounter)

void FPSMeasurer::Reset() {
  fpsCount_ = 0;
  fpsSum_ = 0;
  lastMeasureTime_ = engine::Clock::SinceStart();
}

void FPSMeasurer::OnStart() { Reset(); }

void FPSMeasurer::OnFrame() {
  // Frames outside play are neither counted nor summed, so they don't distort the average.
  if (!States::IsPlaying()) return;
  ++fpsCount_;
  fpsSum_ += engine::Clock::UnscaledDelta();
  if (engine::Clock::SinceStart() <= lastMeasureTime_ + measureLength) return;
  // The result is seconds per frame, not a rate: 50 frames that take 1 s in all add 0.02. The
  // count is at least 1 here.
  measurements_ += engine::Join(measured_++ ? "," : "", fpsSum_ / fpsCount_);
  // Starts the next measurement but keeps the results and their number.
  Reset();
  if (measured_ <= measurementsDestCount) return;
  engine::Log::Error("FPS MEASUREMENT: ", measurements_);
  engine::Destroy(this);
}
