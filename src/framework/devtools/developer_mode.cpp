/*
 * Compares each new tap with a fixed left/right sequence and, once the sequence is complete,
 * switches developer mode on. Callbacks wait in a list until then; switching on empties the list
 * and runs them, so a callback needs a new registration to run again.
 */
#include "framework/devtools/developer_mode.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/graphics/window.h"
#include "engine/input/input.h"

namespace Common::Managers {

REGISTER_COMPONENT(DeveloperModeBehaviour)
REGISTER_COMPONENT(DeveloperWarning)

void DeveloperModeBehaviour::AddOnActivatedCallback(const std::string& name,
                                                    std::function<void()> callback) {
  if (std::none_of(onActivatedCallbacks_.begin(), onActivatedCallbacks_.end(),
                   [&](const auto& known) { return known.first == name; }))
    onActivatedCallbacks_.emplace_back(name, std::move(callback));
  // While the mode is on, nothing stays queued: the callback just added runs before this returns.
  if (isDeveloper_) TriggerCallbacks();
}

void DeveloperModeBehaviour::DeveloperOn() {
  isDeveloper_ = true;
  TriggerCallbacks();
}

void DeveloperModeBehaviour::TriggerCallbacks() {
  // The list is emptied before the first callback runs, so a callback can register another without
  // changing the vector that is being iterated.
  for (const auto& [name, callback] : std::exchange(onActivatedCallbacks_, {}))
    engine::Guarded(callback, name.c_str());
}

void DeveloperModeBehaviour::OnFrame() {
  const engine::Touch* touch = engine::Input::FindTouch(0);
  if (!touch || touch->phase != engine::Touch::Phase::Began) return;
  bool right = touch->position.x > static_cast<float>(engine::Window::Width() / 2);
  const auto& steps = leftRightTapCheatSequence;
  int next = currentCorrectSequenceIndex + 1;
  // A wrong tap starts over, but counts as the first tap if it fits: left, left, left gives index
  // 0, while a right tap gives -1.
  if (right == steps[next])
    currentCorrectSequenceIndex = next;
  else
    currentCorrectSequenceIndex = right == steps[0] ? 0 : -1;
  if (currentCorrectSequenceIndex < std::ssize(steps) - 1) return;
  // Without this reset, the next tap would read past the end of the sequence.
  currentCorrectSequenceIndex = -1;
  DeveloperOn();
}

void DeveloperWarning::DuplicatedManagersContainer() {
  duplicatedManagersContainer = true;
  engine::Log::Warning("There are two containers of managers in the scenes; the second is ignored");
}

}  // namespace Common::Managers
