// What is paid with money, on phones that have a shop for it.
#include <algorithm>

#include "common/core/stored_record.h"
#include "economy/abstract_soft_currency_manager.h"
#include "economy/product_model.h"
#include "economy/publisher/platform.h"
#include "engine/core/log.h"

bool Tolvane::NativeMsgReceiver::OnPaid(const std::string& product, const std::string& purchase) {
  // A phone may tell of it while the game still starts.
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
