/*
 * Registers the component; its behaviour is inline in the header.
 */
#include "screens/widgets/animated_repeat_button.h"

namespace GameUI {
REGISTER_COMPONENT(AnimatedRepeatButton)
}  // namespace GameUI
