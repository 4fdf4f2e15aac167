#pragma once

#include <vector>

#include "engine/core/object.h"
#include "ports/resource.h"

/// The items that open a world's portal.
struct PortalData {
  std::vector<Resource> neededResources;  // the player must carry at least one of each
  DESCRIBE(PortalData, void, neededResources)

  bool CanPlayerUsePortal() const;
};

/// Holds the items that each world's portal needs, indexed by WorldData::ShippedNumber. The last
/// entry applies to all other worlds.
class PortalDataHolder : public engine::Component {
 public:
  std::vector<PortalData> portalData;
  DESCRIBE(PortalDataHolder, engine::Component, portalData)

  /// Returns the portal requirements of the loaded world, or null if `portalData` is empty.
  const PortalData* Here() const;
  bool CanPlayerUsePortal() const { return Here() && Here()->CanPlayerUsePortal(); }
  /// Whether any world's portal needs this resource.
  bool IsItemAPortalItem(int id) const;
};
