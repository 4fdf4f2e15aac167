#include "gifts/gift_flight.h"

#include "common/core/easing.h"
#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "engine/core/template.h"
#include "framework/audio/mixers_manager.h"
#include "framework/managers/canvas_manager.h"
#include "screens/play/auto_saving.h"

using Common::Utils::EaseType;
using engine::vec2, engine::vec3;

namespace {
/// Moves one gift's picture out of the opened box and then to the held block or the coin counter,
/// where it disappears. Positions are in pixels.
class GiftFlight : public engine::Component {
 public:
  DESCRIBE(GiftFlight, engine::Component)

  vec2 from{0}, hover{0}, to{0};
  double start = 0;  // when the flight begins, in seconds of Clock::SinceStart
  Gift::Place place = Gift::Hand;

  void OnGui() override {
    namespace Easing = Common::Utils::Easing;
    // In seconds: how long the picture rises out of the box, hangs in the air, and then flies to
    // its destination.
    constexpr float Rise = 0.35f, Hang = 1.1f, Fly = 0.5f;
    const float time = static_cast<float>(engine::Clock::SinceStart() - start);
    const float flown = (time - Hang) / Fly;
    vec2 now = time < Hang ? Easing::EaseVector2(EaseType::OutBack, from, hover, time / Rise)
                           : Easing::EaseVector2(EaseType::InCubic, hover, to, flown);
    const float scale = time < Hang ? Easing::Ease(EaseType::OutBack, 0, 1, time / Rise)
                                    : Easing::Ease(EaseType::InQuad, 1, 0.45f, flown);
    Owner().SetPosition(vec3(now, 0));
    Owner().SetLocalScale(vec3(time < 0 ? 0 : scale));
    if (flown < 1) return;
    Gameplay::Audio::MixersManager::Play(place == Gift::Purse ? "coin_bump" : "resource_pickup");
    engine::Destroy(&Owner());
  }
};
REGISTER_COMPONENT(GiftFlight)
}  // namespace

void ShowGifts(Gifts gifts, const engine::Area& from) {
  using Common::Managers::AutoSavingManager, Common::Managers::Manager;
  if (Manager::Contains<AutoSavingManager>()) Manager::Get<AutoSavingManager>().ResetSaveWarning();
  std::erase_if(gifts, [](const Gift& gift) { return !gift.picture; });
  constexpr std::size_t MaxShown = 8;
  // The space for each picture in the row, in units of the canvas.
  constexpr float Width = 112, Height = 150;
  // Each picture leaves the box this many seconds after the one before it.
  constexpr float Interval = 0.06f;
  auto& canvas = Common::Managers::Manager::Get<Common::Managers::CanvasManager>().canvas();
  engine::Object* top = canvas.Owner().Find("notices");
  auto original = engine::Load<engine::Template>("gifts/flight");
  if (!top || !original) return;
  const engine::Rect screen = canvas.Owner().Get<engine::Area>()->OnScreen();
  const vec2 start = (from.OnScreen().min + from.OnScreen().max) * 0.5f;
  const int count = static_cast<int>(std::min(gifts.size(), MaxShown));
  // The pictures form a row above the area, or below it if there is no room above.
  const float width = Width * canvas.Scale(), height = Height * canvas.Scale();
  const float half = width * static_cast<float>(count) / 2;
  const vec2 middle(std::clamp(start.x, screen.min.x + half, std::max(screen.max.x - half, half)),
                    start.y + (start.y + 2 * height > screen.max.y ? -height : height));
  for (int i = 0; i < count; ++i) {
    auto& flight = *engine::Instantiate(*original, top).Get<GiftFlight>();
    flight.Owner().Get<engine::Image>()->sprite = gifts[i].picture;
    flight.place = gifts[i].place;
    flight.from = start;
    flight.hover = middle + vec2((static_cast<float>(i) + 0.5f) * width - half, 0);
    flight.to = screen.min + screen.Size() * (flight.place == Gift::Purse ? vec2(0.04f, 0.95f)
                                                                          : vec2(0.5f, 0.09f));
    flight.start = engine::Clock::SinceStart() + Interval * i;
    flight.OnGui();
  }
}
