/*
 * Fits a new panel into its parent, and makes the elements of scroll lists by copying a template.
 */
#include "framework/states/fragment.h"

namespace States {

REGISTER_COMPONENT(FragmentTab)

void Fragment::Init(std::shared_ptr<FragmentStartParameter> parameter) {
  startParameter = std::move(parameter);
  Owner().SetLocalScale(engine::vec3(1));
  auto& area = Owner().GetOrAdd<engine::Area>();
  area.anchor = {};
  area.SetOffsets({0, 0}, {0, 0});
}

engine::Area& FillScrollListFragment::InstantiateElement() {
  engine::Object& element = engine::Instantiate(elementTemplate->Owner(), &contentHolder->Owner());
  // The template is inactive, so its copy has to be activated to appear.
  element.SetActive(true);
  element.SetLocalScale(engine::vec3(1));
  return element.GetOrAdd<engine::Area>();
}

}  // namespace States
