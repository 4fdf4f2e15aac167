// Quarter turns about the vertical axis, clockwise seen from above.
#pragma once

#include "voxel/core/index.h"

namespace Dunmarl {

/// How a block's mesh is turned, before the cell's own rotation.
enum class MeshRotation { none, back, left, right };
DESCRIBE_ENUM(MeshRotation, none, back, left, right)

namespace RotationsUtility {
/// 0 forward, 1 right, 2 back, 3 left; -1 for up and down.
int GetFacingNumber(Facing facing);
/// The reverse; up for any other number.
Facing NumberToFace(int number);
/// Up and down stay what they are.
Facing RotateFacing(Facing facing, std::uint8_t rotation);
MeshRotation RotateMeshRotation(std::uint8_t rotation, MeshRotation basic);
/// 0, 90, 180 or -90.
float MeshRotationToDegrees(MeshRotation rotation);
}  // namespace RotationsUtility

}  // namespace Dunmarl
