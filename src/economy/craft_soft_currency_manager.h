#pragma once

#include "economy/abstract_soft_currency_manager.h"

/// A purse that is kept in the store. A CoinService hears what changes in it.
class CraftSoftCurrencyManager : public AbstractSoftCurrencyManager {
 public:
  int startCurrency = 0;  // that a new player has
  DESCRIBE(CraftSoftCurrencyManager, AbstractSoftCurrencyManager, startCurrency)

  int GetSoftCurrency() override;
  void OnSoftCurrencyChange(int change) override;
  /// In place of what the player has; nobody hears of it.
  void SaveSoftCurrency(std::int64_t coins);
  /// As much as a piece of the dress-up screen.
  int ClothesCost(const std::string& item) override;

  void Init() override;
  void OnFrame() override;
};
