#pragma once

#include "mobs/animal_mob.h"
#include "player/looks/skin_list.h"
#include "worlds/storage/chunk_records.h"

/// People live as animals do, and are dressed at random. Besides, they stop for a talk in twos and
/// threes, and step aside for who comes.
class HumanMob : public AnimalMob, public Remembered {
 public:
  std::vector<std::string> names;  // for men and women
  DESCRIBE(HumanMob, AnimalMob, names)

  /// Who he is: clothes, hair and name belong to a number of 0..1.
  virtual void Init(float random);
  float seed() const { return seed_; }
  /// The same for quests, which count whom one met.
  int Number() const { return int(seed_ * 0x1p24f); }
  /// In the player's language.
  std::string Name() const;
  /// By its place in the catalogue; none for less than 0.
  void SetSkin(int index);
  int skinIndex() const { return std::max(skinIndex_, 0); }
  Skin::Gender currentGender() const;

  /// Stops for a talk with somebody near, who may be talking already.
  void TalkWith(HumanMob& other);
  /// The one that he talks with now.
  HumanMob* company() const;
  void Gesture(const char* name) const;
  /// With some syllables, whatever they mean.
  void Speak(const char* gesture) const;
  void TurnTowards(engine::vec3 way, float degrees);
  /// The player speaks to him: he stops and turns to him.
  void Listen();
  /// He isn't sure yet: shakes his head, and strolls on a little later.
  void Decline();
  /// A flower, as long as he is pleased; or nothing.
  void Hold(bool flower);
  /// Sits down where he is, until he is told to get up.
  void Rest(bool rests);
  bool rests() const { return rests_; }

  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  /// The player's friend of that seed waits somewhere in the land that isn't loaded.
  static bool IsRemembered(float seed);

  /// Nobody walks about undressed.
  void OnStart() override;
  bool IsHuman() const override { return true; }

  /// By how often each gender is to be met. -1 if there are no skins.
  static int FindRandomSkin(float random);

 protected:
  Top ConstructTopParallelNode() override;

 private:
  int skinIndex_ = -1;
  float seed_ = -1;
  engine::Ref<HumanMob> company_;
  double talksUntil_ = 0;
  bool declines_ = false, holdsFlower_ = false, rests_ = false;

  engine::Routine TurnTo(engine::vec3 place);
  engine::Routine StrollOn();
};
