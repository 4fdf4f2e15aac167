// The shader of people's skins, which is the same as lit.
#include "lit"
