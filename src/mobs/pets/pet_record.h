// The stored form of a tamed pet. Its position and kind are stored by the STModule "pets".
#pragma once

#include "mobs/pets/chat_history.h"
#include "worlds/storage/chunk_records.h"

struct PetIndividualData {
  int id = 0;
  float tame = 0;  // the pet's trust in the player, in taming points
  bool isFollowing = true;
  bool isSpecialPet = false;  // true if this was the player's chosen (main) pet when it was stored
  int lastEggTime = 0;        // when the pet last laid an egg, in seconds since 1970; 0 if never
  ChatHistory chatbotHistory;

  /// Reads a pet's data from its record. If that has no trust value, `fullTrust` is used.
  static PetIndividualData Read(const STModule::Record& record, float fullTrust);
  void Write(STModule::Record& record) const;
};

/// Questions about stored pets that don't need the pet to be spawned.
namespace PetRecords {

/// True if the pet was following the player when it was stored.
bool Follows(const STModule::Record::SerializableSettings& record);
int IdOf(const STModule::Record& record);
/// The name of the pet's template, such as "Sheep".
std::string KindOf(const STModule::Record& record);
/// True if the record is of a pet that was the player's chosen (main) pet when stored, but is not
/// the current one, `chosenId`. This happens when it is replaced while its chunk isn't loaded.
bool WasReplaced(const STModule::Record& record, int chosenId);
/// Removes the chat histories from the stored pets of all worlds.
void ForgetChatHistories();

}  // namespace PetRecords
