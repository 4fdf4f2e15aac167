/*
 * Checks the shop model: which filters, tags and prices hold before and after a model is parsed,
 * and what happens to a damaged one. ParseMain takes the text directly, while DownloadModel starts
 * from the copy in the store. A damaged copy is set aside under another key and the built-in model
 * takes over.
 */
#include "economy/product_model.h"

#include <set>

#include "engine/core/resources.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "tests/framework/services.h"

namespace {
namespace Store = engine::Store;
struct ProductModel : ServicesTest {
  ProductModel() { engine::Resources::MountContent(); }
};

// A complete model, although "iaps" and "quests" are empty of content. The filter OLD is disabled,
// so the shop must not offer it.
const std::string Goods = R"({"iaps": 0, "worlds": [{"id": "moon"}], "quests": {},
  "filters": [{"id": "ALL", "translationKey": "a", "tag": "", "enabled": 1},
              {"id": "OLD", "translationKey": "b", "tag": "", "enabled": 0}],
  "tags": [{"value": "hot", "translationKey": "shop.tag.popular", "visible": 1, "color": "FF0000"}],
  "cost": {"blocks": [{"id": "12", "name": "water", "cost": 5}],
           "clothes": [{"id": "3.Head", "name": "hat", "cost": 70}]}})";

TEST_F(ProductModel, TheDownloadedModelReplacesTheBuiltInFiltersTagsAndPrices) {
  Add<Gameplay::ModelManager>();
  Add<Common::Managers::TranslationsManager>();
  Start();
  auto& shop = ZantheCraftModelDownloader::get();
  EXPECT_EQ(shop.GetFilters().size(), 4u);
  EXPECT_EQ(shop.GetPriceOfBlock(12), 10);
  EXPECT_EQ(shop.GetPriceOfClothes("3.Head"), 200);
  std::set<std::string> ids;
  for (const auto& package : shop.GetIapPackages()) {
    // The insertion fails for an id that is already in the set, so this finds duplicate packages.
    EXPECT_TRUE(ids.insert(package.iapIdentifier).second);
    EXPECT_EQ(shop.FindCurrencySizeOfPackage(package.iapIdentifier),
              package.isCostVideo() ? 0 : package.currencyCount)
        << "nobody pays for what is free";
  }

  std::string world;
  shop.parseWorlds = [&](const auto& worlds) { world = worlds[0]["id"].GetString(); };
  shop.ParseMain(Goods);
  EXPECT_EQ(world, "moon");
  EXPECT_TRUE(shop.GetFilter("ALL") && !shop.GetFilter("OLD"));
  EXPECT_EQ(shop.GetTagText("hot"), "热门");
  // The colour text is read as pairs of hex digits: FF is 255 / 255 = 1, 00 is 0, and the alpha is
  // 1.
  EXPECT_EQ(shop.GetTagColor("hot"), (engine::Color{1, 0, 0, 1}));
  EXPECT_EQ(shop.GetPriceOfBlock(12), 5);
  // A block missing from the downloaded prices costs 10, but missing clothes cost 0.
  EXPECT_EQ(shop.GetPriceOfBlock(13), 10);
  EXPECT_EQ(shop.GetPriceOfClothes("3.Head"), 70);
  EXPECT_EQ(shop.GetPriceOfClothes("4.Head"), 0);
}

TEST_F(ProductModel, ADamagedDownloadedModelIsReplacedByTheBuiltInModel) {
  constexpr auto key = ZantheCraftModelDownloader::KEY_BACKUP_MODEL;
  auto& shop = ZantheCraftModelDownloader::get();
  EXPECT_THROW(shop.ParseMain("{\"iaps\": 0}"), std::runtime_error);
  EXPECT_FALSE(Store::Has(key)) << "only a good one is kept";
  // Cut off after 300 characters, the text is no longer complete JSON.
  Store::Set(key, Goods.substr(0, 300));
  shop.DownloadModel();
  EXPECT_TRUE(shop.GetFilter("NEWEST")) << "the built-in one";
  EXPECT_EQ(Store::GetText(key + std::string(".damaged")), Goods.substr(0, 300));
  EXPECT_NE(Store::GetText(key), Goods.substr(0, 300));
}

}  // namespace
