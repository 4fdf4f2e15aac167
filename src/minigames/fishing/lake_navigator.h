#pragma once

#include "engine/core/template.h"
#include "voxel/core/chunk.h"
#include "worlds/storage/world_record.h"

/// In the world's scene: knows the lakes that the player has seen there, and which kind each of
/// them is, so that other fish bite in other waters. Once he fishes, signs float above those that
/// are far away. The land is looked through when it has changed, at most once a second.
class LakeNavigator : public engine::Component {
 public:
  std::shared_ptr<engine::Template> navigationPointTemplate;  // the sign
  DESCRIBE(LakeNavigator, engine::Component, navigationPointTemplate)
  REQUIRED(navigationPointTemplate)

  struct Lake {
    engine::vec3 position{0};
    int batch = 0;  // see FishTable::Waters
    DESCRIBE(Lake, void, position, batch)
  };
  const std::vector<Lake>& lakes() const { return *lakes_; }

  /// Of the lake there. A pond is as the last lake was.
  int GetCurrentLakeBatch(engine::vec3 water);
  /// Remembers the lakes that are loaded.
  void Search();

  void OnCreated() override;
  void OnFrame() override;

 private:
  using Waters = std::vector<const Dunmarl::Chunk*>;  // of one lake
  static std::vector<Waters> FindLakes();
  const Lake* Find(const Waters& waters, engine::vec3 near) const;
  void ShowSigns();

  WorldRecord<std::vector<Lake>> lakes_{"lakes.batch"};
  bool changed_ = true;
  double nextSearch_ = 0;  // game time
  int currentLakeBatch_ = 0;
  std::vector<engine::Ref<engine::Object>> signs_;  // one for each lake
};
