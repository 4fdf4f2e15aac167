/*
 * Converts a pet's data to and from its stored record, and answers questions from the record
 * alone. Read has a default for each value that a record lacks. Worlds already saved contain the
 * keys below, so a renamed key would no longer find its old values.
 */
#include "mobs/pets/pet_record.h"

#include "common/core/json.h"

namespace JSONHelper = Common::Utils::JSONHelper;

namespace {
constexpr const char *IdKey = "id", *TameKey = "tame", *FollowingKey = "isFollowing",
                     *SpecialKey = "isSpecialPet", *LastEggKey = "lastEggTime",
                     *HistoryKey = "chatbotHistory";
}  // namespace

PetIndividualData PetIndividualData::Read(const STModule::Record& record, float fullTrust) {
  using Lines = std::vector<RememberedChatMessage>;
  // A history that can't be parsed becomes an empty list, and the pet's other data is still read.
  return {.id = record.GetInt(IdKey, 0),
          .tame = record.GetFloat(TameKey, fullTrust),
          .isFollowing = record.GetBool(FollowingKey, true),
          .isSpecialPet = record.GetBool(SpecialKey, false),
          .lastEggTime = record.GetInt(LastEggKey, 0),
          .chatbotHistory = {
              JSONHelper::Deserialize<Lines>(record.GetString(HistoryKey, "")).value_or(Lines())}};
}

void PetIndividualData::Write(STModule::Record& record) const {
  record.SetInt(IdKey, id);
  record.SetFloat(TameKey, tame);
  record.SetBool(FollowingKey, isFollowing);
  record.SetBool(SpecialKey, isSpecialPet);
  record.SetInt(LastEggKey, lastEggTime);
  if (!chatbotHistory.lines.empty())
    record.SetString(HistoryKey, JSONHelper::ToCompactJSON(chatbotHistory.lines));
}

bool PetRecords::Follows(const STModule::Record::SerializableSettings& record) {
  // A record without this key counts as not following here, whereas Read takes true as the
  // default.
  const auto follows = record.bools.find(FollowingKey);
  return follows != record.bools.end() && follows->second;
}

int PetRecords::IdOf(const STModule::Record& record) { return record.GetInt(IdKey, 0); }

std::string PetRecords::KindOf(const STModule::Record& record) {
  const std::string path = record.GetString(STModule::NAME, "");
  // "mobs/Sheep" gives "Sheep". Without a slash, rfind returns npos, and npos + 1 wraps around to
  // 0, so the whole path is the kind.
  return path.substr(path.rfind('/') + 1);
}

bool PetRecords::WasReplaced(const STModule::Record& record, int chosenId) {
  // If `chosenId` is 5, a special pet with id 3 was replaced, and the one with id 5 wasn't.
  return record.GetBool(SpecialKey, false) && IdOf(record) != chosenId;
}

void PetRecords::ForgetChatHistories() {
  Common::Managers::Manager::Get<STManager>().Module("pets")->ForgetEverywhere(HistoryKey);
}
