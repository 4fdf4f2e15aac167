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
    const auto looks = sail->Children();
    const int last = int(looks.size()) - 1, now = std::min(int(lost * float(looks.size())), last);
    for (int i = 0; i <= last; ++i) looks[i]->SetActive(i == now);
  }
}

void SinkingShip::Begin(engine::Object& hull, const std::string& effect) {
  engine::Scene& world = hull.GetScene();
  const vec3 place = hull.Position();
  hull.SetParent(nullptr);
  hull.MoveToScene(world);
  hull.Add<SinkingShip>();
  engine::Object* bubbles = engine::Instantiate(effect);
  if (!bubbles) return;
  bubbles->MoveToScene(world);
  bubbles->SetPosition(place);
  bubbles->GetOrAdd<Common::Behaviours::DestroyAfter>().delay = 8;
}

void SinkingShip::OnCreated() {
  from_ = Owner().Position();
  angles_ = Owner().Angles();
  leans_ = engine::Random::Range(0, 2) ? 1.0f : -1.0f;
  for (auto* part : Owner().GetAllInChildren<engine::Collider>()) part->SetEnabled(false);
  for (engine::Object* child : Owner().Children())
    if (child->Name().ends_with("Sail")) sails_.emplace_back(child, child->LocalPosition());
}

/// First the sails, then the ship, which floats for a moment on its side.
void SinkingShip::OnFrame() {
  constexpr float SailsDown = 1.1f, FloatsFor = 1.2f, Sinks = 5, Deep = 9, Leans = 34, Bow = 16;
  passed_ += engine::Clock::Delta();
  const float down = engine::Clamp01(passed_ / SailsDown);
  for (auto& [sail, hung] : sails_) {
    if (!sail) continue;
    sail->SetLocalPosition(hung * vec3(1, 1 - 0.62f * down * down, 1));
    sail->SetLocalScale({1, 1 - 0.7f * down * down, 1});
  }
  const float part = engine::Clamp01((passed_ - FloatsFor) / Sinks),
              lean = engine::Clamp01(passed_ / (FloatsFor + Sinks / 2));
  Owner().SetAngles(angles_ + vec3(-Bow * part, 0, -leans_ * Leans * lean * (2 - lean)));
  Owner().SetPosition(from_ - engine::Up * (Deep * part * part));
  if (part >= 1) engine::Destroy(&Owner());
}
