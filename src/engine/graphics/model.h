// Figures and machines made of boxes and balls, written as text in .model files:
//
//   <model texture="models/robot">
//     <box size="0.8 0.6 0.6" at="0 0.9 0" color="#F2B84B" round="0.1">
//       <face sides="Front" picture="0 0 16 12"/>
//     </box>
//     <ball size="0.12 0.12 0.06" at="0.2 1 0.3" color="#202030" mirrored="true"/>
//   </model>
//
// A box can also be textured from its net, an area of the texture that shows the unfolded box:
//
//   <box net="0 48" pixels="8 8 8"/>
//
// Blocks, and objects that are as large as blocks, use the tiles of a tile sheet instead. A tile
// covers one world unit, so that smaller parts look as if they were cut out of a whole block:
//
//   <model texture="blocks/sheet" tiles="32">
//     <box size="1 0.1 1" at="0 0.4 0" tile="0 28"> <face sides="Top" tile="4 25"/> </box>
//   </model>
//
// Triangles that lie inside another part are removed, unless the model has a texture, which may
// have holes.
//
// A file gives one Mesh. Parts that move separately need files of their own, which a template puts
// together.
#pragma once

#include <memory>
#include <vector>

#include "engine/core/resources.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/texture.h"

namespace engine {

/// One side of a box, named as seen by the figure itself: it looks forward, to positive z.
enum class Side { Left, Right, Bottom, Top, Back, Front };
DESCRIBE_ENUM(Side, Left, Right, Bottom, Top, Back, Front)

/// What boxes and balls have in common. Lengths are in units of the world.
struct ModelPart {
  vec3 size{1};
  vec3 at{0};  // the part's centre in the model's space
  quat turn = NoTurn;
  Color color;
  int list = 0;  // the index of the mesh's triangle list (material) that the part goes into
  bool mirrored = false;  // true adds a second copy of the part, mirrored at x = 0
  DESCRIBE(ModelPart, void, size, at, turn, color, list, mirrored)
};

/// Makes some sides of a box look different.
struct ModelFace {
  std::vector<Side> sides;
  Color color;
  vec4 picture{0};  // left, bottom, width and height in pixels of the model's texture
  vec2 tile{0};     // the column and row of the face's tile in a tile sheet, from the lower left
  DESCRIBE(ModelFace, void, sides, color, picture, tile)
  REQUIRED(sides)
};

struct ModelBox : ModelPart {
  float round = 0;  // the width of the bevel on the box's edges, which is shaded as if round
  vec2 taper{1};    // the width and depth of the box's top, as fractions of its bottom's
  /// The texture rectangle shown on all sides of the box: left, bottom, width and height in pixels.
  vec4 picture{0};
  vec2 tile{0};
  // `net` is the lower left pixel of the unfolded box in the texture: right, front, left and back
  // in a row, the top above the front and the bottom beside it. `pixels` are the box's width,
  // height and depth there; with 0 the net isn't used.
  vec2 net{0};
  vec3 pixels{0};
  std::vector<Side> without;
  bool litAsGround = false;  // true: lit as if it faced up, which suits plants and flames
  std::vector<ModelFace> face;
  DESCRIBE(ModelBox, ModelPart, round, taper, picture, tile, net, pixels, without, litAsGround,
           face)
};

/// Where a side lies in a box's net: left, bottom, width and height in pixels.
vec4 PictureInNet(vec2 net, vec3 pixels, Side side);

struct ModelBall : ModelPart {
  int smoothness = 0;  // the number of segments around the ball's equator; 0 picks it by size
  DESCRIBE(ModelBall, ModelPart, smoothness)
};

struct ModelFile {
  std::shared_ptr<Texture> texture;
  int tiles = 0;  // the number of tiles in a row, if the texture is a tile sheet
  std::vector<ModelBox> box;
  std::vector<ModelBall> ball;
  DESCRIBE(ModelFile, void, texture, tiles, box, ball)
};

/// Appends a box to the mesh. Call the mesh's `Changed` when all parts are added.
void AddBox(Mesh& mesh, const ModelBox& box, const Texture* texture = nullptr, int tiles = 0);
void AddBall(Mesh& mesh, const ModelBall& ball);

}  // namespace engine
