#include "player/hover/hover_actions_connector.h"

#include <algorithm>

#include "framework/audio/clips_manager.h"
#include "framework/audio/mixers_manager.h"
#include "quests/quests.h"
#include "voxel/behaviours/voxel_events.h"

using Gameplay::Audio::GameSound;
using enum GameplayActionButton;

HoverActionsConnector::HoverActionsConnector(View& gameplay, Dunmarl::PlayerMovement& movement,
                                             std::vector<HoverActionType> allowedHoverActions)
    : gameplay_(gameplay),
      movement_(movement),
      allowedHoverActions_(std::move(allowedHoverActions)) {
  gameplay.SetButtonCallback(USE_BUTTON, [this] { onUseAction(); });
  gameplay.SetButtonCallback(FISHING_BUTTON, [this] { onFishingAction(); });
  gameplay.SetButtonCallback(CURE_BUTTON, [this] { onCureAction(); });
  gameplay.SetButtonVisibility(FILL_BLUEPRINT_BUTTON, false);
}

bool HoverActionsConnector::IsHoverActionEnabled(HoverActionType type) const {
  return std::ranges::find(allowedHoverActions_, type) != allowedHoverActions_.end();
}

void HoverActionsConnector::EnableLowPriorityUseAction(const ButtonAction& action) {
  if (!onUseAction) onUseAction = action;
}
void HoverActionsConnector::DisableUseAction(const ButtonAction& action) {
  if (onUseAction == action) onUseAction = {};
}
void HoverActionsConnector::DisableCureAction(const ButtonAction& action) {
  if (onCureAction == action) onCureAction = {};
}
void HoverActionsConnector::EnableFishingUI(bool visible) {
  gameplay_->SetButtonVisibility(FISHING_BUTTON, visible);
}

void HoverActionsConnector::OnBeforeActionsUpdate() {
  gameplay_->SetAllButtonsAvaibility(false);
  for (auto button :
       {FALL_BUTTON, JUMP_BUTTON, CHANGE_MOVE_MODE, ATTACK_BUTTON, FILL_BLUEPRINT_BUTTON})
    gameplay_->SetButtonAvaibility(button, true);
}

void HoverActionsConnector::OnAfterActionsUpdate() {
  if (onUseAction) gameplay_->SetButtonAvaibility(USE_BUTTON, true);
  if (onCureAction) gameplay_->SetButtonAvaibility(CURE_BUTTON, true);
}

bool HoverActionsConnector::OnVoxelPlace(const Dunmarl::VoxelInfo& aimed) {
  auto* block = Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId(aimed.GetVoxel());
  if (!block || !block->OnMouseDown(Dunmarl::AddButton, aimed)) return false;
  PlaySound(GameSound::BLOCK_PLACE);
  return true;
}

void HoverActionsConnector::OnVoxelDestroyed(const Dunmarl::VoxelInfo& aimed) {
  std::uint16_t id = aimed.GetVoxel();
  if (auto* block = Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId(id)) {
    PlaySound(GameSound::BLOCK_DESTROY);
    block->OnMouseDown(Dunmarl::DigButton, aimed);
  }
  Quests::get().OnBlockDestroyed(id);
}

void HoverActionsConnector::OnVoxelRotate(const Dunmarl::VoxelInfo& aimed) {
  if (auto* block = Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId(aimed.GetVoxel()))
    block->OnBlockRotate(aimed);
}

void HoverActionsConnector::PlaySound(GameSound clip) {
  using Common::Managers::Manager;
  Gameplay::Audio::MixersManager::Play(
      Manager::Get<Gameplay::Audio::ClipsManager>().GetClipFor(clip));
}
