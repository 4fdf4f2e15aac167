#pragma once

#include "economy/abstract_soft_currency_manager.h"

/// A purse that is kept in the store.
class CraftSoftCurrencyManager : public AbstractSoftCurrencyManager {
 public:
  int startCurrency = 0;  // that a new player has
  DESCRIBE(CraftSoftCurrencyManager, AbstractSoftCurrencyManager, startCurrency)

  int GetSoftCurrency() override;
  void OnSoftCurrencyChange(int change) override;
  /// As much as a piece of the dress-up screen.
  int ClothesCost(const std::string& item) override;

  void OnFrame() override;
};
