// Like lit, but the texture's alpha controls how much the surface glows, such as eyes in the dark.
// 1 is no glow, and 0.5 or less is full glow.
#define GLOWING
#include "lit"
