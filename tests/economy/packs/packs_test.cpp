/*
 * Checks how offer packs are turned into text and back, how each kind of pack item can be created,
 * shown and granted, and what a pseudo-random pack holds when the player has nothing left to win.
 * The text goes into OfferPackDefinition and comes back through ToParsable, so the expected text
 * shows what the parser kept. The last test uses an empty text in the same way, as the sign of an
 * empty pack.
 */
#include "economy/packs/offer_pack_definition.h"
#include "economy/packs/offer_pack_manager.h"
#include "economy/soft_currency.h"
#include "player/inventory/player_data.h"
#include "tests/worlds/play.h"
#include "worlds/storage/player_worlds.h"

namespace {
using namespace Play;

struct PacksTest : GameTest {};

TEST_F(PacksTest, AreWrittenAsTheyAreRead) {
  // An unknown kind or a None item vanishes, while a known kind with an unreadable value stays
  // with 0 or False. In a list, just the bad entries go: "4,x,99999999" becomes "4".
  for (auto [text, read] : std::initializer_list<std::pair<const char*, const char*>>{
           {"SoftCurrency:250|NoAds:True", "SoftCurrency:250|NoAds:True"},
           {"Blocks:4,17|Clothes:3|WorldItem:shop.snow",
            "Blocks:4,17|Clothes:3|WorldItem:shop.snow"},
           {"None:x|SoftCurrency:5", "SoftCurrency:5"},
           {"Blocks:", "Blocks:"},
           {"Blocks:4,x,99999999", "Blocks:4"},
           {"AditionalBlocks:many|AllBlocks:maybe", "AditionalBlocks:0|AllBlocks:False"},
           {"GoldDoubler:1.5", "GoldDoubler:1.5"},
           {"SoftCurrency", "SoftCurrency:0"},
           {"nonsense|:|", ""},
           {"", ""}})
    EXPECT_EQ(OfferPackDefinition(text).ToParsable(), read) << text;
}

TEST_F(PacksTest, OfEachKindCanBeGivenAndShown) {
  for (const auto& kind : NamedValues(PackItemType())) {
    auto item = PackFactory::GetData(kind.value);
    ASSERT_EQ(item != nullptr, kind.value != PackItemType::None);
    if (!item) continue;
    item->FillWithRandom();
    item->IsValid();
    EXPECT_NE(item->Title(), "") << kind.name;
    item->Pictures();
    item->GrantItem();
  }
  EXPECT_EQ(engine::Store::GetInt("overrideblocksadsnumber"), 1);
  EXPECT_GT(SoftCurrency::get().GetSoftCurrency(), 0);
}

TEST_F(PacksTest, SurpriseWithWhatIsStillThere) {
  using enum PackItemType;
  auto& items = PlayerData::get().playerItems;
  auto some = OfferPackDefinition::FillWithPseudoRandom({Clothes});
  ASSERT_EQ(some.packItems.size(), 1u);
  // The bounds must cover the heads and blocks that a pack can offer, or the pack below wouldn't
  // be empty.
  for (int skin = 0; skin < 500; ++skin) items.UnlockItemById(engine::Join(skin, ".Head"), false);
  for (int block = 0; block < 2000; ++block) items.OnBlockUnlock(block, false);
  items.SaveToPrefs();
  EXPECT_EQ(OfferPackDefinition::FillWithPseudoRandom({Clothes, Blocks, WorldItem}).ToParsable(),
            "");
}
}  // namespace
