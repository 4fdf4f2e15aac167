#include "economy/craft_soft_currency_manager.h"

#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "player/dressup/dressup_module.h"

REGISTER_COMPONENT(CraftSoftCurrencyManager)

namespace {
constexpr auto Key = "sc.value";
}

int CraftSoftCurrencyManager::GetSoftCurrency() {
  return engine::Store::GetInt(Key, startCurrency);
}

void CraftSoftCurrencyManager::OnSoftCurrencyChange(int change) {
  engine::Store::Set(Key, GetSoftCurrency() + change);
}

int CraftSoftCurrencyManager::ClothesCost(const std::string& item) {
  return Gameplay::ModelManager::Of<Common::Managers::DressupModule>().GetClothesItemBasePriceValue(
      std::stoi(item));
}

void CraftSoftCurrencyManager::TryToBuySomething(int price, const std::function<void()>& bought) {
  if (GetSoftCurrency() < price) return;
  OnSoftCurrencyChange(-price);
  bought();
}
