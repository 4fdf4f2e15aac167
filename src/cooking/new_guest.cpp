/*
 * Finds the guest that is new on the coming day and puts its translated name and a turned copy of
 * its figure on show.
 */
#include "cooking/new_guest.h"

#include "common/scene/misc.h"
#include "cooking/work_controller.h"
#include "framework/config/translations_manager.h"

namespace Cooking {

REGISTER_COMPONENT(NewGuest)

void NewGuest::OnStart() {
  auto& kitchen = WorkController::Current();
  // With wave() at 3, this asks for the guest of day 4.
  const auto guest = kitchen.customerSpawner->NewOn(kitchen.workData.wave() + 1);
  if (!guest) return Owner().SetActive(false);
  const std::string& name = guest->Prototype().Name();
  guestName->text = Common::Managers::TranslationsManager::GetText(
      "guest." + Common::Utils::Misc::CustomNameToKey(name), name);
  engine::Object& figure = engine::Instantiate(*guest->Prototype().Find("figure"));
  figure.SetAngles({0, portrait->turn, 0});
  portrait->Show(figure);
}

}  // namespace Cooking
