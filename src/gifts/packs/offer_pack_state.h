#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/states/pellmor_ui_state.h"
#include "gifts/packs/offer_pack_manager.h"
#include "screens/play/visits.h"

/// A thing in a pack: its picture and what it is.
class SimpleOfferItem : public engine::Component {
 public:
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Text> text;
  DESCRIBE(SimpleOfferItem, engine::Component, image, text)
  REQUIRED(image, text)
};

namespace States {

class OfferPackStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Image> packBackground;
  engine::Ref<SimpleOfferItem> itemTemplate;  // switched off in the view, and copied
  engine::Ref<engine::Object> items;
  engine::Ref<engine::Button> buyPackButton;
  DESCRIBE(OfferPackStateConnector, UIConnector, packBackground, itemTemplate, items, buyPackButton)
  REQUIRED(packBackground, itemTemplate, items, buyPackButton)
};

/// Shows the pack that waits for the player, and gives it to him. It comes once by itself; who
/// closes it finds it behind the gift button.
class OfferPackState : public PellmorUIState<OfferPackStateConnector>, public Visitor {
 public:
  DESCRIBE(OfferPackState, PellmorUIState<OfferPackStateConnector>)

  bool hasBackground() const override { return false; }

  void StartState(const StartParameterPtr& parameter) override;
  bool WantsToOpen(Moment moment) override;

 private:
  void OnBuy();
};

}  // namespace States
