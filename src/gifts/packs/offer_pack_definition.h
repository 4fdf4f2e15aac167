#pragma once

#include "gifts/packs/pack_items.h"

/// The items of a pack. The settings and the store write them as "SoftCurrency:250|Blocks:4,17".
struct OfferPackDefinition {
  std::vector<std::shared_ptr<PackItemData>> packItems;

  OfferPackDefinition() = default;
  /// Parses a text such as "SoftCurrency:250|Blocks:4,17". Items of an unknown kind are skipped.
  explicit OfferPackDefinition(std::string_view text);
  std::string ToParsable() const;
  /// True if the pack has items, and each of them gives the player something new.
  bool IsValid() const;

  /// Makes a surprise pack with one random item of each kind. A kind is left out if the player
  /// already has everything of it.
  static OfferPackDefinition FillWithPseudoRandom(std::initializer_list<PackItemType> kinds);
};
