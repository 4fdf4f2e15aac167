#include "crafting/blueprints/isometric_placeable_blueprint.h"

#include "crafting/blueprints/blueprint_look.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "engine/core/clock.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(IsometricPlaceableBlueprint)

using Common::Managers::Manager;
using Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;

IsometricPlaceableBlueprint::Ground IsometricPlaceableBlueprint::GroundAt(Index place) {
  const std::uint16_t id = CellAt(place).GetVoxel();
  const auto& ids = Engine::usefulIDs;
  if (id == Dunmarl::NotLoaded) return Ground::NotLoaded;
  if (id == 0 || id == ids.waterBlockID || id == ids.blueprintID) return Ground::None;
  const Dunmarl::Voxel& type = Engine::GetVoxelType(id);
  if (type.GivesWay() || type.VColliderType == Dunmarl::ColliderType::none ||
      type.blockCategory == Dunmarl::Category::organic)
    return Ground::None;
  return land_.IsGround(place, id) ? Ground::Earth : Ground::Built;
}

/// The highest cell of the ground in a column. None if no land is loaded.
std::optional<int> IsometricPlaceableBlueprint::TopAt(int x, int z, int from) {
  constexpr int Highest = 40, Deepest = 200;
  int y = from;
  auto at = [&](int height) { return GroundAt({x, height, z}); };
  while (at(y) != Ground::Earth) {
    if (at(y) == Ground::NotLoaded || from - y == Deepest) return {};
    --y;
  }
  while (at(y + 1) == Ground::Earth && y - from < Highest) ++y;
  return y;
}

/// Where the lowest layer belongs: in place of the top of the earth, of which half may be higher
/// and is dug away.
int IsometricPlaceableBlueprint::FindLevel(const BlueprintBox& box) {
  std::vector<int> tops;
  for (int x = box.low.x; x <= box.high.x; ++x)
    for (int z = box.low.z; z <= box.high.z; ++z)
      if (auto top = TopAt(x, z, box.low.y)) tops.push_back(*top);
  if (tops.empty()) return box.low.y;
  auto middle = tops.begin() + std::ptrdiff_t(tops.size() / 2);
  std::ranges::nth_element(tops, middle);
  return *middle;
}

bool IsometricPlaceableBlueprint::IsSiteFree() {
  const PlacedBlueprint plan(Data(), blueprint_);
  for (int y = plan.low.y; y <= plan.high.y; ++y)
    for (int x = plan.low.x; x <= plan.high.x; ++x)
      for (int z = plan.low.z; z <= plan.high.z; ++z) {
        const Index place{x, y, z};
        // Around its floor the land stays as it is.
        const bool changes = y > plan.low.y || plan.Find(place);
        if (changes && GroundAt(place) == Ground::Built) return false;
      }
  return true;
}

PlacedBlueprintData IsometricPlaceableBlueprint::Data() const {
  PlacedBlueprintData data;
  data.position = Owner().Position();
  data.rotation = rotation();
  data.dataName = dataName_;
  data.craftableId = craftableId;
  data.meaningfulSize = {blueprint_->width, blueprint_->height, blueprint_->depth};
  return data;
}

void IsometricPlaceableBlueprint::SetBlueprint(std::shared_ptr<Dunmarl::BlueprintData> data,
                                               std::string name, float yaw) {
  blueprint_ = std::move(data);
  dataName_ = std::move(name);
  for (int quarters = engine::RoundToInt(yaw / 90) & 3; quarters > 0; --quarters)
    IsometricPlaceableObject::OnRotate();
  seenTurned_ = engine::FromEuler({0, 90.0f * float(rotation()), 0});
  look_ = engine::CreateObject("look", &Owner());
  look_->Add<BlueprintLook>().Show(*blueprint_);
  // Its floor is at his feet, whatever is below what he stands on.
  Owner().SetPosition(glm::round(Owner().Position()) + vec3(0, blueprint_->height / 2, 0));
  SnapToGround();
  seenAt_ = Owner().Position();
}

BlueprintBox IsometricPlaceableBlueprint::Box() const {
  return {*blueprint_, Index(Owner().Position()), rotation()};
}

engine::Bounds IsometricPlaceableBlueprint::GetBounds() const {
  const BlueprintBox box = Box();
  return engine::Bounds::Between(box.low.ToVector3() - 0.5f, box.high.ToVector3() + 0.5f);
}

void IsometricPlaceableBlueprint::SnapToGround() {
  const BlueprintBox box = Box();
  vec3 position = Owner().Position();
  position.y += float(FindLevel(box) - box.low.y);
  Owner().SetPosition(position);
}

void IsometricPlaceableBlueprint::OnRotate() {
  IsometricPlaceableObject::OnRotate();
  SnapToGround();
}

void IsometricPlaceableBlueprint::OnLateFrame() {
  constexpr float Quickness = 14;
  const float part = 1 - std::exp(-Quickness * engine::Clock::UnscaledDelta());
  seenAt_ = glm::mix(seenAt_, Owner().Position(), part);
  seenTurned_ = glm::slerp(seenTurned_, engine::FromEuler({0, 90.0f * float(rotation()), 0}), part);
  if (!camera_ || !look_) return;
  // Smaller and so much nearer: that looks the same, but trees and hills before it don't hide it.
  constexpr float Nearer = 0.15f;
  const vec3 eye = camera_->Position();
  look_->SetPosition(eye + (seenAt_ - eye) * Nearer);
  look_->SetRotation(seenTurned_);
  look_->SetLocalScale(vec3(Nearer));
}

bool IsometricPlaceableBlueprint::OnPlace() {
  bool placed = false;
  // The plan and the player's things are stored as a whole.
  engine::Store::Transaction([&] {
    placed = Manager::Get<BlueprintManager>().RegisterBlueprint(Data());
    if (placed) Use();
  });
  return placed;
}
