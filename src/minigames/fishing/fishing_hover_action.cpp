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

/// Offers to fish wherever there is water before the player, and something lets him stand still.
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

  /// Looked for anew when the player has moved or turned to another cell, and now and then, since
  /// the land changes.
  bool NearbyWater() {
    constexpr double Lasts = 0.5;  // seconds
    const engine::Object& body = Player::get()->Owner();
    const engine::vec3 probe = glm::round(body.Position() + body.Forward() * 3.0f);
    if (probe != probed_ || engine::Clock::Time() > goodUntil_) {
      probed_ = probe;
      goodUntil_ = engine::Clock::Time() + Lasts;
      water_ = FishingWater::Ahead(body.Position(), body.Forward());
    }
    return water_.has_value();
  }

  void OnFishing() {
    probed_ = {};
    if (!CanFish() || !NearbyWater()) return;
    auto place = std::make_shared<States::FishingStateStartParameter>();
    place->water = FishingWater::PlaceForFloat(*water_, Player::get()->Owner().Forward());
    Manager::Get<Common::Managers::StateMachineManager>().PushState<States::FishingState>(place);
  }

  engine::vec3 probed_{INFINITY};
  double goodUntil_ = 0;
  std::optional<engine::vec3> water_;
};
static const HoverActionKind<FishingHoverAction> fishing{
    HoverActionType::FISHING, [] {
      return Gameplay::ModelManager::Of<Common::Managers::FishingModule>().IsFishingEnabled();
    }};
