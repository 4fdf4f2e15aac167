/*
 * Repairs damaged vehicles for resources. Each update picks a parked, damaged vehicle within reach
 * as the target and offers the fix button; the button's callback then works on that stored target.
 * Fixable takes the payment and raises the Health on its own object, while the hover action keeps
 * the wait between repairs and shows the result as a toast.
 */
#include "vehicles/fixable.h"

#include "combat/health.h"
#include "common/core/fill_in.h"
#include "engine/core/clock.h"
#include "engine/core/utf.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "player/hover/hover_actions_connector.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "ports/survival.h"
#include "screens/popups/toast_manager.h"
#include "vehicles/vehicle_controller.h"

REGISTER_COMPONENT(Fixable)

bool Fixable::IsDamaged() const {
  const auto* health = Owner().Get<Health>();
  return health && health->hp() < health->maxHp;
}

bool Fixable::TryFix() const {
  PlayerItems& bag = PlayerData::get().playerItems;
  if (bag.GetResourcesCount(resourceId) < resourceRequired) return false;
  // The price is taken in full or not at all. A nearly whole vehicle costs the same: at 95 of 100
  // hp, a repair of 10 ends at 100.
  bag.AddResource(resourceId, -resourceRequired);
  Fix(false);
  return true;
}

void Fixable::Fix(bool toMaxHp) const {
  if (auto* health = Owner().Get<Health>())
    health->SetHp(toMaxHp ? health->maxHp : std::min(health->hp() + hpPerFix, health->maxHp));
  if (fixSound) Gameplay::Audio::MixersManager::Play(fixSound);
}

namespace {
using enum GameplayActionButton;

/// Offers to repair the damaged vehicle that the player aims at or stands before. It is not offered
/// to a driver, nor during a night of monsters.
class FixVehicleHoverAction : public HoverAction {
 public:
  explicit FixVehicleHoverAction(HoverActionsConnector& context) : HoverAction(context) {
    context.gameplay().SetButtonCallback(FIX_BUTTON,
                                         ButtonAction::Of<&FixVehicleHoverAction::OnFix>(*this));
  }

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    // Cleared first, so that the early return below leaves OnFix without a target while the player
    // drives or at night.
    fixingTarget_ = nullptr;
    if (VehicleController::Driven() || Survival::get().nightActivated()) return;
    // Water may lie between the player and his ship.
    constexpr NearRange Range{.distance = 5, .touch = 2};
    const auto isDamaged = [](const Fixable& fixable) {
      const auto* vehicle = fixable.Owner().GetInChildren<VehicleController>();
      return vehicle && !vehicle->isInUse() && fixable.IsDamaged();
    };
    fixingTarget_ = FindTarget<Fixable>(aim, Range, isDamaged).thing;
    if (fixingTarget_) hoverContext.gameplay().SetButtonAvaibility(FIX_BUTTON, true);
  }

 private:
  void OnFix() {
    constexpr double FIX_CD = 1;  // seconds between two repairs
    const double now = engine::Clock::Time();
    // The target was chosen in an earlier Update and may have been repaired since, so its damage
    // is checked again on the press.
    if (!fixingTarget_ || !fixingTarget_->IsDamaged() || now < nextFix_) return;
    if (!fixingTarget_->TryFix())
      return ShowMessage("fixing.no.resources", "Not enough {0}!",
                         CraftingCatalogue::get().GetResourceTitle(fixingTarget_->resourceId));
    // Only a paid repair starts the wait; a try without enough resources can be repeated at once.
    nextFix_ = now + FIX_CD;
    if (!fixingTarget_->IsDamaged()) return ShowMessage("fixing.full", "Fully fixed!");
    const auto* health = fixingTarget_->Owner().Get<Health>();
    // For example, 45 of 60 hp shows as 75.
    const int percent = engine::RoundToInt(100 * health->hp() / health->maxHp);
    ShowMessage("fixing.part", "{0}% whole", std::to_string(percent));
  }
  static void ShowMessage(const char* key, const char* english, const std::string& value = {}) {
    using namespace Common::Managers;
    Manager::Get<ToastManager>().ShowToast(engine::Utf::ToUpper(
        Common::Utils::FillIn(TranslationsManager::GetText(key, english), value)));
  }

  engine::Ref<Fixable> fixingTarget_;
  double nextFix_ = 0;
};
const HoverActionKind<FixVehicleHoverAction> repairs{HoverActionType::VEHICLE_FIX};
}  // namespace
