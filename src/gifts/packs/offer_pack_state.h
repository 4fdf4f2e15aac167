#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "gifts/packs/offer_pack_manager.h"
#include "screens/play/visits.h"

/// One row of a pack's screen: the pictures of an item, and its description.
class SimpleOfferItem : public engine::Component {
 public:
  engine::Ref<engine::Image> image;  // the item's picture; copied if the item has several
  engine::Ref<engine::Text> text;
  DESCRIBE(SimpleOfferItem, engine::Component, image, text)
  REQUIRED(image, text)
};

namespace States {

/// The view that all pack screens share.
class OfferPackStateConnector : public UIConnector {
 public:
  engine::Ref<TranslateText> titleText;
  engine::Ref<engine::Image> packBackground;           // the large picture of the pack
  std::vector<engine::Ref<engine::Image>> colorItems;  // StarterPackState tints these images
  engine::Ref<SimpleOfferItem> itemTemplate;           // an inactive row, copied for each item
  engine::Ref<engine::Object> items;                   // the parent of the pack's item rows
  engine::Ref<engine::Text> timeText;                  // shows the time until the offer expires
  engine::Ref<engine::Button> buyPackButton;
  engine::Ref<engine::Text> priceText;    // the label of the buy button
  engine::Ref<engine::Image> priceImage;  // the coin or ticket icon beside the price
  engine::Ref<engine::Object> purse;      // the player's coins; shown if the pack costs coins
  DESCRIBE(OfferPackStateConnector, UIConnector, titleText, packBackground, colorItems,
           itemTemplate, items, timeText, buyPackButton, priceText, priceImage, purse)
  REQUIRED(titleText, packBackground, itemTemplate, items, timeText, buyPackButton, priceText,
           priceImage, purse)
};

/// Shows the surprise pack and gives it to the player. It opens by itself or from the gift button,
/// and closes at once if no pack is on offer. The starter packs' screens derive from it.
class OfferPackState : public PellmorUIState<OfferPackStateConnector>, public Visitor {
 public:
  DESCRIBE(OfferPackState, PellmorUIState<OfferPackStateConnector>)

  bool hasBackground() const override { return false; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;
  bool WantsToOpen(Moment moment) override;

 protected:
  static OfferPackManager& Packs() { return Common::Managers::Manager::Get<OfferPackManager>(); }
  /// Loads one of the pack pictures that are numbered from 0; larger numbers wrap around.
  static std::shared_ptr<engine::Sprite> Banner(int number);

  /// True when this screen's pack is due to open by itself.
  virtual bool IsDue() { return Packs().ShouldShowOfferPack(); }
  /// Fetches this screen's offer pack, if there is one, and tells OfferPackManager that it is
  /// shown.
  virtual std::optional<OfferPackManager::Offer> OpenPack();
  /// Sets the screen's picture, and perhaps its title and colours, for the offer pack `number`.
  virtual void Decorate(int number);
  /// The offer pack's id in the statistics, without the prefix of the game's name.
  virtual std::string ItemId() const { return "offerpack"; }

 private:
  void AddItem(const PackItemData& item);
  void ShowPrice(const PackPrice& price);
  void OnBuy();
  void OnBuySuccess();

  /// The offer on screen; empty once the player has taken it.
  std::optional<OfferPackManager::Offer> offer_;
};

}  // namespace States
