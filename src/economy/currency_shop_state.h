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
  bool noMoneyResponse = false;    // it opens because something costs more than the player has
  int price = 0;                   // of that; the shop closes when the player has as much
  std::function<void()> onCancel;  // called when the player returns
};

/// The tile of a package.
class CurrencyPackage : public engine::Component {
 public:
  engine::Ref<TranslateText> titleText;
  engine::Ref<engine::Text> currencyCountText;
  engine::Ref<engine::Image> mainImage;
  engine::Ref<engine::Button> buyButton;
  // On what is paid with money:
  engine::Ref<engine::Text> priceText;
  engine::Ref<TranslateText> labelText;  // a ribbon
  DESCRIBE(CurrencyPackage, engine::Component, titleText, currencyCountText, mainImage, buyButton,
           priceText, labelText)
  REQUIRED(titleText, currencyCountText, mainImage, buyButton)
};

class CurrencyShopConnector : public UIConnector {
 public:
  struct Picture {
    std::string name;  // is compared with a package's `imageName`, ignoring case
    std::shared_ptr<engine::Sprite> sprite;
    DESCRIBE(Picture, void, name, sprite)
  };
  std::vector<Picture> packagesTextures;
  engine::Ref<engine::Object> packageHolder;
  engine::Ref<CurrencyPackage> packageTemplate;  // switched off in the view, and copied
  // The same for what is paid with money
  engine::Ref<engine::Object> paidHolder;
  engine::Ref<CurrencyPackage> paidTemplate;
  engine::Ref<engine::Object> elsewhere;  // words that make room for them
  engine::Ref<engine::Text> videosLeft, nextVideo;
  engine::Ref<TranslateText> title;
  engine::Ref<engine::Button> returnButton;
  DESCRIBE(CurrencyShopConnector, UIConnector, packagesTextures, packageHolder, packageTemplate,
           paidHolder, paidTemplate, elsewhere, videosLeft, nextVideo, title, returnButton)
  REQUIRED(packageHolder, packageTemplate, paidHolder, paidTemplate, elsewhere, videosLeft,
           nextVideo, title, returnButton)

  /// Returns null if `packagesTextures` has no picture of that name.
  std::shared_ptr<engine::Sprite> GetSpriteOfName(std::string_view name) const;
};

/// Where coins come from that the player didn't earn. Free packages are on offer, a few at a time,
/// and on a phone with a shop those that it sells. There is no way to pay on a desktop.
class CurrencyShopState : public PellmorUIState<CurrencyShopConnector> {
 public:
  DESCRIBE(CurrencyShopState, PellmorUIState<CurrencyShopConnector>)

  bool hasBackground() const override { return false; }
  /// May be given a CurrencyShopParameter.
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
  int wanted_ = 0;       // coins that are enough for what the player came from; 0: from nothing
  bool asking_ = false;  // one package at a time, however quickly the player presses
  bool paying_ = false;  // with money; he may have changed his mind since
};

}  // namespace States
