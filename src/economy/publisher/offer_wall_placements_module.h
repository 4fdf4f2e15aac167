#pragma once

#include <array>

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The names of the places where a publisher's offer wall can appear. Each suffix selects a minimum
/// price for the ads there.
class OfferWallPlacementsModule : public ModelModule {
 public:
  static constexpr std::array allSuffixes{"",        "_nofloor", "_floor1", "_floor2",
                                          "_floor3", "_floor4",  "_floor5"};

  explicit OfferWallPlacementsModule(std::vector<std::string> placements)
      : placements(std::move(placements)) {}

  const std::vector<std::string> placements;
};

}  // namespace Common::Managers
