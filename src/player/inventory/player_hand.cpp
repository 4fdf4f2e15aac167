// What blocks ask about the player who builds with them.
#include "common/scene/camera_handle.h"
#include "engine/bodies/capsule_mover.h"
#include "player/progress/progress_counter.h"
#include "ports/player_port.h"

namespace {
struct PlayerHand : Dunmarl::PlayerPort {
  engine::Object* Camera() override {
    engine::Camera* camera = CameraHandle::Main();
    return camera ? &camera->Owner() : nullptr;
  }

  bool StandsIn(const engine::Bounds& space) override {
    engine::Object* camera = Camera();
    auto* body = camera ? camera->GetInParents<engine::CapsuleMover>() : nullptr;
    if (!body || !body->Running() || space.size == engine::vec3(0)) return false;
    // The line in the middle of the capsule. What reaches no higher than a step lifts the player.
    const float half = std::max(body->height / 2 - body->radius, 0.0f);
    const engine::vec3 middle = body->Owner().ToWorld(body->center);
    const engine::vec3 low = middle + engine::Up * std::min(body->stepOffset - half, half);
    const engine::vec3 high = middle + engine::Up * half;
    const engine::vec3 apart = glm::max(glm::max(space.Min() - high, low - space.Max()), 0.0f);
    return glm::length(apart) < body->radius - body->skin;
  }

  void BlockPlaced() override {
    if (auto* counter = ProgressCounter::get()) counter->Increment(Countables::BLOCK_PLACED);
  }
} hand;
}  // namespace
