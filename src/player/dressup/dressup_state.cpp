/*
 * Runs the wardrobe screen, where pieces are tried on a figure, bought with coins and counted up,
 * and where the daily event is shown and paid. StartState takes over the player's figure and fills
 * the first tab; ReturnFigure puts the saved clothes back and lets the figure go. A press on a
 * piece goes through OnItem, which may call Buy, then TryOn changes the figure and Refresh updates
 * the list. Between presses `selected_` remembers which piece a second press buys, and `triedOn_`
 * which places carry unpaid clothes. Refresh needs `figure_`, so it may run only while the screen
 * is open.
 */
#include "player/dressup/dressup_state.h"

#include "common/core/fill_in.h"
#include "economy/dressup_module.h"
#include "economy/free_reward.h"
#include "economy/publisher/rm.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "player/looks/skin_list.h"
#include "player/player.h"
#include "player/progress/progress_manager.h"
#include "ports/soft_currency.h"
#include "screens/play/play.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/popups/toast_manager.h"
#include "screens/widgets/color_controller.h"
#include "worlds/daily_event_manager.h"

namespace States {

REGISTER_COMPONENT(DressupState)
REGISTER_COMPONENT(DressupStateConnector)

using Common::Managers::DressupModule, Common::Managers::GameCallbacksManager;
using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::StatsManager;
using Popup = GenericPopupStateStartParameter;

namespace {
constexpr auto GetText = Common::Managers::TranslationsManager::GetText;

const DressupModule& Rules() { return Gameplay::ModelManager::Of<DressupModule>(); }

// The English texts of one day's event. Its index in `Events` is also the number at the end of its
// translation keys, so reordering the table would pair texts with the wrong translations.
struct Event {
  const char *name, *description;
};
// One for each weekday, from Sunday. Everybody who comes is paid, whatever he wears, so the words
// ask for no clothes.
constexpr Event Events[] = {{"Picnic day", "Today we eat on the grass!"},
                            {"Sports day", "Today we run, jump and climb!"},
                            {"Wizards' day", "Today there is magic in the air!"},
                            {"Colour day", "Today everything is bright and colourful!"},
                            {"Treasure day", "Today we look for a treasure!"},
                            {"Music day", "Today we sing and dance!"},
                            {"Royal ball", "Tonight we dance at the castle!"}};

/// Returns the translation key (such as "dressup.event.name.3") and the English text of a field of
/// today's event.
std::pair<std::string, std::string> TodaysText(const std::string& key, const char* Event::*field) {
  // The day indexes the table directly, so it has to be from 0 to 6. Day 3, for example, gives the
  // key "dressup.event.name.3" and the text "Colour day".
  const int day = DailyEventManager::currentDay();
  return {key + "." + std::to_string(day), Events[day].*field};
}
}  // namespace

void DressupState::OnStart() {
  // Both hooks are set here and not in StartState, because a world can be entered and a level
  // gained while the wardrobe is closed.
  Manager::Get<GameCallbacksManager>().RegisterListener(*this);
  Manager::Get<ProgressManager>().onLevelUpCallbacks = [this] { OnLevelUp(); };
}

void DressupState::OnLevelUp() {
  // Without this check a level gained elsewhere would reach IsOnFigure, which reads `figure_`
  // unconditionally.
  if (figure_) Refresh();  // the wardrobe is open
  const int level = Manager::Get<ProgressManager>().level();
  const auto pieces = DressupPiece::All();
  // Only unowned pieces that open at exactly this level count: at level 5, a piece needing level 4
  // doesn't raise the toast.
  if (std::ranges::any_of(pieces, [&](const DressupPiece& piece) {
        return piece.LevelNeeded() == level && !piece.Owned();
      }))
    Manager::Get<ToastManager>().ShowToast(
        GetText("dressup.new.clothes", "New clothes wait in your wardrobe!"), 4);
}

void DressupState::OnGameplayStarted() {
  // StartState sets `opened_` however the screen was opened, so a visit through a button also
  // stops it from opening by itself later.
  if (!opened_ && !AreStartupWindowsSuppressed())
    Manager::Get<StateMachineManager>().PushState<DressupState>();
}

void DressupState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  opened_ = true;
  DressupStateConnector& view = *connector();
  // Read before the store is changed below, and copied into the handler, which would otherwise
  // find the tutorial already marked as shown.
  const bool firstTime = engine::Store::GetInt("hasShownTutorial") == 0;
  view.playButton->clicked.Add(*this, [this, firstTime] {
    ReturnToPlay();
    // A new player reads the same on the first page of the guide, and FinishState tells of clothes
    // that were only tried on.
    if (firstTime || !triedOn_.empty()) return;
    Manager::Get<ToastManager>().ShowToast(
        GetText("dressup.show.animals", "Show yourself to the animals and earn coins!"), 5);
  });
  view.eventButton->clicked.Add(*this, [this] { ShowEvent(); });
  view.watchAdForCoins->clicked.Add(*this, OnWatchAdForCoins);
  view.coinsForAdValue->text = engine::Join("+", Rules().GetAdGoldValue());
  std::tie(view.dailyEventNameText->translationKey, view.dailyEventNameText->defaultText) =
      TodaysText("dressup.event.name", &Event::name);
  view.dailyEventNameText->ForceRefresh();
  // The button's index is the category that PiecesOf compares with, so the order of the buttons
  // decides which tab each one opens.
  for (int i = 0; i < std::ssize(view.categoryButtons); ++i)
    view.categoryButtons[i]->clicked.Add(*this, [this, i] { FillWithItems(i); });
  view.tutorialPopup->SetActive(firstTime);
  // Marked as soon as the screen opens, so the hint doesn't come back even if the player leaves
  // without pressing an item.
  engine::Store::Set("hasShownTutorial", 1);

  // There may be no figure. The screen still works then: IsOnFigure falls back on what is worn,
  // and TryOn does nothing.
  PlayerGraphic* player = Player::Figure();
  placement_ = player ? player->graphicRepresentation->Get<DressupClothesPlacement>() : nullptr;
  figure_.emplace(player);
  figure_->UIModeOn([&](engine::Object& holder) {
    holder.SetLocalAngles({0, view.preview->turn, 0});
    view.preview->Show(holder);
  });
  // Has to come after `figure_` is set, because filling the list ends in Refresh.
  FillWithItems(0);
  // The reward is paid here, in the same store transaction as the check, and only announced later.
  // Nothing is lost if the announcement never gets to run.
  bool over = false;
  engine::Store::Transaction([&] {
    over = Manager::Get<DailyEventManager>().ShouldShowEventOver();
    if (over) PayForEvent();
  });
  if (over) StartRoutine(AnnounceEventReward());
}

engine::Routine DressupState::AnnounceEventReward() {
  // Waits one second at least, then second by second for as long as another state, such as a
  // popup, is on top.
  do co_await engine::RealSeconds(1);  // lets the player see the screen before the message
  while (Manager::Get<StateMachineManager>().currentState() != this);
  ShowEventOver(1);
}

void DressupState::ReturnFigure() {
  // Clothes that were tried on but not bought are taken off.
  if (auto* player = figure_ ? figure_->graphic() : nullptr) {
    // TryOn saves only owned pieces, so loading the saved clothes is enough to remove the others.
    player->LoadSavedClothes();
    player->setAllClothes();
  }
  if (placement_) placement_->LoadClothesFromPrefs();
  // Comes last, since the graphic used above is reached through it. The empty value also tells
  // OnLevelUp that the wardrobe is closed.
  figure_.reset();
}

void DressupState::FinishState() {
  ReturnFigure();
  // Emptied in the same step as it is tested, so that the next visit starts with nothing tried on.
  if (!std::exchange(triedOn_, {}).empty())
    Manager::Get<ToastManager>().ShowToast(
        GetText("dressup.only.tried", "To keep what you try on, press it again to buy it."), 4);
  PellmorScreen::FinishState();
}

std::vector<DressupPiece> DressupState::PiecesOf(int category) const {
  std::vector<DressupPiece> pieces;
  // The pieces point into the catalogue, and the list and its click handlers keep them, so
  // `possibleSkins` must not change while items are shown.
  for (const DressupSkin& skin : DressupSkinList::instance->possibleSkins)
    if (skin.category == category) pieces.push_back({skin.id, &skin});
  // A skin is offered as two pieces with the same id, its body in one tab and its legs in the
  // other. The id of a skin therefore means nothing without its part.
  if (category == bodyCategory || category == legsCategory)
    for (const Skin& skin : SkinList::ForPlayer()->possibleSkins)
      pieces.push_back(
          {skin.id, nullptr, category == bodyCategory ? BodyPart::Body : BodyPart::Legs});
  return pieces;
}

void DressupState::FillWithItems(int category) {
  DressupStateConnector& view = *connector();
  for (const auto& item : items_)
    if (item) engine::Destroy(&item->Owner());
  items_.clear();
  // A piece tried on before the change of tab needs two presses again, so that one press after
  // coming back doesn't spend coins.
  selected_.clear();
  for (const DressupPiece& piece : PiecesOf(category)) {
    engine::Object& object =
        engine::Instantiate(view.clothesElementTemplate->Owner(), view.changeClothesContainer);
    object.SetActive(true);
    object.Get<DressupClothingItem>()->SetValues(piece);
    // The piece is copied into the handler, because the vector from PiecesOf is gone when the
    // button is pressed.
    object.Get<engine::Button>()->clicked.Add(*this, [this, piece] { OnItem(piece); });
    items_.push_back(object.Get<DressupClothingItem>());
  }
  using Color = ColorManager::ColorCategory;
  for (int i = 0; i < std::ssize(view.categoryButtons); ++i)
    view.categoryButtons[i]->Owner().Get<ColorController>()->SetCategory(
        i == category ? Color::HIGHLIGHT_COLOR : Color::SECONDARY_COLOR);
  view.list->SetPosition({0, 1});
  Refresh();
}

void DressupState::Refresh() {
  // The first flag marks the piece that the next press would buy, the second what the figure has
  // on. A piece that was just tried on has both.
  for (const auto& item : items_)
    item->Refresh(item->piece.Key() == selected_, IsOnFigure(item->piece));
  connector()->wardrobeValue->text = std::to_string(GetWardrobeValue());
}

bool DressupState::IsOnFigure(const DressupPiece& piece) const {
  const PlayerGraphic* player = figure_->graphic();
  if (!player || !placement_) return piece.Worn();
  // Skins are compared part by part, so wearing the body of a skin doesn't mark its legs as worn.
  return piece.accessory ? placement_->Shows(*piece.accessory)
                         : player->GetCurrentCloth(piece.part) == piece.id;
}

void DressupState::OnItem(const DressupPiece& piece) {
  connector()->tutorialPopup->SetActive(false);
  if (piece.Owned()) {
    // Pressing an owned piece in between cancels the pending purchase: the unowned one has to be
    // pressed twice again.
    selected_.clear();
  } else {
    // Checked before `selected_` changes, so a locked piece is neither tried on nor made ready for
    // buying, and the earlier selection stays.
    if (const int level = piece.LevelNeeded(); Manager::Get<ProgressManager>().level() < level)
      return Manager::Get<ToastManager>().ShowToast(Common::Utils::FillIn(
          GetText("dressup.needs.level", "You can get this from level {0} on."), level));
    // The first press stores the key, finds a different old one and goes on to TryOn without
    // buying. The second finds the same key and buys. If that fails, the piece stays on the figure
    // and selected, so another press tries to buy again. After a purchase TryOn runs once more,
    // this time saving the piece.
    if (std::exchange(selected_, piece.Key()) == piece.Key() && !Buy(piece)) return;
  }
  TryOn(piece);
  Refresh();
  engine::Input::ViewChanged();  // or a double click would also buy it, or take it off again
}

bool DressupState::Buy(const DressupPiece& piece) {
  // Success is read from Owned() below, so the unlock has to happen before this call returns.
  SoftCurrency::get().TryToBuySomething(piece.Price(), [&] {
    auto& items = PlayerData::get().playerItems;
    // An accessory is unlocked by its id alone, but a skin also needs the part, as its body and
    // legs are sold separately.
    piece.accessory ? items.OnItemUnlock(piece.id, true)
                    : items.OnItemUnlock(piece.part, piece.id, true);
  });
  if (!piece.Owned())
    Manager::Get<ToastManager>().ShowToast(
        GetText("dressup.not.enough.coins", "You don't have enough coins!"));
  return piece.Owned();
}

void DressupState::TryOn(const DressupPiece& piece) {
  PlayerGraphic* player = figure_->graphic();
  if (!player || !placement_) return;
  const bool owned = piece.Owned();
  // One number for each place: accessories take 0 (Hat) to 6 (Bag), and parts of the body count
  // down from -1, so a part with the value 1 becomes -2 and can't clash with an accessory.
  const int place = piece.accessory ? int(piece.accessory->placement) : -1 - int(piece.part);
  // An owned piece replaces whatever was tried on at its place. After an unpaid hat and then an
  // owned one, FinishState has nothing to remind the player of.
  if (owned)
    triedOn_.erase(place);
  else
    triedOn_.insert(place);
  if (!piece.accessory) {
    player->SetBodyPartMaterial(piece.part, piece.id);
    // Unpaid clothes are left out of the save, which is what lets ReturnFigure undo them.
    if (owned) player->SaveCloth(piece.part);
    placement_->UpdateShoesMaterial();
  } else if (piece.accessory->placement == DressupSkin::Placement::Hair) {
    // Hair can't be taken off, and each hairstyle has its own face.
    player->SetBodyPartMaterial(BodyPart::Head,
                                DressupSkinList::instance->HeadOf(*piece.accessory));
    // The face is saved under the same condition as the hair, or the two wouldn't match when the
    // clothes are loaded again.
    if (owned) player->SaveCloth(BodyPart::Head);
    placement_->SpawnItem(*piece.accessory, owned);
  } else if (piece.Worn() && placement_->Shows(*piece.accessory)) {
    // Being shown isn't enough to get here: a piece bought by this very press is already on the
    // figure from the trial, and must stay on.
    placement_->TakeItemOff(*piece.accessory);
  } else {
    placement_->SpawnItem(*piece.accessory, owned);
  }
}

// Negative prices count as zero and can't lower the sum: owned pieces at 100, 50 and -1 give 150.
int DressupState::GetWardrobeValue() const {
  int value = 0;
  for (const DressupPiece& piece : DressupPiece::All())
    if (piece.Owned()) value += std::max(piece.Price(), 0);
  return value;
}

void DressupState::ShowEvent() const {
  auto popup = std::make_shared<Popup>();
  auto text = [](const auto& entry) { return Popup::Text(entry.first, entry.second); };
  popup->configureTitle = text(TodaysText("dressup.event.name", &Event::name));
  popup->configureMessage = [](TranslateText& message) {
    std::tie(message.translationKey, message.defaultText) =
        TodaysText("dressup.event.description", &Event::description);
    // The reward is appended by a visitor, not written into the default text, so that it also
    // follows a translated description.
    message.AddVisitor([](const std::string& description) {
      const std::string reward =
          GetText("dressup.event.reward",
                  "Wear what you like: you're in!\nCome back tomorrow for {0} coins!");
      return description + "\n" +
             Common::Utils::FillIn(reward, std::to_string(Rules().GetEventGoldValue()));
    });
  };
  popup->configureLeftButton = Popup::NoButton();
  popup->configureRightButton = Popup::Button("rateus.ok", "OK");
  Manager::Get<StateMachineManager>().PushState<GenericPopupState>(popup);
}

void DressupState::OnWatchAdForCoins() {
  // The callback captures nothing of the screen, so it doesn't depend on the wardrobe still being
  // open when the ad ends.
  FreeReward::Take("Coins", [] {
    Manager::Get<StatsManager>().AdShownWithReason(StatsManager::AdReason::PELLMOR_CURRENCY);
    SoftCurrency::get().OnSoftCurrencyChange(Rules().GetAdGoldValue());
  });
}

// Pays a single share; doubling calls it a second time. The experience can raise the level and so
// lead to OnLevelUp, which is why StartState calls this only after the list is filled.
void DressupState::PayForEvent() {
  Manager::Get<ProgressManager>().IncreaseExperience(Rules().GetEventGlamourValue());
  SoftCurrency::get().OnSoftCurrencyChange(Rules().GetEventGoldValue());
}

// Only shows amounts and pays nothing itself. With 10 experience and 50 coins for an event, the
// first popup says +10 and +50. After doubling, PayForEvent has added the second share, and the
// popup for `times` 2 shows the total, +20 and +100.
void DressupState::ShowEventOver(int times) {
  const int glamour = Rules().GetEventGlamourValue() * times;
  const int gold = Rules().GetEventGoldValue() * times;
  auto popup = std::make_shared<Popup>();
  popup->configureTitle = Popup::Text("dressup.event.over", "Thank you for taking part!");
  popup->configureMessage =
      Popup::Text("", engine::Join("+", glamour, " ", GetText("dressup.glamour", "experience"),
                                   "   +", gold, " ", GetText("dressup.gold", "coins")));
  // The reward was already paid, so it isn't lost if the player closes the popup in another way.
  popup->configureLeftButton = Popup::Button("dressup.event.collect", "Collect");
  // Offered only in the first popup, so a reward can't be doubled repeatedly.
  popup->configureRightButton =
      times > 1 ? Popup::NoButton() : Popup::Button("dressup.event.double", "Double it", [this] {
        // Closes this popup first, so that the one with the doubled amounts doesn't open on top of
        // it.
        Manager::Get<StateMachineManager>().PopState();
        RM::PostReward("DoubleCoins", [this](bool granted) {
          if (!granted) return;
          PayForEvent();
          ShowEventOver(2);
        });
      });
  Manager::Get<StateMachineManager>().PushState<GenericPopupState>(popup);
}

}  // namespace States
