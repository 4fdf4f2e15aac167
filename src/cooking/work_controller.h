// A kitchen: the top of its scene. Plays its days.
#pragma once

#include <optional>

#include "cooking/customer.h"
#include "cooking/recipes_list.h"
#include "cooking/storage_device.h"
#include "cooking/wave.h"
#include "cooking/work_data.h"
#include "cooking/work_place.h"
#include "cooking/worker.h"
#include "engine/graphics/camera.h"

namespace Cooking {

class WorkController : public engine::Component {
 public:
  // Found below it
  engine::Ref<WorkPlace> workPlace;
  engine::Ref<Worker> worker;
  engine::Ref<CustomerSpawner> customerSpawner;
  engine::Ref<RecipesList> recipesList;
  engine::Ref<engine::Camera> mainCam;
  DESCRIBE(WorkController, engine::Component)

  WorkData workData;
  /// The day that comes, is played, or has just ended.
  std::optional<Wave> wave;

  /// The loaded kitchen. Throws if there is none.
  static WorkController& Current();
  static bool Exists();

  /// Makes up the coming day, which may be looked at before it starts.
  void GenerateWave();
  void StartWave();
  /// Ends it without a trace.
  void LeaveWave();
  /// Empties hands, tables and stoves.
  void ResetKitchen();
  /// A guest has paid and tells others.
  void Earn(int money);

  int BoxesToFill() const;
  /// What it costs to fill all boxes now: nothing once a day, and nothing if
  /// all are full.
  int CalculateRestockPrice() const;
  /// False, and nothing changes, if there is too little money.
  bool TryToRefill();

  /// For developers.
  void AddGoldAndPrestige();

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  void FinishWave();
  void ClearWave();
  void DestroyCustomers();
  bool running_ = false;
};

}  // namespace Cooking
