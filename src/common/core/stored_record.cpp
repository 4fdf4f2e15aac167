/*
 * Names the backup key for an unreadable record and logs the reason; StoredRecord::Read writes the
 * copy itself.
 */
#include "common/core/stored_record.h"

#include "engine/core/log.h"

std::string Common::Utils::KeyForDamaged(const std::string& key, const std::string& why) {
  std::string second = key + ".damaged";
  engine::Log::Error("The record \"", key, "\" can't be read: ", why, ". Its text is kept as \"",
                     second, "\"");
  return second;
}
