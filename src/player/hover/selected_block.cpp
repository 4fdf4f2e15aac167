/*
 * Draws the aimed block's outline as a mesh of thin bars around its bounds. Show picks the shape
 * and line width, rebuilds the mesh only if one of them changed, then moves and turns the object
 * to fit the cell. The mesh is centred on the origin and unrotated, so moving to a like block
 * costs no rebuild.
 */
#include "player/hover/selected_block.h"

#include <tuple>

#include "common/scene/camera_handle.h"
#include "player/player.h"
#include "voxel/types/voxel.h"

REGISTER_COMPONENT(SelectedBlock)

using engine::vec3;

namespace {
constexpr float Gap = 0.01f;  // between the block and its frame

/// Returns the line width at which the frame at `position` looks equally thin from any distance. It
/// changes in steps, so that the mesh is seldom rebuilt.
float LineWidth(vec3 position) {
  constexpr float PerUnit = 0.005f, Step = 0.005f;
  const engine::Camera* camera = CameraHandle::Main();
  const float distance = camera ? glm::distance(camera->Owner().Position(), position) : 4;
  // PerUnit equals Step, so the width is the rounded distance times 0.005, with a minimum of 2
  // steps. A distance of 7.4 gives 7 steps or 0.035; a distance of 1 gives 0.01.
  return std::max(std::round(distance * PerUnit / Step), 2.0f) * Step;
}

engine::Bounds ShapeOf(const Dunmarl::Voxel& type) {
  const engine::Mesh* mesh = type.VColliderMesh.get();
  if (!mesh && type.VCustomMesh) mesh = type.VMesh.get();
  bool hasShape = mesh && mesh->GetBounds().size != vec3(0);
  // Blocks without a usable mesh get the full unit cube.
  return hasShape ? mesh->GetBounds() : engine::Bounds{vec3(0), vec3(1)};
}
}  // namespace

void SelectedBlock::Show(const Dunmarl::VoxelInfo& cell) {
  const engine::Bounds shape = ShapeOf(cell.GetVoxelType());
  const float width = LineWidth(cell.Position());
  // The width is at least 0.01 while width_ starts at 0, so the first call always builds the mesh.
  if (size_ != shape.size || width_ != width) {
    size_ = shape.size;
    width_ = width;
    MakeFrame();
  }
  const engine::quat rotation = engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
  // The shape's centre may lie off the cell's centre, and that offset must turn with the block.
  Owner().SetPosition(cell.Position() + rotation * shape.center);
  Owner().SetRotation(rotation);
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
  // A unit cube gives 0.5 + 0.01 = 0.51.
  const vec3 half = size_ * 0.5f + Gap;
  auto axisOf = [](int axis, float length) {
    vec3 offset(0);
    offset[axis] = length;
    return offset;
  };
  auto addSide = [&](vec3 middle, vec3 out, vec3 along, vec3 across, engine::Color color) {
    // Flipping `across` reverses the order of the corners, so that each quad faces towards `out`.
    if (glm::dot(glm::cross(along, across), out) < 0) across = -across;
    mesh->AddQuad(middle - along - across, middle + along - across, middle + along + across,
                  middle - along + across, {0, 0}, {1, 1}, color);
  };
  // The frame has light bars, which are visible from any angle, with dark lines beside them. On a
  // block of any colour, one of the two stands out.
  const engine::Color light{1, 1, 1, 0.95f}, dark{0.1f, 0.12f, 0.2f, 0.55f};
  // Three axes with four sign pairs each give the 12 edges of the box.
  for (int axis = 0; axis < 3; ++axis)
    for (float first : {-1.0f, 1.0f})
      for (float second : {-1.0f, 1.0f}) {
        const int u = (axis + 1) % 3, v = (axis + 2) % 3;
        const vec3 edge = axisOf(u, first * half[u]) + axisOf(v, second * half[v]);
        // Half a line width longer at each end, so that the bars fill the corners where they meet.
        const vec3 along = axisOf(axis, half[axis] + width_ / 2);
        // Each pass adds two opposite faces of the bar and one dark line; the second swaps the
        // axes for the other two faces.
        for (auto [outAxis, acrossAxis, side] :
             {std::tuple(u, v, first), std::tuple(v, u, second)}) {
          const vec3 out = axisOf(outAxis, width_ / 2), across = axisOf(acrossAxis, width_ / 2);
          addSide(edge + out, out, along, across, light);
          addSide(edge - out, -out, along, across, light);
          const float inwards = edge[acrossAxis] > 0 ? -1.0f : 1.0f;
          addSide(edge + axisOf(acrossAxis, inwards * width_), axisOf(outAxis, side), along, across,
                  dark);
        }
      }
  mesh->Changed();
}
