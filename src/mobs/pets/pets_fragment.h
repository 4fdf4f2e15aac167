#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/preview.h"
#include "engine/canvas/text.h"
#include "framework/states/fragment.h"
#include "mobs/pets/pets_list.h"

/// One kind of pet, in the list.
class PetItem : public engine::Component {
 public:
  engine::Ref<engine::Image> petImage;
  engine::Ref<engine::Text> petName, numberOfAdsNeeded;
  engine::Ref<engine::Image> speciality;        // what it finds, or that it can be ridden
  engine::Ref<engine::Object> unknown, locked;  // until it is tamed; by videos
  std::shared_ptr<engine::Sprite> mountable;
  engine::Color outline;  // of the picture of who isn't known yet
  DESCRIBE(PetItem, engine::Component, petImage, petName, numberOfAdsNeeded, speciality, unknown,
           locked, mountable, outline)
  REQUIRED(petImage, petName, numberOfAdsNeeded, speciality, unknown, locked)

  void Revalidate(const PetsList::Pets& pet);
  void ShowFriend(const HumanMob& person);
};

/// Where the player chooses his pet, or calls a friend: who is chosen stands there, large, and
/// comes to him when he leaves.
class PetsFragment : public States::Fragment {
 public:
  engine::Ref<PetItem> petsElementTemplate;
  engine::Ref<engine::Object> petsScrollParent;
  engine::Ref<engine::Preview> preview;
  engine::Ref<engine::Text> chosenName;
  engine::Ref<engine::Object> nobody;  // seen while none is chosen
  engine::Color chosenColor;
  DESCRIBE(PetsFragment, Fragment, petsElementTemplate, petsScrollParent, preview, chosenName,
           nobody, chosenColor)
  REQUIRED(petsElementTemplate, petsScrollParent, preview, chosenName, nobody)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;
  void Destroy() override;

  /// As a press on its tile does: chooses it, or tells how to come to it.
  void Choose(const std::string& kind);
  /// Chooses the player's present pet or, without one, the first of the list.
  void ChooseByDefault();

 private:
  engine::Object& AddTile(const std::string& name);
  void AddFriend(const STModule::Record& record);
  void Show(const std::string& tile, const std::string& title, engine::Object& figure);
  void ShowKind(const std::string& kind);
  void Mark();
  void OfferVideo(const PetsList::Pets& pet);

  std::map<std::string, engine::Ref<PetItem>> items_;
  std::string markedTile_;             // a key of `items_`; empty while no tile is marked
  std::function<void()> callOnClose_;  // calls the pet or friend that the player chose, if any
};
