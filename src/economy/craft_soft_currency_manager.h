#pragma once

#include "economy/soft_currency.h"
#include "framework/managers/manager.h"

/// The player's purse. The game has coins where a scene holds one.
class CraftSoftCurrencyManager : public Common::Managers::Manager, public SoftCurrency {
 public:
  int startCurrency = 0;  // that a new player has
  DESCRIBE(CraftSoftCurrencyManager, Manager, startCurrency)

  int GetSoftCurrency() override;
  void OnSoftCurrencyChange(int change) override;
  /// As much as a piece of the dress-up screen.
  int ClothesCost(const std::string& item) override;
  /// Nothing happens if the player has too little.
  void TryToBuySomething(int price, const std::function<void()>& bought) override;

  void Init() override {}
};
