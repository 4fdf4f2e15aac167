// The root component of a kitchen's scene. It starts, runs and finishes the waves.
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
  // The parts of the kitchen. The controller finds them among its children when it is created.
  engine::Ref<WorkPlace> workPlace;
  engine::Ref<Worker> worker;
  engine::Ref<CustomerSpawner> customerSpawner;
  engine::Ref<RecipesList> recipesList;
  engine::Ref<engine::Camera> mainCam;
  DESCRIBE(WorkController, engine::Component)

  WorkData workData;
  /// The coming, running or just finished wave. It is empty until the first GenerateWave.
  std::optional<Wave> wave;

  /// Returns the controller of the loaded kitchen. Throws if there is none.
  static WorkController& Current();
  static bool Exists();

  /// Fills `wave` with a new wave without starting it, so that a screen can show its goal.
  void GenerateWave();
  void StartWave();
  /// Abandons the running wave. Its earnings are lost, the ingredients are back, and the day isn't
  /// counted.
  void LeaveWave();
  /// Empties the cook's hands, the tables and the stoves, sends the cook home, and applies the
  /// current upgrades.
  void ResetKitchen();
  /// Adds a customer's payment, and the prestige for serving, to the running wave.
  void Earn(int money);

  int BoxesToFill() const;
  /// Returns the coins that refilling all ingredient boxes costs. The first refill of each kitchen
  /// day (one wave) is free.
  int CalculateRestockPrice() const;
  /// Pays for and refills all boxes. Returns false, and changes nothing, if the money isn't enough.
  bool TryToRefill();

  /// A developers' cheat: adds one prestige level and 1000 coins.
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
