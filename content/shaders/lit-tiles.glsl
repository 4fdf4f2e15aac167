// The same as lit, for surfaces that repeat one tile of their texture: uv2 is the tile's low corner,
// and uv runs on beyond the tile. Where uv2 is below zero, uv is taken as it is.
#define TILES
#include "lit"
