// Of people's skins.
#include "lit"
