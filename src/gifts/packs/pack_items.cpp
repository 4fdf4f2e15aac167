/*
 * Turns pack items between their text form and objects that can check, describe, draw and grant
 * themselves. PackFactory::ParseData finds the kind by name, lets GetData build the object through
 * Make and stamp its type, then passes the text after the colon to TryParseData. For a surprise
 * pack, FillWithRandom chooses the content instead. IsValid and GrantItem consult the player's
 * data, the store or a manager when they are called, so an item's validity can change after it was
 * made.
 */
#include "gifts/packs/pack_items.h"

#include <span>

#include "common/core/collections.h"
#include "common/core/conversions.h"
#include "common/core/fill_in.h"
#include "economy/ad_unlock_handler.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/blocks_unlocking_module.h"
#include "framework/config/translations_manager.h"
#include "framework/devtools/dev_fragment.h"
#include "gifts/daily_chest_manager.h"
#include "gifts/daily_gifts.h"
#include "gifts/packs/offer_settings_module.h"
#include "mobs/pets/pets_list.h"
#include "player/inventory/blocks_controller.h"
#include "player/inventory/player_data.h"
#include "player/inventory/voxel_sprite.h"
#include "player/looks/clothes_unlock_rules.h"
#include "player/looks/skin_list.h"
#include "ports/soft_currency.h"
#include "worlds/shop/shop_worlds.h"
#include "worlds/storage/player_worlds.h"

namespace {
using Common::Managers::Manager;

/// Returns the translated text, with `number` in place of its "{0}".
template <class Number = int>
std::string PackText(std::string_view key, std::string_view english, const Number& number = {}) {
  return Common::Utils::FillIn(Common::Managers::TranslationsManager::GetText(key, english),
                               number);
}
Gifts Icon(const std::string& name, Gift::Place place = Gift::Hand) {
  return {{engine::Load<engine::Sprite>("widgets/icons/" + name), place}};
}
const Common::Managers::OfferSettingsModule& PackRules() {
  return Gameplay::ModelManager::Of<Common::Managers::OfferSettingsModule>();
}
PlayerItems& Items() { return PlayerData::get().playerItems; }

/// An item whose content is a list of ids, separated by commas.
template <class Id>
struct IdsItem : PackItemData {
  std::vector<Id> ids;

  void TryParseData(std::string_view content) override {
    // Parsing replaces the list rather than adding to it. A part that is no number is dropped:
    // "5,x,7" gives 5 and 7.
    ids.clear();
    for (auto part : Split(content, ','))
      if (auto id = ToNumber<Id>(part)) ids.push_back(*id);
  }
  std::string Content() const override {
    std::string text;
    for (Id id : ids) text += (text.empty() ? "" : ",") + std::to_string(id);
    return text;
  }

 protected:
  // Takes `candidates` by value because each draw removes the chosen id from it, which keeps one
  // entry from being drawn twice. The list ends shorter than `count` if the candidates run out: 3
  // candidates with a count of 5 give 3 ids, and none give an empty list.
  void Draw(std::vector<Id> candidates, std::size_t count) {
    ids.clear();
    while (ids.size() < count && !candidates.empty())
      ids.push_back(GetAndRemoveRandomItem(candidates));
  }
};

struct BlocksItemData : IdsItem<std::uint16_t> {
  static constexpr std::size_t count = 5;

  void FillWithRandom() override {
    using Dunmarl::Category;
    // Clearing comes before the early return, so an item that can't be filled ends without ids,
    // which IsValid reports as false.
    ids.clear();
    // Single blocks can only be unlocked where the game sells blocks for coins. Elsewhere blocks
    // are unlocked in a fixed order.
    if (!Gameplay::ModelManager::Of<Common::Managers::BlocksUnlockingModule>()
             .IsUnlockedByCurrency())
      return;
    const BlocksController blocks;
    std::vector<std::uint16_t> locked;
    for (auto category :
         {Category::basic, Category::organic, Category::custom, Category::furniture})
      for (const auto* block : blocks.GetVoxelsForCategory(category))
        if (!block->editorOnly && !Items().IsBlockUnlocked(block->index))
          locked.push_back(block->index);
    Draw(std::move(locked), count);
  }
  bool IsValid() const override {
    // One block that is still locked is enough. all_of is true for an empty list, so an item
    // without ids is invalid.
    return !std::ranges::all_of(ids, [](auto id) { return Items().IsBlockUnlocked(id); });
  }
  void GrantItem() const override {
    for (auto id : ids) Items().OnBlockUnlock(id, true);
  }
  std::string Title() const override {
    return PackText("pack.blocks", "{0} new {block|blocks}", static_cast<int>(ids.size()));
  }
  Gifts Pictures() const override {
    Gifts pictures;
    for (auto id : ids) pictures.push_back({VoxelSprite::GetVoxelSprite(id)});
    return pictures;
  }
};

struct ClothesItemData : IdsItem<int> {
  static constexpr std::size_t count = 1;

  static std::string Key(int skin, BodyPart part) {
    return engine::Join(skin, ".", engine::NameOf(part));
  }
  /// Whether the game has that outfit. The settings of a pack can name any.
  static bool Exists(int skin) {
    // Ids are checked as positions in `possibleSkins`: with 10 skins, 0 to 9 exist. A missing list
    // means that no outfit does.
    const SkinList* skins = SkinList::ForPlayer();
    return skins && skin >= 0 && skin < std::ssize(skins->possibleSkins);
  }
  /// True if the player has unlocked no part of that outfit.
  static bool IsNew(int skin) {
    // Exists runs first, so ClothesUnlockRules isn't asked about an id outside the list. A result
    // above 0 counts the part as still locked; a single part at 0 makes the outfit not new.
    return Exists(skin) && std::ranges::all_of(NamedValues(BodyPart()), [&](const auto& part) {
             return ClothesUnlockRules::Needed(part.value, skin) > 0;
           });
  }
  void FillWithRandom() override {
    std::vector<int> locked;
    if (SkinList* skins = SkinList::ForPlayer())
      for (const Skin& skin : skins->possibleSkins)
        if (IsNew(skin.id)) locked.push_back(skin.id);
    Draw(std::move(locked), count);
  }
  bool IsValid() const override { return std::ranges::any_of(ids, IsNew); }
  void GrantItem() const override {
    for (int id : ids)
      for (const auto& part : NamedValues(BodyPart()))
        Items().UnlockItemById(Key(id, part.value), true);
  }
  std::string Title() const override { return PackText("pack.clothes", "New clothes"); }
  Gifts Pictures() const override {
    Gifts pictures;
    // Exists is also false when there is no skin list, so it guards the pointer from ForPlayer as
    // well as the id.
    for (int id : ids)
      for (const auto& part : NamedValues(BodyPart()))
        if (Exists(id)) pictures.push_back({SkinList::ForPlayer()->getSprite(part.value, id)});
    return pictures;
  }
};

/// Multiplies the coins that the free chest gives from now on.
struct GoldDoublerItemData : PackItemData {
  float value = 2;

  // The current value is the fallback, so unreadable content keeps the default of 2.
  void TryParseData(std::string_view content) override { value = ToFloat(content, value); }
  std::string Content() const override { return engine::Join(value); }
  // Only a higher multiplier counts as new: at a current 2, another 2 is invalid and 3 is valid.
  // Without a DailyChestManager the item is invalid and GrantItem does nothing.
  bool IsValid() const override {
    return Manager::Contains<DailyChestManager>() &&
           Manager::Get<DailyChestManager>().GetDailyChestMultiplier() < value;
  }
  // Hands over the value itself, not its product with the current multiplier: 3 after 2 passes 3,
  // not 6.
  void GrantItem() const override {
    if (Manager::Contains<DailyChestManager>())
      Manager::Get<DailyChestManager>().SetDailyChestMultiplier(value);
  }
  std::string Title() const override {
    return PackText("pack.golddoubler", "{0} times as much in every free chest",
                    engine::Join(value));
  }
  Gifts Pictures() const override { return {{engine::Load<engine::Sprite>("gifts/chest-full")}}; }
};

struct SoftCurrencyItemData : PackItemData {
  int value = 0;

  void TryParseData(std::string_view content) override { value = ToInt(content, 0); }
  std::string Content() const override { return std::to_string(value); }
  void FillWithRandom() override { value = PackRules().GetOfferPackCoins(); }
  void GrantItem() const override { SoftCurrency::get().OnSoftCurrencyChange(value); }
  std::string Title() const override { return PackText("pack.coins", "{0} {coin|coins}", value); }
  Gifts Pictures() const override { return Icon("coin", Gift::Purse); }
};

/// A world that the world shop sells.
struct WorldItemData : PackItemData {
  std::string uniqueItemId;

  void TryParseData(std::string_view content) override { uniqueItemId = content; }
  std::string Content() const override { return uniqueItemId; }
  /// Chooses the most expensive world that the player hasn't bought.
  void FillWithRandom() override {
    uniqueItemId.clear();
    // Starting at 0 leaves out worlds without a price above 0, and the strict comparison keeps the
    // first of equals: of 300, 500 and 500 the second is taken. If nothing qualifies, the id stays
    // empty and the item is invalid.
    int highest = 0;
    for (const DownloadWorld& world : Offered())
      if (world.price > highest && !ShopWorlds::IsBought(world)) {
        highest = world.price;
        uniqueItemId = world.id;
      }
  }
  bool IsValid() const override {
    return !uniqueItemId.empty() && !PlayerWorlds::IsWorldBought(uniqueItemId);
  }
  void GrantItem() const override {
    // The check keeps an empty id or a world already bought from being recorded as a purchase.
    if (IsValid()) PlayerWorlds::OnWorldBought(uniqueItemId);
  }
  std::string Title() const override {
    const DownloadWorld* world = Find();
    return world ? PackText(world->title, world->display_name)
                 : PackText("pack.world", "A new world");
  }
  Gifts Pictures() const override {
    const DownloadWorld* world = Find();
    if (!world || world->shop_image.empty()) return Icon("map");
    return {{engine::Load<engine::Sprite>(world->shop_image)}};
  }

 private:
  // Points into the shop's own list, so use the result at once and don't keep it. Null means that
  // the shop is absent or doesn't offer the world.
  const DownloadWorld* Find() const {
    // A span is a borrowed range, so the iterator stays usable after the temporary span from
    // Offered is gone. Comparing it with the end of a second span works only while both view the
    // same list.
    const auto world = std::ranges::find(Offered(), uniqueItemId, &DownloadWorld::id);
    return world == Offered().end() ? nullptr : &*world;
  }
  static std::span<const DownloadWorld> Offered() {
    if (!Manager::Contains<ShopWorlds>()) return {};
    return Manager::Get<ShopWorlds>().All();
  }
};

/// Unlocks everything of one kind, such as all blocks. It sets a key in the saved data that the
/// game reads to see what is unlocked.
struct UnlockItemData : PackItemData {
  UnlockItemData(std::string key, std::string title, std::string english, std::string icon)
      : key(std::move(key)),
        title(std::move(title)),
        english(std::move(english)),
        icon(std::move(icon)) {}
  const std::string key, title, english, icon;
  // The configuration of packs contains this value, so it is read and written. It has no effect.
  bool grant = false;

  void TryParseData(std::string_view content) override { grant = ToBool(content, false); }
  std::string Content() const override { return grant ? "True" : "False"; }
  bool IsValid() const override { return engine::Store::GetInt(key) != 1; }
  void GrantItem() const override { engine::Store::Set(key, 1); }
  std::string Title() const override { return PackText(title, english); }
  Gifts Pictures() const override { return Icon(icon); }
};

struct NoAdsItemData : UnlockItemData {
  NoAdsItemData() : UnlockItemData("ads.removed", "pack.noads", "Play without a break", "heart") {}
  void GrantItem() const override { Manager::Get<AdUnlockHandler>().SetNoAds(true); }
};

/// Gives `grantCount` of each crafting material.
struct AditionalBlocksItemData : PackItemData {
  // Stays at -1 until content is read or chosen; until then IsValid is false and GrantItem gives
  // nothing.
  int grantCount = -1;

  void TryParseData(std::string_view content) override { grantCount = ToInt(content, 0); }
  std::string Content() const override { return std::to_string(grantCount); }
  void FillWithRandom() override {
    // Raising the upper setting to at least `least` keeps the range from being reversed: with 10
    // as the least and 5 as the most, the call becomes Range(10, 11).
    const int least = PackRules().GetOfferPackLeastResources();
    grantCount =
        engine::Random::Range(least, std::max(PackRules().GetOfferPackMostResources(), least) + 1);
  }
  bool IsValid() const override { return grantCount > 0; }
  void GrantItem() const override {
    if (IsValid()) GiveMaterials(grantCount);
  }
  std::string Title() const override {
    return PackText("pack.resources", "{0} of each thing you gather", grantCount);
  }
  Gifts Pictures() const override { return Icon("backpack"); }
};

// Builds the bare object and leaves its type at None; GetData sets the type. None itself, or a
// value outside the enum, gives null.
std::shared_ptr<PackItemData> Make(PackItemType type) {
  using enum PackItemType;
  switch (type) {
    case Blocks:
      return std::make_shared<BlocksItemData>();
    case Clothes:
      return std::make_shared<ClothesItemData>();
    case GoldDoubler:
      return std::make_shared<GoldDoublerItemData>();
    case SoftCurrency:
      return std::make_shared<SoftCurrencyItemData>();
    case WorldItem:
      return std::make_shared<WorldItemData>();
    // The first argument of these items is their key in the saved data. Renaming one would make
    // the item forget what players were granted under the old key.
    case AllBlocks:
      return std::make_shared<UnlockItemData>("overrideblocksadsnumber", "pack.all.blocks",
                                              "All blocks", "block");
    case AllAnimals:
      return std::make_shared<UnlockItemData>("overridepetsadsnumber", "pack.all.animals",
                                              "All animals", "horseshoe");
    case AllSchematics:
      return std::make_shared<UnlockItemData>("overrideschematicsadsnumber", "pack.all.schematics",
                                              "All recipes", "hammer");
    case AllClothes:
      return std::make_shared<UnlockItemData>("overrideclothesadsnumber", "pack.all.clothes",
                                              "All clothes", "shirt");
    case NoAds:
      return std::make_shared<NoAdsItemData>();
    case AditionalBlocks:
      return std::make_shared<AditionalBlocksItemData>();
    case None:
      break;
  }
  return nullptr;
}

/// A developer button that unlocks all blocks, clothes and pets.
const States::DevButton unlockAll{
    20,
    [] { return "Unlock All"; },
    [] {
      for (auto kind :
           {PackItemType::AllBlocks, PackItemType::AllClothes, PackItemType::AllAnimals})
        Make(kind)->GrantItem();
      PetsList::UnlockAll();
    },
    {},
    [] { return "Unlocked"; }};
}  // namespace

std::shared_ptr<PackItemData> PackFactory::GetData(PackItemType type) {
  auto item = Make(type);
  // ToParsable writes this type as the kind's name, so without it the text form would begin with
  // None.
  if (item) item->type = type;
  return item;
}

std::shared_ptr<PackItemData> PackFactory::ParseData(std::string_view text) {
  // Only the first colon separates, so later ones belong to the content: "WorldItem:a:b" has the
  // content "a:b". Without a colon, substr takes the whole text as the name and the item keeps its
  // default content, as in "NoAds".
  const auto colon = text.find(':');
  const auto name = Trimmed(text.substr(0, colon));
  for (const auto& kind : NamedValues(PackItemType()))
    if (EqualIgnoringCase(kind.name, name)) {
      auto item = GetData(kind.value);
      if (item && colon != text.npos) item->TryParseData(text.substr(colon + 1));
      return item;
    }
  return nullptr;
}
