/*
 * Opens and decorates the starter pack's screens. OnGui watches the pause menu and pushes the
 * screen when a pack is due; OpenPack fetches the offer, and Decorate sets the title and picture.
 * Whether a pack is due is up to OfferPackManager, while titles and gender come from
 * OfferSettingsModule.
 */
#include "gifts/packs/starter_pack_state.h"

#include "framework/config/model_manager.h"
#include "player/looks/skin_list.h"
#include "screens/pause/pause_state.h"

namespace States {

REGISTER_COMPONENT(StarterPackState)
REGISTER_COMPONENT(DynamicStarterPackState)

using Common::Managers::Manager, Common::Managers::OfferSettingsModule;

namespace {
// Forces the setting into the enum's range before the cast: -1 becomes 0.
Skin::Gender StarterPackGender() {
  const int gender = Gameplay::ModelManager::Of<OfferSettingsModule>().GetStarterGender();
  return static_cast<Skin::Gender>(std::clamp(gender, 0, static_cast<int>(Skin::Gender::TRANS)));
}
}  // namespace

void StarterPackState::OnGui() {
  if (!Manager::Contains<OfferPackManager>() || !Packs().showInPauseState) return;
  auto& screens = Manager::Get<Common::Managers::StateMachineManager>();
  // The flag is cleared only once the pause menu has left the stack, so closing this screen over
  // the menu doesn't open it again.
  if (!screens.IsStacked(engine::Type::Of<PauseState>())) shownInThisPause_ = false;
  if (shownInThisPause_ || !screens.IsCurrentStateA<PauseState>() ||
      !Packs().ShouldShowStarterPack())
    return;
  shownInThisPause_ = true;
  screens.PushState(GetType());
}

std::optional<OfferPackManager::Offer> StarterPackState::OpenPack() {
  auto offer = Packs().GetStarterPack();
  if (offer) Packs().OnStarterShow();
  return offer;
}

void StarterPackState::ShowTitle(int number) {
  const std::string& title =
      Gameplay::ModelManager::Of<OfferSettingsModule>().GetStarterPackTitle(number);
  if (title.empty()) return;
  TranslateText& text = *connector()->titleText;
  text.translationKey = "starterpack.title." + title;
  text.defaultText = title;
  text.ForceRefresh();
}

void StarterPackState::Decorate(int number) {
  ShowTitle(number);
  // Every gender except FEMALE gets the boy's picture and colour.
  const bool girl = StarterPackGender() == Skin::Gender::FEMALE;
  const std::string& path = girl ? girlBGpath : boyBGpath;
  connector()->packBackground->sprite =
      path.empty() ? Banner(0) : engine::Load<engine::Sprite>(path);
  for (engine::Image* image : connector()->colorItems) image->color = girl ? girlColor : boyColor;
}

std::string StarterPackState::ItemId() const {
  return engine::Join("starterpack_", engine::NameOf(StarterPackGender()));
}

void DynamicStarterPackState::Decorate(int number) {
  // The base version isn't called, so `colorItems` get no tint here.
  ShowTitle(number);
  connector()->packBackground->sprite = Banner(number);
}

}  // namespace States
