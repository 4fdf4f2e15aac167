/*
 * Decides when the next hint is due, and gathers the name pairs of the hints that have both a
 * video and a picture.
 */
#include "framework/config/modules/time_based_did_you_know_module.h"

#include "common/scene/player_session.h"

namespace Common::Managers {

REGISTER_MODULE(TimeBasedDidYouKnowModule)

bool TimeBasedDidYouKnowModule::HasToShowDidYouKnow(float passedTime) {
  if (Utils::PlayerSession::GetSessionNo() < 2 || !IsDidYouKnowEnabled()) return false;
  float first = didYouKnowFirstTime_();
  int divider = didYouKnowTimeDivider_();
  // With the defaults 600 and 900, hints fall due just after 600, 1500 and 2400 seconds: for the
  // third, showsCount_ is 2 and passedTime - 600 - 900 must exceed 900.
  bool due = showsCount_ == 0 ? first < passedTime
                              : passedTime - first - (showsCount_ - 1.0f) * std::max(divider, 1) >
                                    static_cast<float>(divider);
  if (due) ++showsCount_;
  return due;
}

std::vector<std::pair<std::string, std::string>> TimeBasedDidYouKnowModule::GetVideoImagePairNames()
    const {
  std::vector<std::pair<std::string, std::string>> pairs;
  for (int n = 0; n < MaxHints; ++n) {
    const auto &video = videoName(n), &image = playImageName(n);
    if (video != invalidName && image != invalidName) pairs.emplace_back(video, image);
  }
  return pairs;
}

}  // namespace Common::Managers
