/*
 * Registers the component, whose logic is inline in its header.
 */
#include "cooking/camera_fov_changer.h"

namespace Cooking {
REGISTER_COMPONENT(CameraFovChanger)
}
