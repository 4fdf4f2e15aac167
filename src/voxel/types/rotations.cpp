/*
 * Turns facings and mesh rotations by finding their place in a clockwise ring of four and stepping
 * on from there, modulo 4.
 */
#include "voxel/types/rotations.h"

namespace Dunmarl {

namespace {
constexpr std::array Ring{Facing::forward, Facing::right, Facing::back, Facing::left};
// The enum has another order, so its values can't serve as numbers of quarter turns.
constexpr std::array MeshRing{MeshRotation::none, MeshRotation::right, MeshRotation::back,
                              MeshRotation::left};

template <class T>
int IndexIn(const std::array<T, 4>& ring, T value) {
  for (int i = 0; i < 4; ++i)
    if (ring[i] == value) return i;
  return -1;
}
}  // namespace

int RotationsUtility::GetFacingNumber(Facing facing) { return IndexIn(Ring, facing); }

Facing RotationsUtility::NumberToFace(int number) {
  return number >= 0 && number < 4 ? Ring[number] : Facing::up;
}

// Left is number 3, so two turns give 5 % 4 = 1, which is right.
Facing RotationsUtility::RotateFacing(Facing facing, std::uint8_t rotation) {
  int number = GetFacingNumber(facing);
  return number < 0 ? facing : Ring[(number + rotation) % 4];
}

MeshRotation RotationsUtility::RotateMeshRotation(std::uint8_t rotation, MeshRotation basic) {
  return MeshRing[(IndexIn(MeshRing, basic) + rotation) % 4];
}

float RotationsUtility::MeshRotationToDegrees(MeshRotation rotation) {
  // In the order of MeshRing; the two must change together.
  constexpr std::array degrees{0.0f, 90.0f, 180.0f, -90.0f};
  return degrees[IndexIn(MeshRing, rotation)];
}

}  // namespace Dunmarl
