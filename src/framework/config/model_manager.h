// The game's configuration.
//
//   int price = Gameplay::ModelManager::Of<TicketsModule>().GetFillBlueprintPrice();
//
// The values are the texts in content/setting/, a file for each part of the game. A key that they
// don't mention has the default that its module declares.
#pragma once

#include "framework/config/abstract_model_manager.h"

namespace Common::Managers {

class ModelManager : public AbstractModelManager {
 public:
  DESCRIBE(ModelManager, AbstractModelManager)

  template <class Module>
  static Module& Of() {
    return Get<ModelManager>().GetModule<Module>();
  }

 protected:
  int modelVersion() const override { return 8; }
};

}  // namespace Common::Managers

namespace Gameplay {
using Common::Managers::ModelManager;
}
