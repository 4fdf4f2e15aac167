/*
 * Keeps the session number in the store and takes the player's id from the device.
 */
#include "common/scene/player_session.h"

#include "engine/device.h"
#include "engine/store/store.h"

namespace Common::Utils {

int PlayerSession::GetSessionNo() { return engine::Store::GetInt(SESSION_NO_ID); }
// The first call stores 1, as a missing number counts as 0.
void PlayerSession::IncrementSessionNo() { engine::Store::Set(SESSION_NO_ID, GetSessionNo() + 1); }

std::string PlayerId::GetId() { return engine::Device::UniqueId(); }

}  // namespace Common::Utils
