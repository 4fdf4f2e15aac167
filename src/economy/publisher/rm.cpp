#include "economy/publisher/rm.h"

#include <exception>
#include <utility>

#include "economy/publisher/platform.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace {
struct Request {
  int id = 0;
  RM::Callback callback;
};
Request waiting;
int lastId = 0;
}  // namespace

void RM::PostReward(const std::string& name, Callback callback, std::function<void()> error) {
  const int id = ++lastId;
  waiting = {id, std::move(callback)};
  try {
    if (Tolvane::IPlatform::get().ShowRewardedVideoAd(id)) return;
    engine::Log::Warning("Nobody can be asked for the reward ", name);
  } catch (const std::exception& problem) {
    engine::Log::Error("The reward ", name, " can't be asked for: ", problem.what());
  }
  if (waiting.id == id) waiting = {};
  if (error) error();
}

bool Tolvane::IPlatform::ShowRewardedVideoAd(int request) {
  NativeMsgReceiver::OnRewardedVideoAdSuccess(request);
  return true;
}

bool Tolvane::NativeMsgReceiver::Answer(int request, bool granted) {
  if (waiting.id != request || !waiting.callback) {
    engine::Log::Warning("No reward waits for the answer to request ", request);
    return false;
  }
  // It may ask for the next one.
  const auto callback = std::exchange(waiting, {}).callback;
  return engine::Guarded([&] { callback(granted); }, "What a reward brings");
}
