#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "common/core/port.h"
#include "engine/graphics/sprite.h"
#include "framework/stats/stats_manager.h"

/// Videos that the player watches to be given something.
struct RewardedVideos : Common::Port<RewardedVideos> {
  virtual ~RewardedVideos() = default;

  /// False: nothing that needs one is offered.
  virtual bool Available() { return false; }
  /// Asks the player, who is shown what one brings; `watched` is called if one was seen to its end.
  virtual void Offer(const std::vector<std::shared_ptr<engine::Sprite>>& /*prizes*/,
                     Common::Managers::StatsManager::AdReason /*reason*/,
                     const std::function<void()>& /*watched*/) {}
};
