// The base class of everything that the player drives, sails or flies. It handles getting in and
// out, the camera, steering input, mounted weapons, headlights, hit points, and returning to the
// inventory. Derive from it and apply forces in `Drive`:
//
//   class Raft : public VehicleController {
//    public:
//     DESCRIBE(Raft, VehicleController)
//     void Drive() override { body().AddForce(Owner().Forward() * steering().y * 500.0f); }
//   };
//   REGISTER_COMPONENT(Raft)
//
// A vehicle's template builds on content/vehicles/vehicle.xml; see docs/adding-a-feature.md.
#pragma once

#include "common/scene/lens.h"
#include "engine/animation/curve.h"
#include "engine/bodies/body.h"
#include "engine/core/template.h"
#include "engine/sound/sound.h"
#include "player/hover/hover_action.h"
#include "player/movement/player_controller.h"
#include "ports/made_from_block.h"
#include "ports/quests.h"
#include "screens/play/gameplay_state_connector.h"
#include "vehicles/driver_view.h"
#include "worlds/storage/chunk_records.h"

/// The driver's input. The stick values are smoothed, so that a key press doesn't jerk the wheel.
struct Steering {
  float x = 0, y = 0;  // the stick, -1 to 1; positive is right and forward
  bool isThrustHold = false, isAscendHold = false, isDescendHold = false;
};

class VehicleController : public engine::Component,
                          public DrivenVehicle,
                          public Removable,
                          public Remembered,
                          public Dunmarl::MadeFromBlock {
 public:
  engine::Ref<engine::Object> seat;  // marks where the driver's hips are
  // Optional children with colliders: the first is active while parked, the second while driven.
  engine::Ref<engine::Object> colliderStatic, colliderRide;
  engine::Ref<engine::Object> lights;  // the vehicle's lights, active while it is driven at night
  engine::vec3 cameraPosition{0, 1.5f, -6};  // the default view's offset from the driver's eyes
  engine::vec3 insideCameraPosition{0};      // first-person offset from the driver's eyes
  float lookDown = 11;                       // the default view's downward pitch, in degrees
  /// Maps the result of `UpdateFov`, usually the speed as a fraction of `maxVelocity`, to the
  /// degrees added to the camera's field of view.
  engine::Curve fovChangeType = engine::Curve::Line(0, 0, 1, 12);
  /// The point that an orbit or chase camera looks at, in the vehicle's space.
  engine::vec3 cameraPivot{0};
  float maxVelocity = 50;  // the top speed, in units a second
  /// The effect spawned when the vehicle is wrecked.
  std::shared_ptr<engine::Template> wreckedTemplate;
  std::shared_ptr<engine::Sound> engineTurnOnClip;  // played when the player gets in
  DESCRIBE(VehicleController, engine::Component, seat, colliderStatic, colliderRide, lights,
           cameraPosition, insideCameraPosition, lookDown, fovChangeType, cameraPivot, maxVelocity,
           wreckedTemplate, engineTurnOnClip)

  /// Returns the vehicle that the player sits in, or null.
  static VehicleController* Driven();
  bool isInUse() const { return isInUse_; }
  /// While claimed, the driver's arms are not drawn on the wheel, because they hold something else.
  Common::Claims handsOffWheel;

  /// Seats the player in this vehicle, after leaving any other one.
  void VehicleActivate();
  void BeginAt(engine::vec3 position, float yaw) override;
  /// Lets the player out at a free position beside the vehicle.
  void StopUsing() override;

  /// Removes the vehicle from the world and returns it to the player's inventory, as digging it up
  /// does. A driver gets out first.
  void OnVehicleDestroy() override { Remove(Leaving::Taken); }
  /// Destroys the vehicle with its wreck effect; it doesn't return to the inventory. A driver gets
  /// out first.
  void Wreck();

  /// Finds a spawn position near `position` that suits this vehicle and is clear of other vehicles.
  /// Returns none if there is no such position. It can also be called on a template.
  std::optional<engine::vec3> FreePositionNear(engine::vec3 position) const;
  virtual bool isWaterVehicle() const { return false; }
  /// Whether the HUD offers the thrust button, or for a helicopter ascend and descend.
  virtual bool NeedThrust() const { return false; }

  engine::Body& body() const { return *body_; }
  const Steering& steering() const { return steering_; }
  /// The speed along the vehicle's forward axis, in units a second; negative in reverse.
  float GetForwardVelocity() const { return glm::dot(body_->Velocity(), Owner().Forward()); }

  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnLateFrame() override;
  void OnDisabled() override;

  // Callbacks for digging, spawning from a block, and saving with the chunk
  void OnDig() override { OnVehicleDestroy(); }
  void InitAfterSpawnByPlayer(std::uint16_t block) override;
  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  void OnLeave(Leaving how) override;
  bool Stays() const override { return isInUse_; }

 protected:
  /// Returns the nearest position where the terrain has room for this vehicle, or none.
  virtual std::optional<engine::vec3> RoomInTerrainNear(engine::vec3 position) const;
  /// Applies the driver's input for one physics step. Called only while the player drives.
  virtual void Drive() {}
  /// Runs one physics step of the parked vehicle, for example to keep a boat afloat.
  virtual void Rest() {}
  /// Called when the player has got in (true) or is getting out (false).
  virtual void OnDriver(bool /*sits*/) {}
  /// True while the driver has a weapon selected. The view then stays where the driver aims.
  static bool IsAiming();
  /// Returns the value, from 0 to about 1, at which `fovChangeType` is read. Called once a frame.
  virtual float UpdateFov() { return glm::length(body_->Velocity()) / maxVelocity; }
  /// Slows the body down to `maxVelocity` if it is faster.
  void LimitSpeed() const;
  DriverView& view() { return view_; }
  /// The kind of travel that quests count this vehicle's distance as.
  virtual Quests::Way TravelsBy() const { return Quests::Way::DRIVING; }

 private:
  void Remove(Leaving how);
  void UseColliders();
  bool OverlapsVehicleAt(engine::vec3 position) const;
  void ReadInput();
  bool WaitForTerrain();
  void ReturnFromBelowTheWorld();
  void PushCreaturesAside();
  void SlideOffVehicles();
  void ReportTravel();
  int CraftableId() const;  // the id of the recipe that makes this vehicle; -1 if there is none

  engine::Ref<engine::Body> body_;
  bool isInUse_ = false;
  int spawnedByBlock_ = -1;    // the id of the block that spawned this vehicle; -1 if no block did
  Steering input_, steering_;  // the driver's raw input, and its smoothed version
  double nextPushTime_ = 0;  // the game time from which the vehicle may push creatures aside again
  DriverView view_;
  Lens::Change fovChange_;  // widens the camera's field of view as the vehicle speeds up
  /// Where the vehicle was when its travel was last measured for quests.
  engine::vec3 lastPosition_{0};
  /// The fraction of a unit driven that VehicleDistance quests haven't counted yet.
  float unreportedDistance_ = 0;
};
