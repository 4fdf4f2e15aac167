#pragma once

#include "common/core/claims.h"
#include "common/scene/lens.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/line.h"
#include "engine/graphics/particles.h"
#include "engine/sound/sound_source.h"
#include "minigames/fishing/fishing_manager.h"

/// The graphics and sounds of fishing: rod, line, float and the hooked fish. It follows the status
/// of the FishingManager, and turns the first-person camera to the float. Destroying it gives the
/// camera back to the player.
class PlayerFishingController : public engine::Component {
 public:
  engine::Ref<engine::Object> hands;  // the arms and the rod; they are attached to the camera
  std::vector<engine::Ref<engine::Object>> rods;  // in the order of FishingRodQuality
  engine::Ref<engine::Object> floating, hooked;
  engine::Ref<engine::LineRenderer> line;
  engine::Ref<engine::ParticleSystem> rings, splash, glitter;
  engine::Ref<engine::SoundSource> reel;
  DESCRIBE(PlayerFishingController, engine::Component, hands, rods, floating, hooked, line, rings,
           splash, glitter, reel)
  REQUIRED(hands, rods, floating, hooked, line, rings, splash, glitter, reel)

  /// Takes over the player's camera `view`. `water` is the world position where the float lands.
  void StartFishing(engine::vec3 water, engine::Camera& view);
  /// False once the player has been pushed or has drifted too far from the float.
  bool IsNearWater() const;
  /// True while the player holds the fishing button to fight a hooked fish, which bends the rod and
  /// turns the reel. The fishing screen sets it.
  bool pulls = false;

  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  FishingManager& game() const;
  void StatusChanged();
  void SetRodRenderer();
  void LookAt(engine::vec3 target) const;
  void MoveRod();
  void MoveFloat();
  void Fight();
  void ShowCatch();
  void DrawLine();
  void Splash(engine::vec3 position, int drops) const;
  engine::vec3 Tip() const;

  engine::Ref<engine::Camera> view_;
  engine::Ref<engine::Object> tip_, crank_;
  std::vector<engine::Ref<engine::Object>> segments_;  // the segments of the rod, which bend
  Common::Claim eyes_, look_, wheel_;
  Lens::Change lens_;
  engine::vec3 water_{0}, swimsTo_{0};
  FishingManager::FishingStatus status_ = FishingManager::IDLE;
  FishingRodQuality rod_ = FishingRodQuality::Normal;
  float castDistance_ = 0;     // the player's distance to the fishing float when fishing began
  float since_ = 0;            // seconds since `status_` last changed
  float zoom_ = 0;             // degrees that fishing adds to the camera's field of view
  float bend_ = 0, side_ = 0;  // the rod's bend down (0..1) and sideways (-1..1)
  float nextSplash_ = 0;       // seconds until the next splash
  float jump_ = -1;            // seconds since the fish jumped; negative while it swims
  bool bites_ = false, lands_ = false;
  engine::vec3 from_{0};  // the hooked fish's world position at the moment of the catch
};
