// Makes an animal or a person tameable. It goes on the same object as the AnimalMob:
//
//   <Pettable petName="Fox" searchingForVoxel="COPPER" tameMaxValue="80" runAwayDistance="9"/>
//
// A tamed pet is stored with its chunk (worlds/storage/chunk_records.h), so it is unloaded and
// respawned with it. A pet that follows the player catches up wherever the player goes.
#pragma once

#include "mobs/human_mob.h"
#include "mobs/pets/egg_layer.h"
#include "mobs/pets/pet_record.h"
#include "mobs/pets/resource_search.h"
#include "mobs/pets/trust.h"

class Pettable : public engine::Component, public Remembered {
 public:
  /// The points of trust that a stroke, a chat line, a right and a wrong dance move add.
  static constexpr float TAME_PER_CLICK = 10, TAME_PER_CHAT = 1, TAME_PER_DANCE = 10,
                         TAME_PER_DANCE_FAIL = -1;
  /// The height at which particles appear when the mob is petted, as a fraction of the mob's
  /// height.
  static constexpr float PARTICLE_SPAWNED_AT_HEIGHT = 0.8f;

  /// How a creature reacts to petting or a greeting that doesn't tame it: an animal runs off, a
  /// person refuses and strolls on.
  enum class RunAwayLogic { ANIMAL_DEFAULT, HUMAN_DEFAULT };
  /// The badge that the list of pets shows.
  enum class Speciality { SEARCHING, MOUNTABLE };
  /// The resource that the pet finds at its dig spots. The values are resource ids.
  enum class SearchingForVoxel {
    NONE = 9999,
    COAL = 0,
    IRON = 1,
    SILVER = 4,
    DIAMOND = 5,
    SAND = 6,
    COPPER = 2,
    GOLD = 3,
    CLAY = 7,
    WOOD = 8,
    COLORANT = 9,
    EGG = 10
  };

  std::string petName;  // the English display name; if empty, the kind's name is shown
  std::string customParticlesTemplateName = "hearts";  // the effect of a stroke
  engine::vec3 relativeTamePanelPos{0, 2, 0};
  float tameMaxValue = 100;  // full trust, in points; a stroke that reaches it tames an animal
  float goWildAfter = 180;   // seconds of play in which full trust runs down to none
  RunAwayLogic runAwayLogic = RunAwayLogic::ANIMAL_DEFAULT;
  /// The distance from the player to which an animal runs after a stroke.
  float runAwayDistance = 15;
  SearchingForVoxel searchingForVoxel = SearchingForVoxel::NONE;
  bool laysEggs = false;  // lays an egg when it is tamed or stroked as a pet, with a cooldown
  int listOrder = 100;    // this kind's sort key in the list of pets; lower comes first
  /// True for a pet that is never found in the wild, but hatches from a block that the player
  /// places. It is tame at once and never goes wild.
  bool hatched = false;
  DESCRIBE(Pettable, engine::Component, petName, customParticlesTemplateName, relativeTamePanelPos,
           tameMaxValue, goWildAfter, runAwayLogic, runAwayDistance, searchingForVoxel, laysEggs,
           listOrder, hatched)

  const std::string& KindName() const { return Owner().TemplateName(); }
  Speciality speciality() const;
  /// The HumanMob on this object; null for an animal.
  HumanMob* person() const;
  /// The pet's id, which is unique within its world; 0 while it is wild.
  int id() const { return id_; }
  float tameValue() const { return trust_.value(); }
  bool tamed() const { return id_ != 0; }
  bool following() const { return following_; }
  /// Whether this creature can follow the player. Swimmers can't: they can be tamed, but stay in
  /// their water.
  bool canFollow() const;
  /// True for the player's chosen pet, which never goes wild.
  bool isSpecialPet() const;

  /// Handles one stroke of an animal, or one greeting of a person: adds TAME_PER_CLICK to the
  /// trust. At full trust a wild animal is tamed, and a stranger is recruited or the player is
  /// offered the friendship; below that they run away or refuse.
  void Tame();
  /// Adds the trust of one chat line. Returns true if that made a stranger's trust full; it doesn't
  /// tame by itself.
  bool ChatTame();
  /// Adds the trust of one right dance move, and shows hearts at `localPosition` in the space of
  /// `pivot`. It doesn't tame by itself, even at full trust.
  void DanceTame(engine::Object& pivot, engine::vec3 localPosition);
  void DanceFail() { trust_.Add(TAME_PER_DANCE_FAIL); }
  /// Asks the player, in a popup, to be this person's friend. Only call it for a person.
  void AskForProposal();
  /// Makes this the player's chosen pet, in place of the former one, and tames it if necessary.
  void ForceTamed();

  /// The last lines of the chat, the oldest first. They are stored only for friends.
  const std::vector<RememberedChatMessage>& chatbotHistory() const { return history_.lines; }
  void RememberLine(RememberedChatMessage line) { history_.Add(std::move(line)); }
  /// Forgets the player's lines for which `fits` is false, and the answers to them.
  template <class Fits>
  void KeepLines(const Fits& fits) {
    history_.Keep(fits);
  }
  /// Deletes the chat histories of all people, in all worlds.
  static void ForgetAllLines();

  /// Toggles between following the player and waiting here.
  void MoveModeChange();
  void FollowPlayerMode() { Follow(true); }
  /// Makes the pet step out of the player's way, in that direction.
  void MoveAway(engine::vec3 direction);
  /// Lets the creature fall ill from now on, if the edition has a hospital that treats its kind.
  /// The chosen pet and hatched pets are spared.
  void TryBePatient();

  ResourceSearch& search() { return search_; }
  /// The block that the pet has marked for the player to dig; empty while there is none.
  const Dunmarl::VoxelInfo& resourceCell() const { return search_.cell(); }
  /// Rewards the player for digging the marked block: drops the pet's resource at `position`, and
  /// removes the mark.
  void FindResource(engine::vec3 position);

  /// Restores a tamed pet that was respawned from its record.
  void LoadTamedPetData(const PetIndividualData& data);
  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;

  void OnCreated() override;
  void OnStart() override {
    if (hatched && !tamed()) OnTamed();
  }
  void OnFrame() override;
  void OnDestroyed() override { search_.Forget(); }

 protected:
  /// Called when the taming is finished. Makes the creature the player's pet.
  virtual void OnTamed();

 private:
  void ShowTrust(const std::string& effect, engine::Object& parent,
                 engine::vec3 localPosition) const;
  void Enjoy();
  void RunAway();
  engine::Routine StrollAwayLater();
  void TryToSpawnEgg();
  void BecomePet();
  void RunDown();
  void GoWild();
  void SetTamed(bool tamed);
  void Follow(bool follows);
  void ResourceModeChange();
  AnimalMob& mob() const { return *mob_; }

  engine::Ref<AnimalMob> mob_;
  /// The mob's original logic, restored when it goes wild.
  AnimalMob::AnimalLogic baseLogic_ = AnimalMob::AnimalLogic::WANDER;
  int id_ = 0;
  bool following_ = false;
  bool moveQueried_ = false;  // true during the delay before an untamed creature strolls away
  Trust trust_;
  ChatHistory history_;
  EggLayer eggs_;
  ResourceSearch search_;
};
DESCRIBE_ENUM_IN(Pettable, RunAwayLogic, ANIMAL_DEFAULT, HUMAN_DEFAULT)
DESCRIBE_ENUM_IN(Pettable, SearchingForVoxel, NONE, COAL, IRON, SILVER, DIAMOND, SAND, COPPER, GOLD,
                 CLAY, WOOD, COLORANT, EGG)
