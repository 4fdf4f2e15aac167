#include "economy/craft_soft_currency_manager.h"
#include "economy/product_model.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"

namespace {
/// Keeps the player's coins in the edition that sells worlds. The prices of blocks and clothes come
/// from its product model.
class ZantheSoftCurrencyManager : public CraftSoftCurrencyManager {
 public:
  DESCRIBE(ZantheSoftCurrencyManager, CraftSoftCurrencyManager)

  void Init() override {
    CraftSoftCurrencyManager::Init();
    startCurrency = Gameplay::ModelManager::Of<WorldsSettingsModule>().GetWorldsStartCurrency();
  }
  int BlockCost(std::uint16_t block) override {
    return ZantheCraftModelDownloader::get().GetPriceOfBlock(block);
  }
  int ClothesCost(const std::string& item) override {
    return ZantheCraftModelDownloader::get().GetPriceOfClothes(item);
  }
};
REGISTER_COMPONENT(ZantheSoftCurrencyManager)
}  // namespace
