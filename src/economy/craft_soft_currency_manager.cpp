/*
 * Keeps the coin balance as one integer in the store, where it is read afresh for each query, and
 * passes changes on to the CoinQueue on its own object.
 */
#include "economy/craft_soft_currency_manager.h"

#include "economy/dressup_module.h"
#include "economy/publisher/coin_service.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/devtools/developer_mode.h"

REGISTER_COMPONENT(CraftSoftCurrencyManager)

namespace {
constexpr auto CurrencyKey = "sc.value";
}

void CraftSoftCurrencyManager::Init() { Owner().GetOrAdd<CoinQueue>(); }

int CraftSoftCurrencyManager::GetSoftCurrency() {
  return engine::Store::GetInt(CurrencyKey, startCurrency);
}

void CraftSoftCurrencyManager::SaveSoftCurrency(std::int64_t coins) {
  engine::Store::Set(CurrencyKey, static_cast<int>(std::clamp<std::int64_t>(coins, 0, INT32_MAX)));
}

void CraftSoftCurrencyManager::OnSoftCurrencyChange(int change) {
  const int before = GetSoftCurrency();
  // Adds in 64 bits, so that a sum beyond the int range is clamped by SaveSoftCurrency instead of
  // overflowing.
  SaveSoftCurrency(std::int64_t{before} + change);
  // Reports what really changed after clamping: with 5 coins, a change of -8 leaves 0 and reports
  // -5.
  Owner().GetOrAdd<CoinQueue>().Add(GetSoftCurrency() - before);
}

int CraftSoftCurrencyManager::ClothesCost(const std::string& item) {
  // std::stoi stops at the dot, so "12.Body" gives 12; text without a leading number makes it
  // throw.
  return Gameplay::ModelManager::Of<Common::Managers::DressupModule>().GetClothesItemBasePriceValue(
      std::stoi(item));
}

void CraftSoftCurrencyManager::OnFrame() {
  auto* developer = Common::Managers::DeveloperModeBehaviour::get();
  if (developer && developer->isDeveloper() && engine::Input::Pressed(engine::Key::Digit3))
    OnSoftCurrencyChange(10);
}
