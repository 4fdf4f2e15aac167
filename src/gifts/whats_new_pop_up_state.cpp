/*
 * Shows the list of new features over the title and remembers that it did. OnGui waits for the
 * title screen and pushes the popup if there are entries and the store has no mark for this
 * version; StartState sets the mark and fills the popup with one row per entry. Because the mark's
 * key holds the version, an update starts without one.
 */
#include "gifts/whats_new_pop_up_state.h"

#include "common/core/conversions.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "gifts/new_player.h"
#include "screens/title/title_state.h"

REGISTER_COMPONENT(FeatureElement)

namespace States {

REGISTER_COMPONENT(WhatsNewPopUpStateConnector)
REGISTER_COMPONENT(WhatsNewPopUpState)

using Common::Managers::Manager, Common::Managers::StateMachineManager;

namespace {
const WhatsNewModule& News() { return Gameplay::ModelManager::Of<WhatsNewModule>(); }
std::string KeyOfShown() { return "whatsnew.popup.showed." + engine::Device::ApplicationVersion(); }
}  // namespace

void WhatsNewPopUpState::OnGui() {
  auto& screens = Manager::Get<StateMachineManager>();
  if (!screens.IsCurrentStateA<TitleState>() || News().GetNewFeaturesCount() <= 0 ||
      engine::Store::GetInt(KeyOfShown()) == 1)
    return;
  // A first run sets the mark without a popup, so this version's news stays hidden in later runs
  // too.
  if (IsFirstRun())
    engine::Store::Set(KeyOfShown(), 1);
  else
    screens.PushState<WhatsNewPopUpState>();
}

void WhatsNewPopUpState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  wasOpen_ = true;
  engine::Store::Set(KeyOfShown(), 1);
  const WhatsNewPopUpStateConnector& view = *connector();
  for (int n = 1; n <= News().GetNewFeaturesCount(); ++n) {
    engine::Object& copy =
        engine::Instantiate(view.featureElementTemplate->Owner(), view.newFeaturesContent.Get());
    copy.SetActive(true);
    const FeatureElement& row = *copy.Get<FeatureElement>();
    using Type = WhatsNewPopUpStateConnector::FeatureType;
    const auto type = ToEnum<Type>(News().GetNewFeatureIconType(n));
    // A type without an entry in `featuresConfig` leaves the copied row's icon as it is.
    for (const auto& feature : view.featuresConfig)
      if (feature.type == type) row.icon->sprite = feature.icon;
    row.text->defaultText = News().GetNewFeatureText(n);
    row.text->translationKey =
        engine::Join("menu.whatsnew.feature.", engine::Device::ApplicationVersion(), ".", n);
    row.text->ForceRefresh();
  }
}

}  // namespace States
