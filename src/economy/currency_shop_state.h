#pragma once

#include "economy/package_data.h"
#include "economy/player_purchases.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

struct CurrencyShopParameter : StartParameter {
  bool noMoneyResponse = false;  // true: the shop's title says "You need more coins"
  /// The coins that the player needs; the shop closes once a package brings the balance this high;
  /// 0 keeps it open.
  int price = 0;
  std::function<void()> onCancel;  // called when the shop is closed
};

/// The tile that shows one package of coins in the shop.
class CurrencyPackage : public engine::Component {
 public:
  engine::Ref<TranslateText> titleText;
  engine::Ref<engine::Text> currencyCountText;
  engine::Ref<engine::Image> mainImage;
  engine::Ref<engine::Button> buyButton;
  // The price in real money. Null on the tiles of free packages.
  engine::Ref<engine::Text> priceText;
  /// The tile's ribbon, such as "Good value"; null on free packages.
  engine::Ref<TranslateText> labelText;
  DESCRIBE(CurrencyPackage, engine::Component, titleText, currencyCountText, mainImage, buyButton,
           priceText, labelText)
  REQUIRED(titleText, currencyCountText, mainImage, buyButton)
};

class CurrencyShopConnector : public UIConnector {
 public:
  struct Picture {
    std::string name;  // the picture's name, matched with a coin package's `imageName` in any case
    std::shared_ptr<engine::Sprite> sprite;
    DESCRIBE(Picture, void, name, sprite)
  };
  std::vector<Picture> packagesTextures;
  engine::Ref<engine::Object> packageHolder;
  engine::Ref<CurrencyPackage> packageTemplate;  // an inactive tile, copied for each free package
  // For packages that cost real money: the parent of their tiles, and the inactive tile to copy
  engine::Ref<engine::Object> paidHolder;
  engine::Ref<CurrencyPackage> paidTemplate;
  /// The coin shop's hint that quests bring coins, too. It is hidden to make room for paid
  /// packages.
  engine::Ref<engine::Object> elsewhere;
  engine::Ref<engine::Text> videosLeft, nextVideo;
  engine::Ref<TranslateText> title;
  engine::Ref<engine::Button> returnButton;
  DESCRIBE(CurrencyShopConnector, UIConnector, packagesTextures, packageHolder, packageTemplate,
           paidHolder, paidTemplate, elsewhere, videosLeft, nextVideo, title, returnButton)
  REQUIRED(packageHolder, packageTemplate, paidHolder, paidTemplate, elsewhere, videosLeft,
           nextVideo, title, returnButton)

  /// Returns the picture of that name (in any letter case) from `packagesTextures`, or null.
  std::shared_ptr<engine::Sprite> GetSpriteOfName(std::string_view name) const;
};

/// The coin shop. It offers free packages, of which a limited stock refills over time. On a phone
/// it also sells packages for real money.
class CurrencyShopState : public PellmorUIState<CurrencyShopConnector> {
 public:
  DESCRIBE(CurrencyShopState, PellmorUIState<CurrencyShopConnector>)

  /// Raised with the product's id when the player presses a package that costs real money.
  engine::Event<const std::string&> onPackageCliked;

  bool hasBackground() const override { return false; }
  /// Opens the shop with a tile for each package. The parameter is a CurrencyShopParameter, or
  /// null.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;

 private:
  CurrencyPackage& AddPackage(const PackageData& package, const CurrencyPackage& tile,
                              engine::Object* holder);
  void AddPaidPackage(const PackageData& package);
  void OnPackageTryToBuy(const std::string& product);
  void LeaveIfEnough();
  void OnVideo(int coins);
  void OnTryToViewVideo(int coins, bool granted);

  PlayerPurchases purchases_;
  int closesAtBalance_ = 0;  // the coin balance at which the shop closes by itself; 0: never
  /// True while a free coin package is being requested; further presses are ignored.
  bool asking_ = false;
  bool paying_ = false;  // a payment was started, which the player may have cancelled since
};

}  // namespace States
