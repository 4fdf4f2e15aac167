// Gives the player the coin packages that were bought for real money in a phone's app store.
#include <algorithm>

#include "common/core/stored_record.h"
#include "economy/abstract_soft_currency_manager.h"
#include "economy/product_model.h"
#include "economy/publisher/platform.h"
#include "engine/core/log.h"

bool Tolvane::NativeMsgReceiver::OnPaid(const std::string& product, const std::string& purchase) {
  // The phone may report a payment while the game is still starting.
  if (!Common::Managers::Manager::Contains<AbstractSoftCurrencyManager>()) return false;
  Common::Utils::StoredRecord<std::vector<std::string>> given{"purchases.given"};
  if (std::ranges::count(*given, purchase) == 0) {
    const int coins = ZantheCraftModelDownloader::get().FindCurrencySizeOfPackage(product);
    if (coins <= 0) {
      engine::Log::Error("The player paid for \"", product, "\", which is no package");
      return false;
    }
    engine::Store::Transaction([&] {
      SoftCurrency::get().OnSoftCurrencyChange(coins);
      given->push_back(purchase);
      given.Save();
    });
  }
  engine::Store::WhenWritten([purchase] { IPlatform::get().Finish(purchase); });
  return true;
}
