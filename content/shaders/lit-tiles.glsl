// Like lit, but repeats one tile of a tile sheet. uv2 is the tile's lower left corner, and uv may
// go beyond the tile. If uv2 is negative, uv is used without repeating.
#define TILES
#include "lit"
