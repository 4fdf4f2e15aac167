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

/// One item of a pack. Its text form is the kind, a colon and the content: "SoftCurrency:250".
class PackItemData {
 public:
  PackItemType type = PackItemType::None;
  virtual ~PackItemData() = default;

  std::string ToParsable() const { return engine::Join(engine::NameOf(type), ":", Content()); }

  /// Reads the item's content from the part of its text form after the colon, such as "250" in
  /// "SoftCurrency:250". Malformed parts are skipped.
  virtual void TryParseData(std::string_view content) = 0;
  virtual std::string Content() const = 0;
  /// Chooses the content for a surprise pack, among things that the player doesn't have yet.
  virtual void FillWithRandom() {}
  /// False if the item would give the player nothing new.
  virtual bool IsValid() const { return true; }

  virtual void GrantItem() const = 0;
  /// The item's description in the player's language.
  virtual std::string Title() const = 0;
  /// The pictures that show the item on the pack's screen, and fly to the player when it is taken.
  virtual Gifts Pictures() const = 0;
};

namespace PackFactory {
/// Makes an item of that kind with its default content. Returns null for PackItemType::None.
std::shared_ptr<PackItemData> GetData(PackItemType type);
/// Makes an item from its text form. Returns null if the kind is unknown.
std::shared_ptr<PackItemData> ParseData(std::string_view text);
}  // namespace PackFactory
