#pragma once

#include "common/core/claims.h"
#include "common/scene/lens.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/line.h"
#include "engine/graphics/particles.h"
#include "engine/sound/sound_source.h"
#include "minigames/fishing/fishing_manager.h"

/// What is seen and heard while the player fishes: the rod in his hand, the line, the float, and
/// what hangs on the hook. It follows the game by itself. His eyes turn to the float. With it goes
/// all that it borrowed: he stands as he stood, with his own view.
class PlayerFishingController : public engine::Component {
 public:
  engine::Ref<engine::Object> hands;              // before his eyes
  std::vector<engine::Ref<engine::Object>> rods;  // by their quality
  engine::Ref<engine::Object> floating, hooked;
  engine::Ref<engine::LineRenderer> line;
  engine::Ref<engine::ParticleSystem> rings, splash, glitter;
  engine::Ref<engine::SoundSource> reel;
  DESCRIBE(PlayerFishingController, engine::Component, hands, rods, floating, hooked, line, rings,
           splash, glitter, reel)
  REQUIRED(hands, rods, floating, hooked, line, rings, splash, glitter, reel)

  /// To that place on the water. `view` is the player's camera.
  void StartFishing(engine::vec3 water, engine::Camera& view);
  /// He may be pushed or float away from it.
  bool IsNearWater() const;
  /// He pulls.
  bool pulls = false;

  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  FishingManager& game() const;
  void StatusChanged();
  void SetRodRenderer();
  void LookAt(engine::vec3 place) const;
  void MoveRod();
  void MoveFloat();
  void Fight();
  void ShowCatch();
  void DrawLine();
  void Splash(engine::vec3 place, int drops) const;
  engine::vec3 Tip() const;

  engine::Ref<engine::Camera> view_;
  engine::Ref<engine::Object> tip_, crank_;
  std::vector<engine::Ref<engine::Object>> parts_;  // of the rod
  Common::Claim eyes_, look_;
  Lens::Change lens_;
  engine::vec3 water_{0}, swimsTo_{0};
  FishingManager::FishingStatus status_ = FishingManager::IDLE;
  FishingRodQuality rod_ = FishingRodQuality::Normal;
  float since_ = 0;            // seconds in this status
  float zoom_ = 0;             // degrees that he sees wider
  float bend_ = 0, side_ = 0;  // of the rod: 0..1, -1..1
  float nextSplash_ = 0;       // seconds
  float jump_ = -1;            // seconds since the fish left the water; below 0: it swims
  bool bites_ = false, lands_ = false;
  engine::vec3 from_{0};  // where the fish was when it was caught
};
