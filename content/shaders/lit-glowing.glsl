// The same as lit, but the less alpha a place of the texture has, the more it shines by itself: eyes in the dark.
#define GLOWING
#include "lit"
