#pragma once

#include "mobs/pets/pettable.h"

/// A quest giver's lost animal. Taming it puts a quest item into the inventory, once; it never
/// becomes a pet.
class PettableAdventure : public Pettable {
 public:
  int itemidToGive = -1;  // the id of the resource that the quest asks for
  int questId = -1;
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
