#pragma once

#include "crafting/blueprints/isometric_placeable_object.h"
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

  engine::Bounds GetBounds() const override;
  void OnRotate() override;
  bool OnPlace() override;
  void OnLateFrame() override;

 protected:
  void SnapToGround() override;

 private:
  BlueprintBox Box() const;

  std::shared_ptr<Dunmarl::BlueprintData> blueprint_;
  std::string dataName_;
  engine::Ref<engine::Object> look_, camera_;
  // Where it is seen, on its way to where it is
  engine::vec3 seenAt_{0};
  engine::quat seenTurned_ = engine::NoTurn;
};
