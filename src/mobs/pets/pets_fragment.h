#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/preview.h"
#include "engine/canvas/text.h"
#include "framework/states/fragment.h"
#include "mobs/pets/pets_list.h"

/// One tile of the list of pets, for a kind of animal or for a friend.
class PetItem : public engine::Component {
 public:
  engine::Ref<engine::Image> petImage;
  engine::Ref<engine::Text> petName, numberOfAdsNeeded;
  /// A badge: the resource that the pet finds, or a horseshoe for a mount.
  engine::Ref<engine::Image> speciality;
  engine::Ref<engine::Object> unknown, locked;  // overlays for HIDDEN and LOCKED entries
  std::shared_ptr<engine::Sprite> mountable;
  engine::Color outline;  // the tint that turns a hidden pet's picture into a silhouette
  DESCRIBE(PetItem, engine::Component, petImage, petName, numberOfAdsNeeded, speciality, unknown,
           locked, mountable, outline)
  REQUIRED(petImage, petName, numberOfAdsNeeded, speciality, unknown, locked)

  void Revalidate(const PetsList::Pets& pet);
  void ShowFriend(const HumanMob& person);
};

/// The panel where the player chooses a pet or calls a friend. The choice is shown in a large
/// preview, and comes to the player when the panel closes.
class PetsFragment : public States::Fragment {
 public:
  engine::Ref<PetItem> petsElementTemplate;
  engine::Ref<engine::Object> petsScrollParent;
  engine::Ref<engine::Preview> preview;
  engine::Ref<engine::Text> chosenName;
  engine::Ref<engine::Object> nobody;  // the placeholder shown while nothing is chosen
  engine::Color chosenColor;
  DESCRIBE(PetsFragment, Fragment, petsElementTemplate, petsScrollParent, preview, chosenName,
           nobody, chosenColor)
  REQUIRED(petsElementTemplate, petsScrollParent, preview, chosenName, nobody)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;
  void Destroy() override;

  /// Handles a click on the kind's tile: chooses the pet if it is unlocked, and otherwise tells how
  /// to unlock it.
  void Choose(const std::string& kind);
  /// Calls Choose for the kind of pet whose tile is marked (at first the player's present pet), or
  /// for the first kind in the list if no tile is marked.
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
