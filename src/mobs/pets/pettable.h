// Lets an animal be tamed, beside its AnimalMob:
//
//   <Pettable petName="Fox" searchingForVoxel="COPPER" runAwayDistance="8"/>
//
// A tamed one is remembered by the land it is in (worlds/storage/chunk_records.h): it goes with its
// chunk and comes back with it. One that follows the player comes wherever he goes.
#pragma once

#include "mobs/human_mob.h"
#include "voxel/core/voxel_info.h"
#include "worlds/storage/chunk_records.h"

/// A line of a talk with somebody.
struct RememberedChatMessage {
  bool player = false;  // he said it
  std::string message;
  DESCRIBE(RememberedChatMessage, void, player, message)
};

class Pettable : public engine::Component, public Remembered {
 public:
  static constexpr float TAME_PER_CLICK = 10, TAME_PER_CHAT = 1, TAME_PER_DANCE = 10,
                         TAME_PER_DANCE_FAIL = -1;
  static constexpr float PARTICLE_SPAWNED_AT_HEIGHT = 0.8f;  // of its height

  enum class Speciality { SEARCHING, MOUNTABLE };
  /// The resource that it finds, by its id.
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

  std::string petName;  // in English; by itself that of its kind
  std::string customParticlesTemplateName = "hearts";
  engine::vec3 relativeTamePanelPos{0, 2, 0};
  float tameMaxValue = 100;
  float goWildAfter = 180;  // seconds of play from full trust to none
  /// A stroke that does not tame the animal makes it run until it is this far from the player.
  float runAwayDistance = 15;
  SearchingForVoxel searchingForVoxel = SearchingForVoxel::NONE;
  bool laysEggs = false;  // when it is stroked
  int listOrder = 100;    // among the pets that one can choose
  /// Comes only out of the player's hand, and is his for ever.
  bool hatched = false;
  DESCRIBE(Pettable, engine::Component, petName, customParticlesTemplateName, relativeTamePanelPos,
           tameMaxValue, goWildAfter, runAwayDistance, searchingForVoxel, laysEggs, listOrder,
           hatched)

  const std::string& KindName() const { return Owner().TemplateName(); }
  Speciality speciality() const;
  /// None for an animal.
  HumanMob* person() const;
  /// Each pet of a world has another one; 0 for who was never tamed.
  int id() const { return id_; }
  float tameValue() const { return tameValue_; }
  bool tamed() const { return id_ != 0; }
  bool following() const { return following_; }
  /// Who lives in the water is a friend there, and comes to the shore.
  bool canFollow() const;
  /// The chosen one: it never goes wild.
  bool isSpecialPet() const;

  /// The player strokes it once.
  void Tame();
  /// He likes to be talked to. True if he trusts the player fully from now on.
  bool ChatTame() { return TrustMore(TAME_PER_CHAT); }
  /// Of a person who isn't the player's friend yet.
  void AskForFriendship();
  /// What was said last, the oldest line first. Kept as long as he is the player's friend.
  const std::vector<RememberedChatMessage>& chatbotHistory() const { return chatbotHistory_; }
  void RememberLine(RememberedChatMessage line);
  /// Of all talks with anybody, in all worlds.
  static void ForgetAllLines();
  /// He likes to dance, and asks the player afterwards if he trusts him fully then. Hearts rise
  /// from there, in the scene of the dance.
  void DanceTame(engine::Object& pivot, engine::vec3 localPosition);
  void DanceFail();
  /// Follows the player, or waits here.
  void MoveModeChange() { Follow(!following_); }
  /// Of the hospital, if there is one.
  void TryBePatient();
  /// Makes room for him.
  void MoveAway(engine::vec3 direction);
  /// The player chose it in the list: it is his at once, and takes the place of the former one.
  void ForceTamed();

  /// It has found something in this cell, and waits for him to dig there.
  const Dunmarl::VoxelInfo& resourceCell() const { return resourceCell_; }
  /// He dug: there it is.
  void FindResource(engine::vec3 place);

  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  /// Of a stored one.
  static bool Follows(const Common::Model::Settings::SerializableSettings& record);
  static int IdOf(const STModule::Record& record);
  /// It is of that kind, and not one whose place another one took.
  static bool IsOne(const STModule::Record& record, const std::string& kind, int chosenId);

  void OnCreated() override;
  void OnStart() override {
    if (hatched && !tamed()) OnTamed();
  }
  void OnFrame() override;
  void OnDestroyed() override { engine::Destroy(spawnedSign_); }

 protected:
  /// It trusts him fully now: it is his pet.
  virtual void OnTamed();

 private:
  void ShowHearts(engine::Object& parent, engine::vec3 place) const;
  void Enjoy();
  void Ask(HumanMob& somebody);
  /// True if he trusts the player fully from now on.
  bool TrustMore(float by);
  void RunAway();
  void RunDown();
  void TryToSpawnEgg();
  void BecomePet();
  void GoWild();
  void SetTamed(bool tamed);
  void Follow(bool follows);
  void TryToSearch();
  engine::Routine ShowResource(Dunmarl::VoxelInfo cell);
  void ForgetResource();
  AnimalMob& mob() const { return *mob_; }

  engine::Ref<AnimalMob> mob_;
  AnimalMob::AnimalLogic baseLogic_ = AnimalMob::AnimalLogic::WANDER;
  int id_ = 0;
  float tameValue_ = 0;
  std::vector<RememberedChatMessage> chatbotHistory_;
  int lastEggTimeStamp_ = 0;  // seconds since 1970
  bool following_ = false;
  double searchesAgain_ = 0;
  engine::Ref<engine::Object> spawnedSign_;
  Dunmarl::VoxelInfo resourceCell_;
};
DESCRIBE_ENUM_IN(Pettable, SearchingForVoxel, NONE, COAL, IRON, SILVER, DIAMOND, SAND, COPPER, GOLD,
                 CLAY, WOOD, COLORANT, EGG)
