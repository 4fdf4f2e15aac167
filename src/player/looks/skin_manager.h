#pragma once

#include "engine/core/template.h"
#include "framework/managers/manager.h"
#include "player/looks/skin_list.h"

struct GenderProbability {
  Skin::Gender gender = Skin::Gender::MALE;
  float probability = 1;
  DESCRIBE(GenderProbability, void, gender, probability)
};

/// Creates the skin catalogues at start-up.
class SkinManager : public Common::Managers::Manager {
 public:
  std::vector<GenderProbability> genderWeightMultipliers{
      {Skin::Gender::MALE}, {Skin::Gender::FEMALE}, {Skin::Gender::TRANS}};
  std::shared_ptr<engine::Template> skinListTemplate;
  /// Skin catalogues that are merged into one for the player alone. If empty, the player uses the
  /// common catalogue, `skinListTemplate`.
  std::vector<std::shared_ptr<engine::Template>> customPlayerSkinListsTemplate;
  DESCRIBE(SkinManager, Manager, genderWeightMultipliers, skinListTemplate,
           customPlayerSkinListsTemplate)
  REQUIRED(skinListTemplate)

  SkinList* skinListInstance() const { return skinListInstance_; }

  void Init() override;

 private:
  engine::Ref<SkinList> skinListInstance_;
};
