/*
 * Lists the marked cameras in the order of their creation; OnCreated extends the list, and Main
 * trims it.
 */
#include "common/scene/camera_handle.h"

#include "common/core/copy_components.h"
#include "engine/graphics/window.h"

REGISTER_COMPONENT(CameraHandle)

namespace {
std::vector<engine::Ref<engine::Camera>> stack;  // the newest camera is the last
const engine::LoopStep reset(engine::Phase::Reset, [] { stack.clear(); });
}  // namespace

// Only dead entries at the end are removed. One further down stays until those above it are gone.
engine::Camera* CameraHandle::Main() {
  while (!stack.empty() && !stack.back()) stack.pop_back();
  return stack.empty() ? nullptr : stack.back().Get();
}

std::shared_ptr<engine::Texture> CameraHandle::DrawView(int width, int height) {
  const engine::Camera* main = Main();
  if (!main || !engine::Window::IsOpen()) return nullptr;
  // Drawing through a temporary copy leaves the player's camera and its target alone. Position and
  // rotation belong to the object, so they are copied separately.
  engine::Object& holder = engine::CreateObject("newCamera");
  auto& camera = holder.Add<engine::Camera>();
  Common::Utils::CopyComponents::CopyFields(*main, camera);
  holder.SetPosition(main->Owner().Position());
  holder.SetRotation(main->Owner().Rotation());
  camera.target = engine::Target::Create(width, height);
  camera.DrawNow();
  engine::Destroy(&holder);
  return camera.target->Read();
}

void CameraHandle::OnCreated() { stack.push_back(Owner().Get<engine::Camera>()); }
