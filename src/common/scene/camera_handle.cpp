#include "common/scene/camera_handle.h"

REGISTER_COMPONENT(CameraHandle)

namespace {
std::vector<engine::Ref<engine::Camera>> stack;  // the newest last
const engine::LoopStep reset(engine::Phase::Reset, [] { stack.clear(); });
}  // namespace

engine::Camera* CameraHandle::Main() {
  while (!stack.empty() && !stack.back()) stack.pop_back();
  return stack.empty() ? nullptr : stack.back().Get();
}

void CameraHandle::OnCreated() { stack.push_back(Owner().Get<engine::Camera>()); }
