/*
 * Keeps a UI area clear of the ad banner: OnGui turns the banner's height into canvas units, and
 * SetShift applies only the change since the last call, so repeated calls don't add up.
 */
#include "framework/ads/move_if_banner_enabled.h"

#include "engine/canvas/canvas.h"
#include "ports/advertising.h"

namespace Gameplay {

REGISTER_COMPONENT(MoveIfBannerEnabled)

void MoveIfBannerEnabled::ChangeMode(Mode newMode) {
  // The old shift has to be undone while `mode` still names the field it went into; the next OnGui
  // applies it again in the new mode.
  SetShift(0);
  mode = newMode;
}

void MoveIfBannerEnabled::OnGui() {
  if (const auto* canvas = Owner().GetInParents<engine::Canvas>())
    SetShift(Advertising::get().BannerHeight() / canvas->Scale());
}

void MoveIfBannerEnabled::SetShift(float shift) {
  const float change = shift - std::exchange(shift_, shift);
  auto& area = Owner().GetOrAdd<engine::Area>();
  if (mode == Mode::MOVE)
    area.position.y -= change;
  else
    area.margin.high.y += change;
}

}  // namespace Gameplay
