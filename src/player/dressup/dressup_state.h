#pragma once

#include <optional>
#include <set>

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
  /// The parent of the clothing items in the scroll view `list`.
  engine::Ref<engine::Object> changeClothesContainer;
  engine::Ref<DressupClothingItem> clothesElementTemplate;
  engine::Ref<engine::Preview> preview;
  engine::Ref<engine::Button> playButton, eventButton, watchAdForCoins;
  engine::Ref<TranslateText> dailyEventNameText;
  engine::Ref<engine::Text> wardrobeValue, coinsForAdValue;
  std::vector<engine::Ref<engine::Button>> categoryButtons;  // in the order of the categories
  /// A hint that is shown the first time the wardrobe opens.
  engine::Ref<engine::Object> tutorialPopup;
  DESCRIBE(DressupStateConnector, UIConnector, list, changeClothesContainer, clothesElementTemplate,
           preview, playButton, eventButton, dailyEventNameText, wardrobeValue, categoryButtons,
           tutorialPopup, watchAdForCoins, coinsForAdValue)
  REQUIRED(list, changeClothesContainer, clothesElementTemplate, preview, playButton, eventButton,
           dailyEventNameText, wardrobeValue, tutorialPopup, watchAdForCoins, coinsForAdValue)
};

/// The wardrobe, where the player tries on clothes and accessories and buys them with coins. Some
/// need a level. It opens by itself on the first entry into a world after start-up.
///
/// The first press on an item that isn't owned tries it on, and a second one buys it. What was only
/// tried on comes off when the screen closes.
class DressupState : public PellmorUIState<DressupStateConnector>,
                     public Common::Managers::IGameCallbacksListener {
 public:
  /// The indices of the wardrobe tabs that list the skins' bodies and legs.
  int bodyCategory = 3, legsCategory = 4;
  DESCRIBE(DressupState, PellmorUIState<DressupStateConnector>, bodyCategory, legsCategory)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  World world() const override { return {.drawn = true}; }  // the world is seen behind it

  void OnStart() override;
  void OnGameplayStarted() override;
  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->playButton; }
  void FinishState() override;
  void OnQuit() override { ReturnFigure(); }

  /// Fills the list with the items of a tab.
  void FillWithItems(int category);
  /// Handles a press on an item. An owned one is put on, or taken off if it is a worn accessory
  /// other than hair. Any other is tried on, and bought at the second press, if the player's level
  /// allows it.
  void OnItem(const DressupPiece& piece);
  /// The total price in coins of all wardrobe items that the player owns.
  int GetWardrobeValue() const;

 private:
  std::vector<DressupPiece> PiecesOf(int category) const;
  void Refresh();
  /// Tells the player that his new level opens more clothes.
  void OnLevelUp();
  /// True for what the figure on this screen has on, even if it is only tried on.
  bool IsOnFigure(const DressupPiece& piece) const;
  void TryOn(const DressupPiece& piece);
  bool Buy(const DressupPiece& piece);
  void ReturnFigure();
  void ShowEvent() const;
  static void OnWatchAdForCoins();
  static void PayForEvent();
  /// Shows the reward for a finished dress-up event, a short time after the wardrobe opens.
  engine::Routine AnnounceEventReward();
  void ShowEventOver(int times);

  bool opened_ = false;  // whether the wardrobe has been opened since start-up
  std::optional<HumanRepresentation> figure_;
  engine::Ref<DressupClothesPlacement> placement_;  // attaches accessories to the player's body
  std::vector<engine::Ref<DressupClothingItem>> items_;
  /// The places of the body where the figure has something on that isn't bought.
  std::set<int> triedOn_;
  std::string selected_;  // the key of the item being tried on, which a second click on it buys
};

}  // namespace States
