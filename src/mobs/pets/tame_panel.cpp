/*
 * Fills the panel's widgets for one creature and keeps the panel above it on the screen.
 * ShowAndPosition stores the creature, and OnGui reads it back to place the panel. Refresh writes
 * only to the widgets, so it leaves the stored creature as it is.
 */
#include "mobs/pets/tame_panel.h"

#include "common/scene/camera_handle.h"
#include "engine/canvas/area.h"
#include "framework/config/translations_manager.h"

REGISTER_COMPONENT(TamePanelController)

using engine::vec2;

void TamePanelController::ShowAndPosition(const Pettable* pet, engine::Key key) {
  // Stored before the null check, so that null clears the old pet: Wanted then returns false and
  // OnGui leaves early.
  pet_ = pet;
  if (!pet) return;
  auto& shortcut = *tameButton->Owner().Get<KeyboardKeyFakeInput>();
  if (shortcut.key != key) shortcut.ChangeKeyTo(key);
  tameKey->text = engine::NameOf(key);
  Refresh(*pet, true);
}

void TamePanelController::Refresh(const Pettable& pet, bool allowButtons) {
  const HumanMob* person = pet.person();
  personName->text = person ? person->Name() : "";
  tameButton->Owner().SetActive(allowButtons && CanStroke(pet));
  moveModeButton->Owner().SetActive(allowButtons && pet.tamed() && pet.canFollow());
  // The bar's filled share: a trust of 30 out of 120 fills a quarter.
  tameProgress->fillAmount = pet.tameValue() / pet.tameMaxValue;
  heart->sprite = pet.tamed() ? loveHeart : hateHeart;
  followStayImage->sprite = pet.following() ? staySprite : followSprite;
  using Common::Managers::TranslationsManager;
  followStayText->text = pet.following() ? TranslationsManager::GetText("pets.wait", "Wait")
                                         : TranslationsManager::GetText("pets.come", "Come");
}

void TamePanelController::OnGui() {
  const engine::Camera* camera = CameraHandle::Main();
  const auto* screen = Owner().Parent()->Get<engine::Area>();
  if (!pet_ || !camera || !screen) return;
  const engine::vec3 position =
      pet_->Owner().Position() + pet_->relativeTamePanelPos * pet_->Owner().Scale();
  // The panel keeps these distances from the edges of the window, where it would cover other
  // buttons.
  constexpr vec2 Low{330, 230}, High{330, 230};  // canvas units
  auto& area = *Owner().Get<engine::Area>();
  // The panel's extent on either side of its pivot. With a width of 200 and a pivot of 0.25, these
  // are 50 and 150, so the pivot stays at least 380 from the left edge and 480 from the right.
  const vec2 left = area.pivot * area.size, right = area.size - left;
  const engine::Rect all = screen->Inside();
  area.position = glm::clamp(screen->FromScreen(vec2(camera->ToScreen(position))),
                             all.min + Low + left, all.max - High - right);
}
