#include "player/hover/selected_block.h"

#include <tuple>

#include "common/scene/camera_handle.h"
#include "player/player.h"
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

void SelectedBlock::OnLateFrame() {
  const engine::Camera* camera = CameraHandle::Main();
  if (camera && !camera->Owner().GetInParents<Player>()) Hide();
}

void SelectedBlock::MakeFrame() {
  auto& mesh = Owner().Get<engine::Model>()->mesh;
  if (!mesh) mesh = std::make_shared<engine::Mesh>();
  mesh->vertices.clear();
  mesh->triangles[0].clear();
  const vec3 half = size_ * 0.5f + Gap;
  auto axisOf = [](int axis, float length) {
    vec3 way(0);
    way[axis] = length;
    return way;
  };
  auto addSide = [&](vec3 middle, vec3 out, vec3 along, vec3 across, engine::Color color) {
    if (glm::dot(glm::cross(along, across), out) < 0) across = -across;
    mesh->AddQuad(middle - along - across, middle + along - across, middle + along + across,
                  middle - along + across, {0, 0}, {1, 1}, color);
  };
  // Light bars, which are seen at any angle, and a dark line beside them: one of the two shows on
  // every colour.
  const engine::Color light{1, 1, 1, 0.95f}, dark{0.1f, 0.12f, 0.2f, 0.55f};
  for (int axis = 0; axis < 3; ++axis)
    for (float first : {-1.0f, 1.0f})
      for (float second : {-1.0f, 1.0f}) {
        const int u = (axis + 1) % 3, v = (axis + 2) % 3;
        const vec3 edge = axisOf(u, first * half[u]) + axisOf(v, second * half[v]);
        const vec3 along = axisOf(axis, half[axis] + width_ / 2);
        for (auto [one, other, side] : {std::tuple(u, v, first), std::tuple(v, u, second)}) {
          const vec3 out = axisOf(one, width_ / 2), across = axisOf(other, width_ / 2);
          addSide(edge + out, out, along, across, light);
          addSide(edge - out, -out, along, across, light);
          const float inwards = edge[other] > 0 ? -1.0f : 1.0f;
          addSide(edge + axisOf(other, inwards * width_), axisOf(one, side), along, across, dark);
        }
      }
  mesh->Changed();
}
