#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "gifts/packs/offer_pack_manager.h"
#include "screens/play/visits.h"

/// A thing in a pack: its picture and what it is.
class SimpleOfferItem : public engine::Component {
 public:
  engine::Ref<engine::Image> image;  // copied for each picture, if there are several
  engine::Ref<engine::Text> text;
  DESCRIBE(SimpleOfferItem, engine::Component, image, text)
  REQUIRED(image, text)
};

namespace States {

class OfferPackStateConnector : public UIConnector {
 public:
  engine::Ref<TranslateText> titleText;
  engine::Ref<engine::Image> packBackground;
  engine::Ref<SimpleOfferItem> itemTemplate;  // switched off in the view, and copied
  engine::Ref<engine::Object> items;
  engine::Ref<engine::Text> timeText;  // how long the pack still waits
  engine::Ref<engine::Button> buyPackButton;
  engine::Ref<engine::Text> priceText;  // on the button
  engine::Ref<engine::Image> priceImage;
  engine::Ref<engine::Object> purse;
  DESCRIBE(OfferPackStateConnector, UIConnector, titleText, packBackground, itemTemplate, items,
           timeText, buyPackButton, priceText, priceImage, purse)
  REQUIRED(titleText, packBackground, itemTemplate, items, timeText, buyPackButton, priceText,
           priceImage, purse)
};

/// Shows the pack that waits for the player, and gives it to him. It comes once by itself; who
/// closes it finds it behind the gift button as long as it waits.
class OfferPackState : public PellmorUIState<OfferPackStateConnector>, public Visitor {
 public:
  DESCRIBE(OfferPackState, PellmorUIState<OfferPackStateConnector>)

  bool hasBackground() const override { return false; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;
  bool WantsToOpen(Moment moment) override;

 private:
  void AddItem(const PackItemData& item);
  void ShowPrice(const PackPrice& price);
  void OnBuy();
  void OnBuySuccess();

  std::optional<OfferPackManager::Offer> offer_;  // until it was taken
};

}  // namespace States
