// The same as lit, for surfaces that repeat one tile of their texture: uv2 is the tile's corner, and
// uv runs on beyond the tile.
#define TILES
#include "lit"
