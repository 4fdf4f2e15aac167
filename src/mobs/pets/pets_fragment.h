#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/preview.h"
#include "framework/config/translate_text.h"
#include "framework/states/fragment.h"
#include "mobs/pets/pets_list.h"

/// One kind of pet, in the list.
class PetItem : public engine::Component {
 public:
  engine::Ref<engine::Preview> picture;
  engine::Ref<TranslateText> petName;
  engine::Ref<engine::Image> speciality;  // what it finds, or that it can be ridden
  engine::Ref<engine::Object> unknown, locked;
  engine::Ref<engine::Text> numberOfAdsNeeded;
  std::shared_ptr<engine::Sprite> mountable;
  DESCRIBE(PetItem, engine::Component, picture, petName, speciality, unknown, locked,
           numberOfAdsNeeded, mountable)
  REQUIRED(picture, petName, speciality, unknown, locked, numberOfAdsNeeded)

  void SetValues(const PetsList::Pets& pet);
  void Revalidate(const PetsList::Pets& pet);
};

/// Where the player chooses his pet. It comes to him when he leaves the menu.
class PetsFragment : public States::Fragment {
 public:
  engine::Ref<PetItem> petsElementTemplate;
  engine::Ref<engine::Object> petsScrollParent;
  engine::Ref<engine::Preview> preview;
  engine::Color chosenColor;
  DESCRIBE(PetsFragment, Fragment, petsElementTemplate, petsScrollParent, preview, chosenColor)
  REQUIRED(petsElementTemplate, petsScrollParent, preview)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;
  void Destroy() override;

  /// As a press on its tile does: chooses it, or tells how to come to it.
  void Choose(const std::string& kind);

 private:
  void Show(const std::string& kind);

  std::map<std::string, engine::Ref<PetItem>> items_;
  std::string chosen_;  // a kind; empty without a pet
};
