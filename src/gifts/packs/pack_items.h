#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/describe.h"
#include "engine/core/log.h"
#include "gifts/gift_flight.h"

enum class PackItemType {
  Blocks,
  Clothes,
  GoldDoubler,
  SoftCurrency,
  WorldItem,
  AllBlocks,
  AllAnimals,
  AllSchematics,
  AllClothes,
  NoAds,
  AditionalBlocks,
  None
};
DESCRIBE_ENUM(PackItemType, Blocks, Clothes, GoldDoubler, SoftCurrency, WorldItem, AllBlocks,
              AllAnimals, AllSchematics, AllClothes, NoAds, AditionalBlocks, None)

/// A thing in a pack. Written down it is its kind and its content: "SoftCurrency:250".
class PackItemData {
 public:
  PackItemType type = PackItemType::None;
  virtual ~PackItemData() = default;

  std::string ToParsable() const { return engine::Join(engine::NameOf(type), ":", Content()); }

  /// Of what is written behind the colon. Parts that can't be read are left out.
  virtual void TryParseData(std::string_view content) = 0;
  virtual std::string Content() const = 0;
  /// Chooses something that the player doesn't have yet.
  virtual void FillWithRandom() {}
  /// The player gains something by it.
  virtual bool IsValid() const { return true; }

  virtual void GrantItem() const = 0;
  /// What the player reads, and the pictures of all that he gets.
  virtual std::string Title() const = 0;
  virtual Gifts Pictures() const = 0;
};

namespace PackFactory {
/// As it is without content. None for the kind None.
std::shared_ptr<PackItemData> GetData(PackItemType type);
/// None for a text of no known kind.
std::shared_ptr<PackItemData> ParseData(std::string_view text);
}  // namespace PackFactory
