#pragma once

#include "engine/core/template.h"
#include "voxel/core/chunk.h"
#include "worlds/storage/world_record.h"

/// Remembers the lakes that the player has seen in this world, and gives each a kind, which decides
/// the fish that bite there. After the fishing tutorial it shows signs above distant lakes. It
/// searches the chunks at most once a second, and only when water was loaded or unloaded.
class LakeNavigator : public engine::Component {
 public:
  std::shared_ptr<engine::Template> navigationPointTemplate;  // the sign above a lake
  DESCRIBE(LakeNavigator, engine::Component, navigationPointTemplate)
  REQUIRED(navigationPointTemplate)

  struct Lake {
    engine::vec3 position{0};
    int batch = 0;  // the kind of lake (0 to FishTable::Waters - 1), which decides its fish
    DESCRIBE(Lake, void, position, batch)
  };
  const std::vector<Lake>& lakes() const { return *lakes_; }

  /// Returns the kind (0 to FishTable::Waters - 1) of the lake at this world position. For water
  /// too small to be a lake it returns the previous call's result, at first 0.
  int GetCurrentLakeBatch(engine::vec3 water);
  /// Finds the lakes in the loaded chunks, and adds the unknown ones to the world's saved list.
  void Search();

  void OnCreated() override;
  void OnFrame() override;

 private:
  using Waters = std::vector<const Dunmarl::Chunk*>;  // the chunks of one lake
  static std::vector<Waters> FindLakes();
  const Lake* Find(const Waters& waters, engine::vec3 near) const;
  void ShowSigns();

  WorldRecord<std::vector<Lake>> lakes_{"lakes.batch"};
  bool changed_ = true;
  double nextSearch_ = 0;  // the game time of the next check for new lakes, in seconds
  int currentLakeBatch_ = 0;
  /// The sign above each lake; null until that sign is first shown.
  std::vector<engine::Ref<engine::Object>> signs_;
};
