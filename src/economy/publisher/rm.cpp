#include "economy/publisher/rm.h"

#include <exception>
#include <random>
#include <utility>

#include "economy/publisher/platform.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"

using Tolvane::NativeMsgReceiver;

namespace {
/// The latest request for a reward. Answers to earlier requests are ignored.
struct Request {
  std::string id;
  RM::Callback callback;
} pending;

/// Makes a request id. It uses the system's random source instead of the game's, since an id must
/// differ from those of earlier runs.
std::string NewUuid() {
  std::random_device random;
  std::string id = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  for (char& digit : id)
    if (digit == 'x')
      digit = "0123456789abcdef"[random() % 16];
    else if (digit == 'y')
      digit = "89ab"[random() % 4];
  return id;
}

/// Ends the pending request and returns its callback. The callback must run afterwards, because it
/// may request the next reward.
RM::Callback TakePending() {
  NativeMsgReceiver::RemoveEvent(pending.id);
  return std::exchange(pending, {}).callback;
}
}  // namespace

void RM::PostReward(const std::string& name, Callback callback, std::function<void()> error) {
  TakePending();
  const std::string id = NewUuid();
  pending = {id, std::move(callback)};
  NativeMsgReceiver::AddEvent(id, [](const std::string&) { TakePending()(true); });
  try {
    if (Tolvane::IPlatform::get().ShowRewardedVideoAd(id)) return;
    engine::Log::Warning("Nobody can be asked for the reward ", name);
  } catch (const std::exception& problem) {
    engine::Log::Error("The reward ", name, " can't be asked for: ", problem.what());
  }
  if (pending.id == id) TakePending();
  if (error) error();
}

bool Tolvane::IPlatform::ShowRewardedVideoAd(const std::string& request) {
  NativeMsgReceiver::OnRewardedVideoAdSuccess(request);
  return true;
}

bool NativeMsgReceiver::OnRewardedVideoAdRefused(const std::string& request) {
  if (request.empty() || request != pending.id) return false;
  return engine::Guarded([] { TakePending()(false); }, "The callback of a refused reward");
}
