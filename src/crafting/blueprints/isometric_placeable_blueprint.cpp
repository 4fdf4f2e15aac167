#include "crafting/blueprints/isometric_placeable_blueprint.h"

#include "crafting/blueprints/blueprint_look.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "engine/core/clock.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(IsometricPlaceableBlueprint)

using Common::Managers::Manager;
using Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;

IsometricPlaceableBlueprint::Ground IsometricPlaceableBlueprint::GroundAt(Index position) {
  const std::uint16_t id = CellAt(position).GetVoxel();
  const auto& ids = Engine::usefulIDs;
  if (id == Dunmarl::NotLoaded) return Ground::NotLoaded;
  if (id == 0 || id == ids.waterBlockID || id == ids.blueprintID) return Ground::None;
  const Dunmarl::Voxel& type = Engine::GetVoxelType(id);
  if (type.GivesWay() || type.VColliderType == Dunmarl::ColliderType::none ||
      type.blockCategory == Dunmarl::Category::organic)
    return Ground::None;
  return land_.IsGround(position, id) ? Ground::Earth : Ground::Built;
}

/// Searches a column of cells for the top of the natural ground, beginning at the height `from`.
/// Returns nullopt if it finds none or the column isn't loaded.
std::optional<int> IsometricPlaceableBlueprint::TopAt(int x, int z, int from) {
  // The search ends MaxRise cells above `from`, and MaxDepth cells below it.
  constexpr int MaxRise = 40, MaxDepth = 200;
  int y = from;
  auto at = [&](int height) { return GroundAt({x, height, z}); };
  while (at(y) != Ground::Earth) {
    if (at(y) == Ground::NotLoaded || from - y == MaxDepth) return {};
    --y;
  }
  while (at(y + 1) == Ground::Earth && y - from < MaxRise) ++y;
  // If the ceiling is too low for the building, as in a road tunnel, it stands on the hill above,
  // where the player sees it.
  int top = y;
  for (int above = y + 1; above < top + blueprint_->height; ++above) {
    if (at(above) != Ground::Earth) continue;
    if (above - from > MaxRise) return y;
    top = above;
  }
  return top;
}

/// Returns the height for the building's lowest layer, which replaces the top of the ground. On a
/// slope that is the median height; higher ground is dug away.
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
        const Index position{x, y, z};
        // In its lowest layer, the building replaces only the cells where it has a floor.
        const bool changes = y > plan.low.y || plan.Find(position);
        if (changes && GroundAt(position) == Ground::Built) return false;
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
  shownRotation_ = engine::FromEuler({0, 90.0f * float(rotation()), 0});
  look_ = engine::CreateObject("look", &Owner());
  look_->Add<BlueprintLook>().Show(*blueprint_);
  // SnapToGround searches for the ground from the building's floor. The building is raised by half
  // its height, so that its floor is at the player's feet and not in a cave below.
  Owner().SetPosition(glm::round(Owner().Position()) + vec3(0, blueprint_->height / 2, 0));
  SnapToGround();
  shownPosition_ = Owner().Position();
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
  constexpr float EaseRate = 14;  // per second; a higher rate moves the preview faster
  const float fraction = 1 - std::exp(-EaseRate * engine::Clock::UnscaledDelta());
  shownPosition_ = glm::mix(shownPosition_, Owner().Position(), fraction);
  shownRotation_ =
      glm::slerp(shownRotation_, engine::FromEuler({0, 90.0f * float(rotation()), 0}), fraction);
  if (!camera_ || !look_) return;
  // The preview is drawn smaller and nearer by the same factor. That looks the same, but trees and
  // hills in front of the site don't hide it.
  constexpr float Scale = 0.15f;
  const vec3 eye = camera_->Position();
  look_->SetPosition(eye + (shownPosition_ - eye) * Scale);
  look_->SetRotation(shownRotation_);
  look_->SetLocalScale(vec3(Scale));
}

bool IsometricPlaceableBlueprint::OnPlace() {
  bool placed = false;
  // The plan and the inventory are stored together, so that a crash can't lose or double the item.
  engine::Store::Transaction([&] {
    placed = Manager::Get<BlueprintManager>().RegisterBlueprint(Data());
    if (placed) Use();
  });
  return placed;
}
