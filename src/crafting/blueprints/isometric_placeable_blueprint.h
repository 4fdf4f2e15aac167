#pragma once

#include "crafting/blueprints/isometric_placeable_object.h"
#include "crafting/blueprints/natural_land.h"
#include "crafting/blueprints/placed_blueprint.h"

/// The movable preview of a building. It is only a mesh: no cell of the world changes until it is
/// placed.
class IsometricPlaceableBlueprint : public IsometricPlaceableObject {
 public:
  DESCRIBE(IsometricPlaceableBlueprint, IsometricPlaceableObject)

  /// Sets the building and turns its front towards a viewer with this yaw, in degrees.
  void SetBlueprint(std::shared_ptr<Dunmarl::BlueprintData> data, std::string name, float yaw);
  /// Sets the camera that looks at the preview. The preview is drawn shrunk and close to it, so
  /// that hills and trees don't hide it.
  void SetCamera(engine::Object& camera) { camera_ = camera; }

  /// Whether the space that the previewed building would fill is free of built blocks. Terrain,
  /// trees and plants don't count.
  bool IsSiteFree();

  engine::Bounds GetBounds() const override;
  void OnRotate() override;
  bool OnPlace() override;
  void OnLateFrame() override;

 protected:
  void SnapToGround() override;

 private:
  /// What a cell counts as when a building is placed. Air, water, trees and plants are None.
  enum class Ground { None, Earth, Built, NotLoaded };
  Ground GroundAt(Dunmarl::Index position);
  std::optional<int> TopAt(int x, int z, int from);
  int FindLevel(const BlueprintBox& box);
  BlueprintBox Box() const;
  PlacedBlueprintData Data() const;

  NaturalLand land_;
  std::shared_ptr<Dunmarl::BlueprintData> blueprint_;
  std::string dataName_;
  engine::Ref<engine::Object> look_, camera_;
  // The displayed position and rotation, which ease towards the real ones
  engine::vec3 shownPosition_{0};
  engine::quat shownRotation_ = engine::NoTurn;
};
