#pragma once

#include "gifts/packs/pack_items.h"

/// What is in a pack, as the settings and the store write it: "SoftCurrency:250|Blocks:4,17".
struct OfferPackDefinition {
  std::vector<std::shared_ptr<PackItemData>> packItems;

  OfferPackDefinition() = default;
  /// Pieces of no known kind are left out.
  explicit OfferPackDefinition(std::string_view text);
  std::string ToParsable() const;
  /// There is something in it, and nothing that the player has already.
  bool IsValid() const;

  /// A surprise: things of these kinds that the player lacks. Kinds of which he has all are left
  /// out.
  static OfferPackDefinition FillWithPseudoRandom(std::initializer_list<PackItemType> kinds);
};
