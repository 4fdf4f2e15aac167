/*
 * Keeps the list of chest cells in the world's ledger and saves it after each addition; a repeated
 * cell changes nothing.
 */
#include "interactive/opened_chests.h"

#include <algorithm>

static OpenedChests chests;
OpenedChests& OpenedChests::get() { return chests; }

bool OpenedChests::Has(const std::string& cell) const {
  return std::ranges::find(opened_->setItems, cell) != opened_->setItems.end();
}

void OpenedChests::AddOpening(const std::string& cell) {
  if (Has(cell)) return;
  opened_->setItems.push_back(cell);
  opened_.Save();
}
