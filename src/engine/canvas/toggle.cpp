/*
 * Keeps a toggle's state and its group's chosen toggle in step, whether a change comes from code,
 * a click or enabling.
 */
#include "engine/canvas/toggle.h"

namespace engine {

REGISTER_COMPONENT(ToggleGroup)
REGISTER_COMPONENT(Toggle)

void Toggle::Set(bool now) {
  if (on == now) return;
  if (ToggleGroup* group = Group()) {
    Ref<Toggle> before = group->chosen_;
    group->chosen_ = now ? this : nullptr;
    if (before && before != this) before->Set(false);
    // The nested Set(false) has cleared chosen_ in the shared group, so it is put back before
    // changed is raised.
    if (now) group->chosen_ = this;
  }
  on = now;
  changed(on);
}

void Toggle::Join(Node& node) {
  Control::Join(node);
  if (mark) mark->shade.a = on ? 1 : 0;
}

void Toggle::OnEnabled() {
  ToggleGroup* group = on ? Group() : nullptr;
  if (!group) return;
  if (group->chosen_ && group->chosen_ != this)
    on = false;  // another toggle of the group is on already
  else
    group->chosen_ = this;
}

void Toggle::OnSubmit() {
  if (!Usable()) return;
  ToggleGroup* group = Group();
  if (!on || !group || group->mayBeOff) Set(!on);
}

}  // namespace engine
