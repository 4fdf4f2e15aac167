// Quarter turns about the vertical axis, clockwise seen from above.
#pragma once

#include "voxel/core/index.h"

namespace Dunmarl {

/// How a block's mesh is turned, before the cell's own rotation.
enum class MeshRotation { none, back, left, right };
DESCRIBE_ENUM(MeshRotation, none, back, left, right)

namespace RotationsUtility {
/// Returns 0 for forward, 1 for right, 2 for back, 3 for left, and -1 for up and down.
int GetFacingNumber(Facing facing);
/// The inverse of GetFacingNumber. Returns up for a number outside 0..3.
Facing NumberToFace(int number);
/// Turns a facing by `rotation` quarter turns. Up and down don't change.
Facing RotateFacing(Facing facing, std::uint8_t rotation);
MeshRotation RotateMeshRotation(std::uint8_t rotation, MeshRotation basic);
/// Returns the rotation as a yaw in degrees: 0 for none, 90 for right, 180 for back, -90 for left.
float MeshRotationToDegrees(MeshRotation rotation);
}  // namespace RotationsUtility

}  // namespace Dunmarl
