// Draws distant terrain at a lower level of detail.
#pragma once

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/template.h"
#include "engine/graphics/renderer.h"
#include "voxel/core/chunk_cells.h"
#include "voxel/stream/solid_ground.h"

namespace Dunmarl {

class ChunkLoader;

/// A component on the Engine's object. It draws the land between the loaded chunks and ViewDistance
/// as meshes without colliders or creatures. The meshes are built from the same stored or generated
/// cells as chunks, and the cells are discarded afterwards.
///
/// The land is a quadtree of square pieces: each level is twice as wide as the one before, with
/// cells twice as large. A piece replaces others only once its mesh is finished, and is hidden
/// where a chunk has its own mesh. The camera's far plane follows the finished land, so that fog
/// covers its edge.
class FarLand : public engine::Component {
 public:
  DESCRIBE(FarLand, engine::Component)

  /// The view distance from the player's options, in cells.
  static inline float ViewDistance = 45;

  /// Marks the pieces that show this chunk as out of date, so that they are rebuilt when needed.
  /// Call it when the chunk's cells changed.
  static void Changed(const ChunkCells& chunk);
  /// Whether solid ground hides all of the box from an eye.
  static bool Hides(engine::vec3 eye, const engine::Bounds& box);
  /// Whether every piece of distant land within the view distance has been built.
  bool Complete() const { return next_ == wanted_.size(); }

  void OnLateFrame() override;

 private:
  static constexpr int Levels = 3;
  /// The number of chunk layers that are drawn, from y = 0 up. Anything higher or lower is left
  /// out.
  static constexpr int Height = 8;

  /// The position and size of a piece of distant land. At level n it covers 2^n x 2^n columns of
  /// chunks.
  struct Tile {
    int level, x, z;
    /// Returns one of the four pieces (`i` is 0..3) that cover this one at the next finer level.
    Tile Quarter(int i) const { return {level - 1, x * 2 + i % 2, z * 2 + i / 2}; }
    bool operator==(const Tile&) const = default;
    struct Hash {
      std::size_t operator()(const Tile& p) const {
        return std::hash<Index>()({p.x, p.level, p.z});
      }
    };
  };
  struct Piece {
    /// The piece's model for each layer of chunks, from the bottom up; null where a layer is empty.
    std::vector<engine::Ref<engine::Model>> layers;
    bool ready = false, stale = false, wanted = false, shown = false;
  };
  /// The piece of distant land that is being built, one column of chunks at a time.
  struct Work {
    Tile tile;
    int columns = 0;  // how many of the piece's chunk columns are finished
    std::vector<std::unique_ptr<ChunkCells>> layers;
  };

  /// The far land of the loaded world, or null.
  static FarLand* Current();
  template <class Visit>
  void ForEachRoot(const Visit& visit) const;
  float Distance(Tile tile) const;
  void Plan();
  void AddWanted(Tile tile);

  bool NeedsWork(Tile tile) const;
  bool BuildNextColumn();
  void AddColumn(Index column);
  void Finish();
  void MarkStale(Index chunk);

  /// Whether the tile, or finer tiles that cover it, are built.
  bool CanCover(Tile tile) const;
  void Show(Tile tile);
  void ShowPieces();
  void HideBehindChunks();
  void Clear();
  float DistanceToHole() const;
  /// Moves the camera's far plane towards the nearest land that isn't drawn yet.
  void UpdateFarClip();

  std::unordered_map<Tile, Piece, Tile::Hash> pieces_;
  std::vector<Tile> wanted_;  // the pieces that should be shown, nearest first
  std::size_t next_ = 0;      // the index in `wanted_` of the next piece to build
  std::optional<Work> work_;
  SolidGround ground_;
  engine::Ref<ChunkLoader> player_;
  std::optional<Index> center_;  // the chunk that the player is in
  float viewDistance_ = 0;
  float holeDistance_ = 0;  // the distance to the nearest land that isn't drawn yet
  bool changed_ = false;    // the wanted or built pieces changed, so ShowPieces must run again
};

}  // namespace Dunmarl
