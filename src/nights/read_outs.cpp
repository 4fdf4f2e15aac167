// The HUD elements of the survival mode.
#include "combat/object_indicator.h"
#include "combat/strike.h"
#include "combat/weapons/armed_player.h"
#include "combat/weapons/point_to.h"
#include "common/core/fill_in.h"
#include "common/scene/camera_handle.h"
#include "engine/bodies/physics.h"
#include "engine/canvas/area.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translations_manager.h"
#include "mobs/spawning/mobs_manager.h"
#include "nights/hunger.h"
#include "nights/survival_manager.h"
#include "screens/play/picture_row.h"
#include "sky/sun_controller.h"
#include "voxel/core/engine.h"

namespace {
using Common::Managers::Manager;
using engine::vec2, engine::vec3;

template <class T>
const T* GetFromPlayer() {
  const Player* player = Player::get();
  return player ? player->Owner().Get<T>() : nullptr;
}

class HungerRow : public States::PictureRow {
 public:
  DESCRIBE(HungerRow, PictureRow)
  bool Wanted() const override { return GetFromPlayer<Hunger>(); }
  void OnGui() override {
    if (const auto* hunger = GetFromPlayer<Hunger>())
      SetLevel(hunger->feedLevel(), Hunger::maxFeed);
    PictureRow::OnGui();
  }
};
REGISTER_COMPONENT(HungerRow)

/// Shows the number of the day or night, and how much of it has passed.
class DayReadOut : public States::HudElement {
 public:
  engine::Ref<engine::Text> words;
  engine::Ref<engine::Image> passed;
  engine::Ref<engine::Object> sun, moon;
  DESCRIBE(DayReadOut, HudElement, words, passed, sun, moon)
  REQUIRED(words, passed, sun, moon)

  bool Wanted() const override { return Manager::Contains<Gameplay::SurvivalManager>(); }
  void OnGui() override {
    auto& nights = Manager::Get<Gameplay::SurvivalManager>();
    const bool isDark = SunController::IsNightNow();
    sun->SetActive(!isDark);
    moon->SetActive(isDark);
    passed->fillAmount = nights.PhaseProgress();
    words->text = Common::Utils::FillIn(nights.PhaseName(), std::to_string(nights.nights() + 1));
  }
};
REGISTER_COMPONENT(DayReadOut)

/// Shows arrows to nearby enemies that the player can't see, to objects with an ObjectIndicator,
/// and a signpost to the start position once that is far away.
class Indicator : public States::HudElement {
 public:
  float radiusFromCenter = 0.6f;  // the ring of markers, as a fraction of half the widget's height
  float maxDistanceToFade = 200;  // the distance up to which an ObjectIndicator gets a marker
  float enemyDistance = 30;       // the distance up to which other enemies get a marker
  float homeFrom = 50;            // the distance from which the start position gets a signpost
  engine::Ref<engine::Object> enemy;            // the marker that is copied for each target
  engine::Ref<engine::Object> home, homeArrow;  // the signpost, and what turns on it
  engine::Ref<engine::Text> homeDistance;
  // How far the signpost moves to the sides and upwards. It stays above the horizon, so that it
  // doesn't cover what the player aims at.
  vec2 homeRing{380, 60};
  DESCRIBE(Indicator, HudElement, radiusFromCenter, maxDistanceToFade, enemyDistance, homeFrom,
           enemy, home, homeArrow, homeDistance, homeRing)
  REQUIRED(enemy, home, homeArrow, homeDistance)

  bool Wanted() const override { return Player::get() && MobsManager::get(); }
  void OnGui() override {
    const Player* player = Player::get();
    auto* mobs = MobsManager::get();
    if (!player || !mobs) return;
    const float radius = radiusFromCenter * Owner().Get<engine::Area>()->Size().y / 2;
    std::size_t used = 0;
    auto pointTo = [&](vec3 position, float maxDistance) {
      const vec3 offset = position - player->Feet();
      const float nearness = 1 - glm::length(offset) / maxDistance;
      if (nearness <= 0 || (IsOnScreen(*player, offset) && !IsBehindFigure(position))) return;
      if (used == markers_.size()) markers_.push_back(engine::Instantiate(*enemy, &Owner()));
      engine::Object& marker = *markers_[used++];
      marker.SetActive(true);
      PointTo(marker, offset, radius);
      marker.SetLocalScale(vec3(0.6f + 0.7f * nearness));
      marker.Get<engine::Image>()->color.a = std::min(0.6f + nearness, 1.0f);
    };
    for (const auto& mob : mobs->spawnedMobs()) {
      const auto* health = mob->Owner().Get<Health>();
      if (Combat::IsEnemy(mob->Owner()) && !(health && health->IsDead()))
        pointTo(mob->groundPosition(),
                mob->Owner().Get<ObjectIndicator>() ? maxDistanceToFade : enemyDistance);
    }
    for (const auto* marked : engine::FindAll<ObjectIndicator>())
      if (!Combat::IsEnemy(marked->Owner())) pointTo(marked->Owner().Position(), maxDistanceToFade);
    for (; used < markers_.size(); ++used) markers_[used]->SetActive(false);

    const auto* world = Dunmarl::Engine::EngineInstance.Get();
    ShowWayHome(world ? world->startPlayerPosition - player->Feet() : vec3(0));
  }

 private:
  void ShowWayHome(vec3 offset) const {
    const float distance = glm::length(offset);
    home->SetActive(distance > homeFrom);
    if (!home->ActiveSelf()) return;
    homeDistance->text = std::to_string(int(distance)) + " m";
    PointTo(*homeArrow, offset, 1);
    vec2 direction = std::exchange(homeArrow->Get<engine::Area>()->position, vec2(0));
    // If home is behind the player, the signpost stays at the side to which he should turn. Below
    // it would cover him.
    if (direction.y < 0) direction = {direction.x < 0 ? -1 : 1, 0};
    home->Get<engine::Area>()->position = homeRing * direction;
  }
  /// True if an object in this direction is on the screen.
  static bool IsOnScreen(const Player& player, vec3 offset) {
    // The cosine of the angle between the middle of the view and the left or right edge of the
    // screen.
    constexpr float ScreenEdge = 0.72f;
    const vec3 forward = player.Eyes().Forward();
    return glm::dot(engine::Normalized(vec3(offset.x, 0, offset.z)),
                    engine::Normalized(vec3(forward.x, 0, forward.z))) > ScreenEdge;
  }
  /// True if the player's own figure hides an enemy at `feet` in the third-person view.
  static bool IsBehindFigure(vec3 feet) {
    using namespace engine;
    const Camera* camera = CameraHandle::Main();
    if (!camera) return false;
    const vec3 from = camera->Owner().Position(), offset = feet + Up - from;
    if (offset == vec3(0)) return false;
    const auto hit = Physics::Ray(from, offset, glm::length(offset),
                                  {Layer::Mask(Layer::IgnoreRaycast), Triggers::Ignored});
    return hit && Combat::IsPlayer(*hit->object);
  }
  std::vector<engine::Ref<engine::Object>> markers_;
};
REGISTER_COMPONENT(Indicator)

}  // namespace
