#pragma once

#include "framework/states/fragment.h"
#include "ports/resource.h"

namespace States {

/// A panel that lists what the player carries; for developers, what there is. Its elements have a
/// QuestItemElement.
class FillWithResourcesFragment : public FillScrollListFragment {
 public:
  bool isPortalList = false;     // what some portal asks for, instead of everything else
  bool autoFillAtStart = false;  // for a list that is part of another panel
  DESCRIBE(FillWithResourcesFragment, FillScrollListFragment, isPortalList, autoFillAtStart)

  void OnStart() override {
    if (autoFillAtStart) Init(nullptr);
  }
  void Init(std::shared_ptr<FragmentStartParameter> parameter) override;
  void Fill(const std::vector<Resource>& items);
};

}  // namespace States
