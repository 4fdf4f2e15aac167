#pragma once

#include "framework/states/fragment.h"
#include "ports/resource.h"

namespace States {

/// A panel that lists the resources in the inventory, or all resources in developer mode. Its rows
/// have a QuestItemElement.
class FillWithResourcesFragment : public FillScrollListFragment {
 public:
  bool isPortalList = false;  // true lists only the items that portals need, false only the others
  bool autoFillAtStart = false;  // true fills the list in OnStart, for use inside another panel
  DESCRIBE(FillWithResourcesFragment, FillScrollListFragment, isPortalList, autoFillAtStart)

  void OnStart() override {
    if (autoFillAtStart) Init(nullptr);
  }
  void Init(std::shared_ptr<FragmentStartParameter> parameter) override;
  void Fill(const std::vector<Resource>& items);
};

}  // namespace States
