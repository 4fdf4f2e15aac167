#pragma once

#include "engine/graphics/particles.h"
#include "vehicles/rails/convoy.h"
#include "vehicles/vehicle_controller.h"

/// A locomotive or a wagon. Whoever sits in one of them drives the train, as far as an engine leads
/// it. What stands behind an engine, or behind its last wagon, is coupled as soon as they touch.
class TrainMountable : public VehicleController {
 public:
  bool followTrain = false;  // a wagon
  float length = 1.7f;       // from one coupling to the other
  std::vector<engine::Ref<engine::Object>> axles;
  engine::Ref<engine::ParticleSystem> smoke;  // one puff for each stroke
  DESCRIBE(TrainMountable, VehicleController, followTrain, length, axles, smoke)

  /// The engine, and its wagons in their order. Alone if it isn't coupled.
  std::vector<TrainMountable*> Chain() const;
  /// Units a second, to where it looks.
  float Speed() const;

  void OnStart() override;
  void OnPhysicsStep() override;
  void OnFrame() override;
  void Recall(const Common::Model::Settings& record) override;

  bool NeedThrust() const override { return true; }

 protected:
  void OnDriver(bool sits) override;

 private:
  std::size_t Place() const;  // in the convoy
  bool LooksBack() const { return convoy_->Cars()[Place()].turned; }
  bool Leads() const { return convoy_ && convoy_->Cars()[0].part == this; }
  void StandAlone();
  bool Join(TrainMountable& engine);
  void TurnAbout();
  bool FindRoom();
  void Run();
  void Fall();
  bool MountWagon(const TrainMountable& engine, float slack);
  void CoupleNeighbours();
  void SetSwitch(Rails::Way::Side side);
  void PlaceCars();
  void Roll();
  void Whistle() const;

  std::shared_ptr<Rails::Convoy> convoy_;  // shared by all that are coupled
  bool cameBack_ = false;                  // with its chunk; else the player just put it there
  float untilLook_ = 0;                    // for neighbours, while it stands
  float falls_ = 0;   // units a second, where its rails and the ground are gone
  float rolled_ = 0;  // units, forward less backward
  bool whistles_ = false;
};
