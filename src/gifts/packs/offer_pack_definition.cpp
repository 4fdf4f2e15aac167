/*
 * Converts a pack to text and back, and draws the items of surprise packs, where PackFactory makes
 * each item and the item itself tells whether it is valid.
 */
#include "gifts/packs/offer_pack_definition.h"

#include "common/core/conversions.h"

OfferPackDefinition::OfferPackDefinition(std::string_view text) {
  for (auto piece : Split(text, '|'))
    if (auto item = PackFactory::ParseData(piece)) packItems.push_back(std::move(item));
}

std::string OfferPackDefinition::ToParsable() const {
  std::string text;
  for (const auto& item : packItems) text += (text.empty() ? "" : "|") + item->ToParsable();
  return text;
}

bool OfferPackDefinition::IsValid() const {
  return !packItems.empty() &&
         std::ranges::all_of(packItems, [](const auto& item) { return item->IsValid(); });
}

OfferPackDefinition OfferPackDefinition::FillWithPseudoRandom(
    std::initializer_list<PackItemType> kinds) {
  OfferPackDefinition surprise;
  for (PackItemType kind : kinds) {
    auto item = PackFactory::GetData(kind);
    item->FillWithRandom();
    // If no kind passes this test, the pack stays empty, and IsValid is then false for it.
    if (item->IsValid()) surprise.packItems.push_back(std::move(item));
  }
  return surprise;
}
