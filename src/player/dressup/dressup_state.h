#pragma once

#include <optional>

#include "engine/canvas/button.h"
#include "engine/canvas/preview.h"
#include "engine/canvas/scroll_view.h"
#include "framework/config/translate_text.h"
#include "framework/managers/game_callbacks.h"
#include "framework/states/pellmor_ui_state.h"
#include "player/dressup/dressup_clothes_placement.h"
#include "player/dressup/dressup_clothing_item.h"
#include "player/looks/human_representation.h"

namespace States {

class DressupStateConnector : public UIConnector {
 public:
  engine::Ref<engine::ScrollView> list;
  engine::Ref<engine::Object> changeClothesContainer;  // its content
  engine::Ref<DressupClothingItem> clothesElementTemplate;
  engine::Ref<engine::Preview> preview;
  engine::Ref<engine::Button> playButton, eventButton, watchAdForCoins;
  engine::Ref<TranslateText> dailyEventNameText;
  engine::Ref<engine::Text> wardrobeValue, coinsForAdValue;
  std::vector<engine::Ref<engine::Button>> categoryButtons;  // in the order of the categories
  engine::Ref<engine::Object> tutorialPopup;                 // for the first visit
  DESCRIBE(DressupStateConnector, UIConnector, list, changeClothesContainer, clothesElementTemplate,
           preview, playButton, eventButton, dailyEventNameText, wardrobeValue, categoryButtons,
           tutorialPopup, watchAdForCoins, coinsForAdValue)
  REQUIRED(list, changeClothesContainer, clothesElementTemplate, preview, playButton, eventButton,
           dailyEventNameText, wardrobeValue, tutorialPopup, watchAdForCoins, coinsForAdValue)
};

/// The wardrobe: the player tries on clothes and accessories, and buys them with coins. Some ask
/// for a level. Opens by itself when the player first comes into a world in a run.
///
/// A press on a piece that the player doesn't own puts it on for a look, another one buys it. What
/// was only tried on is gone when the screen closes.
class DressupState : public PellmorUIState<DressupStateConnector>,
                     public Common::Managers::IGameCallbacksListener {
 public:
  int bodyCategory = 3, legsCategory = 4;  // the tabs that list the skins
  DESCRIBE(DressupState, PellmorUIState<DressupStateConnector>, bodyCategory, legsCategory)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  World world() const override { return {.drawn = true}; }  // it comes into sight just now

  void OnStart() override;
  void OnGameplayStarted() override;
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->playButton; }
  void FinishState() override;
  void OnQuit() override { ReturnFigure(); }

  /// Lists the pieces of a tab.
  void FillWithItems(int category);
  /// As a press on a piece does.
  void OnItem(const DressupPiece& piece);
  /// What all that the player owns costs.
  int GetWardrobeValue() const;

 private:
  std::vector<DressupPiece> PiecesOf(int category) const;
  void Refresh();
  void TryOn(const DressupPiece& piece);
  bool Buy(const DressupPiece& piece);
  void ShowFigure();
  void ReturnFigure();
  void ShowEvent() const;
  static void OnWatchAdForCoins();
  static void PayForEvent();
  /// Tells the player what he got for it.
  engine::Routine TellOfEvent();
  void ShowEventOver(int times);

  bool opened_ = false;  // in this run
  std::optional<HumanRepresentation> figure_;
  engine::Ref<DressupClothesPlacement> placement_;  // of the player's body
  std::vector<engine::Ref<DressupClothingItem>> items_;
  std::string selected_;  // the key of the piece that another press buys
};

}  // namespace States
