#pragma once

#include "engine/graphics/particles.h"
#include "vehicles/rails/convoy.h"
#include "vehicles/vehicle_controller.h"

/// A locomotive or a wagon. The player can drive from any car of a train that has a locomotive. A
/// wagon couples by itself when it touches the rear of a train.
class TrainMountable : public VehicleController {
 public:
  bool followTrain = false;  // true for a wagon, false for a locomotive
  float length = 1.7f;       // the car's length between its couplings, in units
  std::vector<engine::Ref<engine::Object>> axles;  // the car's axles, which spin as it rolls
  engine::Ref<engine::ParticleSystem> smoke;       // optional; it puffs as a locomotive rolls
  DESCRIBE(TrainMountable, VehicleController, followTrain, length, axles, smoke)

  /// Returns all cars of this train from front to rear; only this car if it isn't coupled.
  std::vector<TrainMountable*> Chain() const;
  /// The speed in units a second, positive in the direction that this car faces.
  float Speed() const;

  void OnStart() override;
  void OnPhysicsStep() override;
  void OnFrame() override;
  void Recall(const Common::Model::Settings& record) override;

  /// Makes the HUD offer the thrust button, which blows a train's whistle.
  bool NeedThrust() const override { return true; }

 protected:
  void OnDriver(bool sits) override;

 private:
  std::size_t IndexInTrain() const;
  bool FacesRear() const { return convoy_->Cars()[IndexInTrain()].turned; }
  bool Leads() const { return convoy_ && convoy_->Cars()[0].vehicle == this; }
  void BecomeOwnTrain();
  bool Join(TrainMountable& engine);
  void TurnAbout();
  bool PlaceOnTrack();
  void Run();
  void Fall();
  bool MountWagon(const TrainMountable& engine, float slack);
  void CoupleNeighbours();
  void SetSwitch(Rails::Route::Side side);
  void PlaceCars();
  void Roll();
  void Whistle() const;

  std::shared_ptr<Rails::Convoy> convoy_;  // shared by all cars of the train
  bool cameBack_ = false;  // true if the car was loaded with its chunk, not placed by the player
  float untilSearch_ = 0;  // seconds until a standing train next looks for wagons to couple
  float fallSpeed_ = 0;    // the car's falling speed while there are no rails under it
  float rolled_ = 0;       // the signed distance that the car has rolled; drives axles and sounds
  bool whistled_ = false;  // true if the train whistle's button was held in the last frame
};
