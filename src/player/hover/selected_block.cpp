#include "player/hover/selected_block.h"

#include "common/scene/camera_handle.h"
#include "voxel/types/voxel.h"

REGISTER_COMPONENT(SelectedBlock)

using engine::vec3;

namespace {
constexpr float Gap = 0.01f;  // between the block and its frame

/// Of a line that looks equally thin from everywhere; in steps, so that it seldom changes.
float WidthFrom(vec3 place) {
  constexpr float PerUnit = 0.005f, Step = 0.005f;
  const engine::Camera* camera = CameraHandle::Main();
  const float away = camera ? glm::distance(camera->Owner().Position(), place) : 4;
  return std::max(std::round(away * PerUnit / Step), 2.0f) * Step;
}

engine::Bounds ShapeOf(const Dunmarl::Voxel& type) {
  const engine::Mesh* mesh = type.VColliderMesh.get();
  if (!mesh && type.VCustomMesh) mesh = type.VMesh.get();
  bool hasShape = mesh && mesh->GetBounds().size != vec3(0);
  return hasShape ? mesh->GetBounds() : engine::Bounds{vec3(0), vec3(1)};
}
}  // namespace

void SelectedBlock::Show(const Dunmarl::VoxelInfo& cell) {
  const engine::Bounds shape = ShapeOf(cell.GetVoxelType());
  const float width = WidthFrom(cell.Position());
  if (size_ != shape.size || width_ != width) {
    size_ = shape.size;
    width_ = width;
    MakeFrame();
  }
  const engine::quat turn = engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
  Owner().SetPosition(cell.Position() + turn * shape.center);
  Owner().SetRotation(turn);
  Owner().Get<engine::Model>()->visible = true;
}

void SelectedBlock::Hide() { Owner().Get<engine::Model>()->visible = false; }

void SelectedBlock::MakeFrame() {
  auto& mesh = Owner().Get<engine::Model>()->mesh;
  if (!mesh) mesh = std::make_shared<engine::Mesh>();
  mesh->vertices.clear();
  mesh->triangles[0].clear();
  const vec3 half = size_ * 0.5f + Gap;
  // A light line along the edges and a dark one inside: one of them shows on every colour.
  auto addRing = [&](int axis, float side, float from, float to, engine::Color color) {
    const int u = (axis + 1) % 3, v = (axis + 2) % 3;
    auto corner = [&](int number, float inset) {
      vec3 place;
      place[axis] = half[axis] * side;
      place[u] = std::max(half[u] - inset, 0.0f) * (number == 0 || number == 3 ? -side : side);
      place[v] = std::max(half[v] - inset, 0.0f) * (number < 2 ? -1.0f : 1.0f);
      return place;
    };
    for (int i = 0; i < 4; ++i)
      mesh->AddQuad(corner(i, from), corner((i + 1) % 4, from), corner((i + 1) % 4, to),
                    corner(i, to), {0, 0}, {1, 1}, color);
  };
  for (int axis = 0; axis < 3; ++axis)
    for (float side : {-1.0f, 1.0f}) {
      addRing(axis, side, 0, width_, {1, 1, 1, 0.95f});
      addRing(axis, side, width_, 2 * width_, {0.1f, 0.12f, 0.2f, 0.55f});
    }
  mesh->Changed();
}
