#include "economy/craft_soft_currency_manager.h"
#include "economy/product_model.h"

namespace {
/// The purse of the variant of the game that sells worlds: blocks and clothes cost there what its
/// product model says.
class ZantheSoftCurrencyManager : public CraftSoftCurrencyManager {
 public:
  DESCRIBE(ZantheSoftCurrencyManager, CraftSoftCurrencyManager)

  int BlockCost(std::uint16_t block) override {
    return ZantheCraftModelDownloader::get().GetPriceOfBlock(block);
  }
  int ClothesCost(const std::string& item) override {
    return ZantheCraftModelDownloader::get().GetPriceOfClothes(item);
  }
};
REGISTER_COMPONENT(ZantheSoftCurrencyManager)
}  // namespace
