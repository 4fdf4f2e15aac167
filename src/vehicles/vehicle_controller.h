// Base of everything that the player drives, sails or flies: getting in and out, the camera behind
// it, the steering, the weapons on it, lights at night, hit points, and whose it is. Derive from it
// and say in `Drive` how it moves:
//
//   class Raft : public VehicleController {
//    public:
//     DESCRIBE(Raft, VehicleController)
//     void Drive() override { body().AddForce(Owner().Forward() * steering().y * 500.0f); }
//   };
//   REGISTER_COMPONENT(Raft)
//
// Its template is like content/vehicles/vehicle.xml. docs/adding-a-feature.md tells the rest.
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

/// What the driver's hands want. Keys move the wheel softly.
struct Steering {
  float x = 0, y = 0;  // to the right and ahead, -1..1
  bool isThrustHold = false, isAscendHold = false, isDescendHold = false;
};

class VehicleController : public engine::Component,
                          public DrivenVehicle,
                          public Removable,
                          public Remembered,
                          public Dunmarl::MadeFromBlock {
 public:
  engine::Ref<engine::Object> seat;  // the driver's hips are there
  // Each has colliders of its own; none if the same ones serve both
  engine::Ref<engine::Object> colliderStatic, colliderRide;  // while it is parked, and driven
  engine::Ref<engine::Object> lights;                        // on while it is driven at night
  engine::vec3 cameraPosition{0, 1.5f, -6};                  // behind the driver, from his eyes
  engine::vec3 insideCameraPosition{0};                      // the same for his own view
  float lookDown = 11;                                       // degrees
  engine::Curve fovChangeType =                              // degrees that the driver sees wider,
      engine::Curve::Line(0, 0, 1, 12);                      // by the part of the highest speed
  engine::vec3 cameraPivot{0};  // local point that an orbit or chase camera looks at
  float maxVelocity = 50;       // units a second
  std::shared_ptr<engine::Template> wreckedTemplate;  // an effect
  std::shared_ptr<engine::Sound> engineTurnOnClip;    // when somebody gets in
  DESCRIBE(VehicleController, engine::Component, seat, colliderStatic, colliderRide, lights,
           cameraPosition, insideCameraPosition, lookDown, fovChangeType, cameraPivot, maxVelocity,
           wreckedTemplate, engineTurnOnClip)

  /// The one that the player sits in; none on foot.
  static VehicleController* Driven();
  bool isInUse() const { return isInUse_; }
  /// While claimed, the driver's arms are not drawn on the wheel, because they hold something else.
  Common::Claims handsOffWheel;

  /// The player takes the wheel, and leaves what he drove before.
  void VehicleActivate();
  void BeginAt(engine::vec3 place, float yaw) override;
  /// He gets out beside it.
  void StopUsing() override;

  // How it leaves the land. Whoever drives it gets out first.
  /// Back into the player's bag.
  void OnVehicleDestroy() override { Go(Leaving::Taken); }
  /// For ever.
  void Wreck();

  /// Finds a spawn position near `place` that suits this vehicle and is clear of other vehicles.
  /// Returns none if there is no such position. It can also be called on a template.
  std::optional<engine::vec3> PlaceNear(engine::vec3 place) const;
  virtual bool isWaterVehicle() const { return false; }
  /// Whether the HUD offers the thrust button, or for a helicopter ascend and descend.
  virtual bool NeedThrust() const { return false; }

  engine::Body& body() const { return *body_; }
  const Steering& steering() const { return steering_; }
  /// How fast it goes ahead; below 0 backwards.
  float GetForwardVelocity() const { return glm::dot(body_->Velocity(), Owner().Forward()); }

  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnLateFrame() override;
  void OnDisabled() override;

  // Roles
  void OnDig() override { OnVehicleDestroy(); }
  void InitAfterSpawnByPlayer(std::uint16_t block) override;
  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  void OnLeave(Leaving how) override;
  bool Stays() const override { return isInUse_; }

 protected:
  /// Returns the nearest position where the terrain has room for this vehicle, or none.
  virtual std::optional<engine::vec3> RoomInTerrainNear(engine::vec3 place) const;
  /// Each physics step, while somebody drives it.
  virtual void Drive() {}
  /// Each physics step, while nobody does: a boat floats.
  virtual void Rest() {}
  /// Somebody got in, or out.
  virtual void OnDriver(bool /*sits*/) {}
  /// The driver shoots, and looks around for himself; else the view goes along with the vehicle.
  static bool IsAiming();
  /// Tells a player with a keyboard which keys it needs beside the common ones.
  static void Tell(const char* key, const char* english);
  /// Returns the value from 0 to 1 at which `fovChangeType` is read. Called once a frame.
  virtual float UpdateFov() { return glm::length(body_->Velocity()) / maxVelocity; }
  /// Slows the body down to `maxVelocity` if it is faster.
  void LimitSpeed() const;
  DriverView& view() { return view_; }
  /// What quests count its way as.
  virtual Quests::Way TravelsBy() const { return Quests::Way::DRIVING; }

 private:
  void Go(Leaving how);
  void UseColliders();
  bool OverlapsVehicleAt(engine::vec3 place) const;
  void Steer();
  bool WaitsForLand();
  void Rescue();
  void PushAside();
  void ClimbDown();
  void InformOnMovement();
  int CraftableId() const;  // -1 for none

  engine::Ref<engine::Body> body_;
  bool isInUse_ = false;
  int spawnedByBlock_ = -1;  // that it was made from; -1 for none
  Steering wish_, steering_;
  double nextPush_ = 0;  // time when the next creatures in the way can be pushed
  DriverView view_;
  Lens::Change wide_;
  engine::vec3 lastPosition_{0};  // when its way was last told
  float untold_ = 0;              // of its way, to quests that ask for this very vehicle
};
