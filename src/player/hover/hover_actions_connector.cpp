/*
 * Collects the offers of the hover actions and carries out what the player does to blocks. In each
 * frame OnBeforeActionsUpdate must run before the first offer and OnAfterActionsUpdate after the
 * last, or the buttons don't match the offers. The buttons stay bound to this object, whose
 * private methods run whichever action holds the offer at the time of the press.
 */
#include "player/hover/hover_actions_connector.h"

#include <algorithm>

#include "framework/audio/mixers_manager.h"
#include "ports/quests.h"
#include "voxel/behaviours/auto_connection_rails_voxel_events.h"
#include "voxel/behaviours/spawn_template.h"
#include "voxel/core/engine.h"

using Dunmarl::VoxelInfo, Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId;
using Gameplay::Audio::GameSound, Gameplay::Audio::MixersManager;
using enum GameplayActionButton;

HoverActionsConnector::HoverActionsConnector(View& gameplay, Dunmarl::PlayerMovement& movement,
                                             std::vector<HoverActionType> allowedHoverActions)
    : gameplay_(gameplay),
      movement_(movement),
      allowedHoverActions_(std::move(allowedHoverActions)) {
  using Self = HoverActionsConnector;
  // Bound just once: an empty offer does nothing when run, so a press without an offer is
  // harmless.
  gameplay.SetButtonCallback(USE_BUTTON, ButtonAction::Of<&Self::OnUse>(*this));
  gameplay.SetButtonCallback(FISHING_BUTTON, ButtonAction::Of<&Self::OnFishing>(*this));
  gameplay.SetButtonCallback(CURE_BUTTON, ButtonAction::Of<&Self::OnCure>(*this));
}

bool HoverActionsConnector::IsHoverActionEnabled(HoverActionType type) const {
  return std::ranges::find(allowedHoverActions_, type) != allowedHoverActions_.end();
}

void HoverActionsConnector::EnableUseAction(const ButtonAction& action, Attention attention) {
  // Only a strictly better earlier offer stays. If a door and then a mob are offered with equal
  // attention, neither beats the other, and the mob gets the key. Without an offer, useAttention_
  // is left over from before and must not be compared.
  if (onUseAction && useAttention_.Beats(attention)) return;
  onUseAction = action;
  useAttention_ = attention;
}
void HoverActionsConnector::DisableUseAction(const ButtonAction& action) {
  // An offer that this action had replaced doesn't come back; the key stays empty unless another
  // offer follows.
  if (onUseAction == action) onUseAction = {};
}

void HoverActionsConnector::OnBeforeActionsUpdate() {
  onUseAction = onFishingAction = onCureAction = {};
  gameplay_->SetAllButtonsAvaibility(false);
  for (auto button : {FALL_BUTTON, JUMP_BUTTON, CHANGE_MOVE_MODE})
    gameplay_->SetButtonAvaibility(button, true);
}

void HoverActionsConnector::OnAfterActionsUpdate() {
  // The buttons were all turned off before the updates, so they only need turning on here. The
  // fishing button is left as it is.
  if (onUseAction) gameplay_->SetButtonAvaibility(USE_BUTTON, true);
  if (onCureAction) gameplay_->SetButtonAvaibility(CURE_BUTTON, true);
}

bool HoverActionsConnector::OnVoxelPlace(const VoxelInfo& aimed) {
  if (!aimed) return false;
  const std::uint16_t held = Dunmarl::ExampleInventory::HeldBlock;
  auto* block = GetInstanceForVoxelId(aimed.GetVoxel());  // null for an empty cell
  // Read before the click, which may turn the block; the comparison below needs the old value.
  const std::uint8_t rotation = aimed.GetVoxelRotation();
  // Trains are placed on the aimed rails, not in the cell next to them.
  const bool isRails = dynamic_cast<Dunmarl::AutoConnectionRailsVoxelEvents*>(block);
  auto* train =
      isRails ? Dunmarl::Engine::GetVoxelTemplate(held).Get<Dunmarl::SpawnTemplate>() : nullptr;
  // A train goes on the rails, an existing block handles the click itself, and only an empty cell
  // leads to placing directly. If a click turns a door from rotation 0 to 1 and returns false, the
  // sound plays but the result stays false, so the caller takes nothing from the inventory.
  const bool placed = train   ? train->Spawn(aimed)
                      : block ? block->OnMouseDown(Dunmarl::AddButton, aimed)
                              : Dunmarl::Voxel::PlaceBlock(aimed.Adjacent(), held);
  // Opening a door only rotates its block, but makes the same sound as placing one.
  if (placed || aimed.GetVoxelRotation() != rotation) MixersManager::Play(GameSound::BLOCK_PLACE);
  return placed;
}

void HoverActionsConnector::OnVoxelDestroyed(const VoxelInfo& aimed) {
  // Kept from before the dig, as the cell may hold something else by the time quests are told.
  const std::uint16_t id = aimed.GetVoxel();
  auto* block = GetInstanceForVoxelId(id);
  if (!block) return;
  MixersManager::Play(GameSound::BLOCK_DESTROY);
  block->OnMouseDown(Dunmarl::DigButton, aimed);
  Quests::get().OnBlockDestroyed(id);
}

void HoverActionsConnector::OnVoxelRotate(const VoxelInfo& aimed) {
  if (auto* block = GetInstanceForVoxelId(aimed.GetVoxel())) block->OnBlockRotate(aimed);
}
