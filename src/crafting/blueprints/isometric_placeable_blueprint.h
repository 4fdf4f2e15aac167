#pragma once

#include "crafting/blueprints/isometric_placeable_object.h"
#include "crafting/blueprints/natural_land.h"
#include "crafting/blueprints/placed_blueprint.h"

/// A building that glides over the land, as it will stand there. It is a picture alone: until it is
/// placed, no cell of the world knows of it.
class IsometricPlaceableBlueprint : public IsometricPlaceableObject {
 public:
  DESCRIBE(IsometricPlaceableBlueprint, IsometricPlaceableObject)

  /// Its front looks to somebody whose view has that yaw.
  void SetBlueprint(std::shared_ptr<Dunmarl::BlueprintData> data, std::string name, float yaw);
  /// The camera that shows it.
  void SetCamera(engine::Object& camera) { camera_ = camera; }

  /// Nobody built anything where it would stand.
  bool IsSiteFree();

  engine::Bounds GetBounds() const override;
  void OnRotate() override;
  bool OnPlace() override;
  void OnLateFrame() override;

 protected:
  void SnapToGround() override;

 private:
  /// Trees and plants are none.
  enum class Ground { None, Earth, Built, NotLoaded };
  Ground GroundAt(Dunmarl::Index place);
  std::optional<int> TopAt(int x, int z, int from);
  int FindLevel(const BlueprintBox& box);
  BlueprintBox Box() const;
  PlacedBlueprintData Data() const;

  NaturalLand land_;
  std::shared_ptr<Dunmarl::BlueprintData> blueprint_;
  std::string dataName_;
  engine::Ref<engine::Object> look_, camera_;
  // Where it is seen, on its way to where it is
  engine::vec3 seenAt_{0};
  engine::quat seenTurned_ = engine::NoTurn;
};
