#pragma once

#include "economy/abstract_soft_currency_manager.h"

/// Keeps the player's coins in the store, and reports each change to the CoinService if there is
/// one.
class CraftSoftCurrencyManager : public AbstractSoftCurrencyManager {
 public:
  int startCurrency = 0;  // the coins that a new player begins with
  DESCRIBE(CraftSoftCurrencyManager, AbstractSoftCurrencyManager, startCurrency)

  int GetSoftCurrency() override;
  void OnSoftCurrencyChange(int change) override;
  /// Overwrites the balance, never below 0, without reporting to the CoinService.
  void SaveSoftCurrency(std::int64_t coins);
  /// Returns the price in coins of a piece of clothing such as "12.Body", from DressupModule.
  int ClothesCost(const std::string& item) override;

  void Init() override;
  void OnFrame() override;
};
