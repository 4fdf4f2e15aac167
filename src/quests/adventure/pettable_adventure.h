#pragma once

#include "mobs/pets/pettable.h"

/// An animal that somebody misses. Whoever wins its trust takes it along, once, as a thing that he
/// can bring back; it never becomes his own pet.
class PettableAdventure : public Pettable {
 public:
  int itemidToGive = -1;  // a resource, which the wish asks for
  int questId = -1;       // the wish
  DESCRIBE(PettableAdventure, Pettable, itemidToGive, questId)
  REQUIRED(itemidToGive, questId)

  void OnStart() override;
  void OnFrame() override;

 protected:
  void OnTamed() override;

 private:
  bool IsFound() const;
  engine::Routine VanishIntoInventory();
};
