#include "combat/ship_damage.h"

#include "common/scene/timed.h"
#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "engine/core/template.h"

REGISTER_COMPONENT(ShipSailsDestruction)
REGISTER_COMPONENT(SinkingShip)

using engine::vec3;

void ShipSailsDestruction::OnStart() {
  if (auto* health = Owner().Get<Health>()) health->onHpChangeAction.Add(*this, [this] { Show(); });
  Show();
}

void ShipSailsDestruction::Show() const {
  const auto* health = Owner().Get<Health>();
  const float lost = health ? engine::Clamp01(1 - health->hp() / health->maxHp) : 0;
  for (engine::Object* sail : sails) {
    if (!sail) continue;
    const auto stages = sail->Children();
    const int last = int(stages.size()) - 1, now = std::min(int(lost * float(stages.size())), last);
    for (int i = 0; i <= last; ++i) stages[i]->SetActive(i == now);
  }
}

void SinkingShip::Begin(engine::Object& hull, const std::string& effect) {
  engine::Scene& world = hull.GetScene();
  const vec3 position = hull.Position();
  hull.SetParent(nullptr);
  hull.MoveToScene(world);
  hull.Add<SinkingShip>();
  engine::Object* bubbles = engine::Instantiate(effect);
  if (!bubbles) return;
  bubbles->MoveToScene(world);
  bubbles->SetPosition(position);
  bubbles->GetOrAdd<Common::Behaviours::DestroyAfter>().delay = 8;
}

void SinkingShip::OnCreated() {
  startPosition_ = Owner().Position();
  startAngles_ = Owner().Angles();
  side_ = engine::Random::Range(0, 2) ? 1.0f : -1.0f;
  for (auto* collider : Owner().GetAllInChildren<engine::Collider>()) collider->SetEnabled(false);
  for (engine::Object* child : Owner().Children())
    if (child->Name().ends_with("Sail")) sails_.emplace_back(child, child->LocalPosition());
}

/// The sails come down while the hull leans over. It floats for a moment before it sinks.
void SinkingShip::OnFrame() {
  // The sails come down in SailsTime seconds. The hull begins to sink after FloatTime seconds, and
  // is gone SinkTime seconds later.
  constexpr float SailsTime = 1.1f, FloatTime = 1.2f, SinkTime = 5;
  // The hull sinks by Depth units. It leans by Roll degrees to one side and by Pitch degrees
  // lengthwise.
  constexpr float Depth = 9, Roll = 34, Pitch = 16;
  elapsed_ += engine::Clock::Delta();
  const float down = engine::Clamp01(elapsed_ / SailsTime);
  for (auto& [sail, hung] : sails_) {
    if (!sail) continue;
    sail->SetLocalPosition(hung * vec3(1, 1 - 0.62f * down * down, 1));
    sail->SetLocalScale({1, 1 - 0.7f * down * down, 1});
  }
  const float sunk = engine::Clamp01((elapsed_ - FloatTime) / SinkTime),
              lean = engine::Clamp01(elapsed_ / (FloatTime + SinkTime / 2));
  Owner().SetAngles(startAngles_ + vec3(-Pitch * sunk, 0, -side_ * Roll * lean * (2 - lean)));
  Owner().SetPosition(startPosition_ - engine::Up * (Depth * sunk * sunk));
  if (sunk >= 1) engine::Destroy(&Owner());
}
