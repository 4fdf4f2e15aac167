#include "player/looks/player_graphic.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/graphics/renderer.h"
#include "engine/store/store.h"
#include "framework/config/model_module.h"
#include "player/dressup/dressup_skin_list.h"
#include "player/looks/skin_list.h"
#include "player/movement/player_movement.h"

using engine::Object, engine::Renderer;

REGISTER_COMPONENT(PlayerGraphic)

namespace {
/// Returns the store key for the chosen skin. Editions with a wardrobe use the wardrobe's keys.
std::string KeyOf(BodyPart part) {
  return DressupSkinList::instance ? engine::Join("dressup.saved", engine::NameOf(part))
                                   : "clothes." + Common::Managers::KeyPart(part);
}
/// The material slots of the main body, which shows the skins of the body and of the legs.
constexpr std::size_t BodySlot = 0, LegsSlot = 1;

void Dress(Object* part, const std::shared_ptr<engine::Material>& material, std::size_t slot = 0) {
  auto* renderer = part ? part->Get<Renderer>() : nullptr;
  if (!renderer) return;
  if (renderer->materials.size() <= slot) renderer->materials.resize(slot + 1);
  renderer->materials[slot] = material;
}
void Show(Object* part, bool shown) {
  if (auto* renderer = part ? part->Get<Renderer>() : nullptr) renderer->SetEnabled(shown);
}
}  // namespace

void PlayerGraphic::OnCreated() {
  if (!graphicRepresentation) graphicRepresentation = &Owner();
  lastPosition_ = Owner().Position();
  if (isNPC) return;
  LoadSavedClothes();
  setAllClothes();
}

void PlayerGraphic::LoadSavedClothes() {
  for (BodyPart part : BodyParts) setCurrentCloth(part, SavedCloth(part));
}
int PlayerGraphic::SavedCloth(BodyPart part) { return engine::Store::GetInt(KeyOf(part)); }
void PlayerGraphic::SaveClothesToPlayerPrefs() const {
  for (BodyPart part : BodyParts) SaveCloth(part);
}
void PlayerGraphic::SaveCloth(BodyPart part) const {
  engine::Store::Set(KeyOf(part), GetCurrentCloth(part));
}
void PlayerGraphic::SetBodyPartMaterial(BodyPart part, int index) {
  setCurrentCloth(part, index);
  setAllClothes();
}
void PlayerGraphic::SetWholeBodyl(int index) {
  for (BodyPart part : BodyParts) setCurrentCloth(part, index);
  setAllClothes();
}

void PlayerGraphic::setAllClothes() {
  SkinList* skins = isNPC ? SkinList::instance() : SkinList::ForPlayer();
  auto face = skins ? skins->GetClothes(GetCurrentCloth(BodyPart::Head)) : nullptr;
  if (!face) return;
  // In editions with separate hair models, the head has a skin without hair.
  if (const DressupSkinList* dressup = DressupSkinList::instance)
    face = dressup->GetHeadMaterial(GetCurrentCloth(BodyPart::Head));
  Dress(head, face);

  const auto body = skins->GetClothes(GetCurrentCloth(BodyPart::Body), face->texture);
  Dress(mainBody, body, BodySlot);
  Dress(leftArm, body);
  Dress(rightArm, body);

  if (!hasLegs()) return;
  const auto legs = skins->GetClothes(GetCurrentCloth(BodyPart::Legs), face->texture);
  Dress(mainBody, legs, LegsSlot);
  Dress(leftLeg, legs);
  Dress(rightLeg, legs);
}

void PlayerGraphic::ShowHands(bool shown) {
  Show(leftArm, shown);
  Show(rightArm, shown);
}
void PlayerGraphic::ShowBodyAndLegs(bool shown) {
  if (hasLegs()) {
    Show(leftLeg, shown);
    Show(rightLeg, shown);
  } else if (tail) {
    tail->SetActive(shown);
  }
  Show(mainBody, shown);
}

void PlayerGraphic::DressArm(engine::Object& arm, bool right) const {
  const auto& side = right ? rightArm : leftArm;
  auto *sleeve = arm.Get<engine::Model>(), *own = side ? side->Get<engine::Model>() : nullptr;
  if (sleeve && own) sleeve->materials = own->materials;
}

void PlayerGraphic::Swing() {
  if (auto* arm = rightArm ? rightArm->Get<engine::Animator>() : nullptr) arm->SetTrigger("swing");
}
void PlayerGraphic::Grab(Object& object) {
  object.SetParent(holdingPivot, engine::Placement::KeepLocal);
  if (auto* motion = animator()) motion->SetBool("holding", true);
}
void PlayerGraphic::UnGrab() {
  if (auto* motion = animator()) motion->SetBool("holding", false);
  if (!holdingPivot) return;
  for (Object* held : holdingPivot->Children()) engine::Destroy(held);
}

/// Sets the animator's parameters: the speed from the distance that the figure really moved, and
/// the kind of motion from PlayerMovement.
void PlayerGraphic::OnFrame() {
  engine::vec3 moved = Owner().Position() - lastPosition_;
  lastPosition_ += moved;
  auto* motion = animator();
  float seconds = engine::Clock::Delta();
  if (!motion || seconds <= 0) return;

  // The speed is smoothed, because physics bodies don't move in every frame.
  float newSpeed = std::min(glm::length(engine::vec2(moved.x, moved.z)) / seconds, 20.0f);
  speed_ = glm::mix(speed_, newSpeed, std::min(seconds * 12, 1.0f));
  motion->SetFloat("speed", std::max(speed_, 1.0f));  // keeps the legs moving at a wall

  auto* player = isNPC ? nullptr : Owner().GetInParents<Dunmarl::PlayerMovement>();
  if (!player) return;
  bool swims = player->Underwater(), flies = player->isFlying() && !swims;
  bool sits = player->IsSitting() || player->IsMounted(), stands = sits || player->IsGrounded();
  inAir_ = stands ? 0 : inAir_ + seconds;
  motion->SetBool("sitting", sits);
  motion->SetBool("swimming", swims && !stands);
  motion->SetBool("flying", flies && !stands);
  motion->SetBool("falling", !swims && !flies && inAir_ > 0.08f);  // going down a step isn't a fall
}
