#pragma once

#include "mobs/animal_mob.h"
#include "player/looks/skin_list.h"
#include "worlds/storage/chunk_records.h"

/// A person. People wander like animals and wear random clothes. They also stop to talk in twos and
/// threes, and step aside when the player runs past.
class HumanMob : public AnimalMob, public Remembered {
 public:
  std::vector<std::string> names;  // the first names to choose from, for either gender
  DESCRIBE(HumanMob, AnimalMob, names)

  /// Derives the person's clothes, hair, voice and name from a seed between 0 and 1.
  virtual void Init(float random);
  float seed() const { return seed_; }
  /// The person's random seed as an integer, by which quests tell people apart.
  int Number() const { return int(seed_ * 0x1p24f); }
  /// The person's first name, translated; the kind's name if `names` is empty.
  std::string Name() const;
  /// Dresses the person in the skin with that index in the SkinList. A negative index is ignored.
  void SetSkin(int index);
  int skinIndex() const { return std::max(skinIndex_, 0); }
  Skin::Gender currentGender() const;

  /// Starts a conversation with a person nearby, who may already be talking to somebody else.
  void TalkWith(HumanMob& other);
  /// The current conversation partner; null if there is none.
  HumanMob* company() const;
  void TurnTowards(engine::vec3 direction, float degrees);
  /// Makes the person stop and turn to the player for a few seconds.
  void Listen();
  /// Puts a flower into the person's hand, as the sign of a new friendship.
  void HoldFlower();
  /// Lets the flower fall apart into petals. Does nothing if the person holds none.
  void DropFlower();
  /// Makes the person sit down on the spot, or get up again.
  void Rest(bool rests);
  bool rests() const { return rests_; }

  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  /// True if the person generated from `seed` is the player's friend and is stored in an unloaded
  /// chunk, and so must not be spawned again.
  static bool IsRemembered(float seed);

  /// Gives the person random looks if Init was not called.
  void OnStart() override;
  bool IsHuman() const override { return true; }

  /// Picks a skin index from a number between 0 and 1, weighted by the genders' probabilities.
  /// Returns -1 if there are no skins.
  static int FindRandomSkin(float random);

 protected:
  Top ConstructTopParallelNode() override;

 private:
  int skinIndex_ = -1;
  float seed_ = -1;
  engine::Ref<HumanMob> company_;
  double talksUntil_ = 0;
  bool holdsFlower_ = false, rests_ = false;

  engine::Routine TurnTo(engine::vec3 point);
};
