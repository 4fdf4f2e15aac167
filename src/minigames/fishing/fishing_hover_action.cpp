#include "combat/weapons/armed_player.h"
#include "engine/core/clock.h"
#include "framework/config/model_manager.h"
#include "minigames/fishing/fishing_module.h"
#include "minigames/fishing/fishing_state.h"
#include "minigames/fishing/fishing_water.h"
#include "player/hover/hover_actions_connector.h"
#include "player/player.h"
#include "vehicles/water/boat.h"

using Common::Managers::Manager;

/// Shows the fishing button while the player faces open water, on foot or in a boat, and holds no
/// weapon.
class FishingHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    hoverContext.onFishingAction = ButtonAction::Of<&FishingHoverAction::OnFishing>(*this);
    hoverContext.gameplay().SetButtonAvaibility(GameplayActionButton::FISHING_BUTTON,
                                                CanFish() && NearbyWater());
  }

 private:
  bool CanFish() const {
    const auto& movement = hoverContext.movement();
    const Player* player = Player::get();
    if (!player || movement.isFlying() || movement.Underwater() || movement.inCutscene())
      return false;
    if (const ArmedPlayer* fighter = ArmedPlayer::get(); fighter && fighter->weapon()) return false;
    return !player->Carrier() || FishingWater::PlayersBoat();
  }

  /// Caches the search for water. It is repeated when the player faces another cell, and twice a
  /// second, because blocks can change.
  bool NearbyWater() {
    // The result of a search for water is used for at most this many seconds.
    constexpr double MaxAge = 0.5;
    const engine::Object& body = Player::get()->Owner();
    const engine::vec3 probe = glm::round(body.Position() + body.Forward() * 3.0f);
    if (probe != lastProbe_ || engine::Clock::Time() > cacheExpiry_) {
      lastProbe_ = probe;
      cacheExpiry_ = engine::Clock::Time() + MaxAge;
      water_ = FishingWater::Ahead(body.Position(), body.Forward());
    }
    return water_.has_value();
  }

  void OnFishing() {
    lastProbe_ = {};
    if (!CanFish() || !NearbyWater()) return;
    auto parameter = std::make_shared<States::FishingStateStartParameter>();
    parameter->water = FishingWater::PlaceForFloat(*water_, Player::get()->Owner().Forward());
    Manager::Get<Common::Managers::StateMachineManager>().PushState<States::FishingState>(
        parameter);
  }

  engine::vec3 lastProbe_{INFINITY};
  // The game time in seconds at which the last search for water becomes outdated.
  double cacheExpiry_ = 0;
  std::optional<engine::vec3> water_;
};
static const HoverActionKind<FishingHoverAction> fishing{
    HoverActionType::FISHING, [] {
      return Gameplay::ModelManager::Of<Common::Managers::FishingModule>().IsFishingEnabled();
    }};
