#include "mobs/pets/tame_panel.h"

#include "common/scene/camera_handle.h"
#include "engine/canvas/area.h"

REGISTER_COMPONENT(TamePanelController)

void TamePanelController::ShowAndPosition(const Pettable* pet, engine::Key key) {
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
  tameProgress->fillAmount = pet.tameValue() / pet.tameMaxValue;
  heart->sprite = pet.tamed() ? loveHeart : hateHeart;
  followStayImage->sprite = pet.following() ? staySprite : followSprite;
}

void TamePanelController::OnGui() {
  const engine::Camera* camera = CameraHandle::Main();
  const auto* screen = Owner().Parent()->Get<engine::Area>();
  if (!pet_ || !camera || !screen) return;
  const engine::vec3 position =
      pet_->Owner().Position() + pet_->relativeTamePanelPos * pet_->Owner().Scale();
  Owner().Get<engine::Area>()->position =
      screen->FromScreen(engine::vec2(camera->ToScreen(position)));
}
