/*
 * Builds the player's merged catalogue first, if there are templates for it, and then the common
 * one with its gender weights.
 */
#include "player/looks/skin_manager.h"

REGISTER_COMPONENT(SkinManager)

void SkinManager::Init() {
  if (!customPlayerSkinListsTemplate.empty()) {
    auto& first = engine::Instantiate(*customPlayerSkinListsTemplate.front(), &Owner());
    SkinList& own = *first.Get<SkinList>();
    // Merged skins follow those of the first list: if that has 10, the next list's skin 0 becomes
    // number 10. Reordering the templates therefore changes which skin a stored index means.
    for (std::size_t i = 1; i < customPlayerSkinListsTemplate.size(); ++i)
      if (auto* more = customPlayerSkinListsTemplate[i]->Get<SkinList>())
        own.AddPossibleSkin(*more);
    own.Init();
    SkinList::customPlayerSkinList = &own;
  }

  // The list for all other characters is created last, because SkinList::instance returns the
  // newest.
  skinListInstance_ = engine::Instantiate(*skinListTemplate, &Owner()).Get<SkinList>();
  skinListInstance_->Init();
  std::map<Skin::Gender, float> weights;
  for (const auto& [gender, weight] : genderWeightMultipliers)
    if (!weights.emplace(gender, weight).second)
      throw std::invalid_argument("SkinManager: a gender has two weights");
  skinListInstance_->SetGenderProbabilities(std::move(weights));
}
