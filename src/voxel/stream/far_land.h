// Shows the land beyond the chunks.
#pragma once

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/template.h"
#include "engine/graphics/renderer.h"
#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

class ChunkLoader;

/// On the engine's object. The land from the chunks on to ViewDistance is a picture alone:
/// nothing bumps into it and nothing lives there. It is made of the same cells as the chunks, those
/// that were stored and those of the landscape, which are forgotten as soon as it has its mesh.
///
/// It is laid out in square pieces, each twice as wide as those before it and with cells twice as
/// large. A piece appears when it is finished, and only then are those that it takes the place of
/// removed. Where a chunk has its own mesh, the piece is hidden. The player's camera sees as far as
/// the land has come, so that fog covers its end.
class FarLand : public engine::Component {
 public:
  DESCRIBE(FarLand, engine::Component)

  /// How far the player wishes to see, in cells.
  static inline float ViewDistance = 45;

  /// The cells there changed: what shows them from afar is made anew when it is needed.
  static void Changed(Index chunk);
  /// All that is to be seen from here is there.
  bool Complete() const { return next_ == wanted_.size(); }

  void OnLateFrame() override;

 private:
  static constexpr int Levels = 3;
  /// Layers of chunks above the lowest one. No landscape is higher, and none can be seen below.
  static constexpr int Height = 8;

  /// A piece of the level n covers 2^n x 2^n columns of chunks.
  struct Place {
    int level, x, z;
    /// One of the four places that the next finer level has here.
    Place Quarter(int i) const { return {level - 1, x * 2 + i % 2, z * 2 + i / 2}; }
    bool operator==(const Place&) const = default;
    struct Hash {
      std::size_t operator()(const Place& p) const {
        return std::hash<Index>()({p.x, p.level, p.z});
      }
    };
  };
  struct Piece {
    std::vector<engine::Ref<engine::Model>> layers;  // none where there is nothing to see
    bool ready = false, stale = false, wanted = false, shown = false;
  };
  /// The piece that is being made, one column of chunks after the other.
  struct Work {
    Place place;
    int columns = 0;  // done
    std::vector<std::unique_ptr<ChunkCells>> layers;
  };

  template <class Visit>
  void ForEachRoot(const Visit& visit) const;
  float Distance(Place place) const;
  void Plan();
  void Want(Place place);

  bool NeedsWork(Place place) const;
  bool MakeSome();
  void AddColumn(Index column);
  void Finish();

  bool CanCover(Place place) const;
  void Show(Place place);
  void ShowPieces();
  void HideBehindChunks();
  void Clear();
  float DistanceToHole() const;
  void LetSee();

  std::unordered_map<Place, Piece, Place::Hash> pieces_;
  std::vector<Place> wanted_;  // from near to far
  std::size_t next_ = 0;       // of the wanted ones
  std::optional<Work> work_;
  engine::Ref<ChunkLoader> player_;
  std::optional<Index> center_;  // his chunk
  float sight_ = 0;
  float hole_ = 0;        // the distance to the nearest place where nothing is shown yet
  bool changed_ = false;  // what is shown must be chosen anew
};

}  // namespace Dunmarl
