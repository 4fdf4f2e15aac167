#pragma once

#include <algorithm>
#include <chrono>
#include <string_view>
#include <vector>

namespace Verbolt {

/// What is typed, with all that its answer asks on the way. Rules may lead to each other in
/// circles: one that is just being answered is asked again only for fewer words, and all has to be
/// said in time. Real time counts, also where the game's clocks are stepped.
class Request {
 public:
  static constexpr std::size_t MOST_REDIRECTIONS = 50;

  explicit Request(int milliseconds)
      : end_(Clock::now() + std::chrono::milliseconds(milliseconds)) {}

  /// Stays over once it is.
  bool IsOver() {
    constexpr int StepsUnasked = 64;
    if (!hasTimedOut_ && steps_++ % StepsUnasked == 0) hasTimedOut_ = Clock::now() > end_;
    return hasTimedOut_;
  }
  void End() { hasTimedOut_ = true; }

  bool MayAsk(std::string_view rule, std::string_view words) const {
    return std::ranges::all_of(open_, [&](const Asked& one) {
      return one.rule.data() != rule.data() ||
             (words.size() < one.words.size() && one.words.find(words) != one.words.npos);
    });
  }
  std::size_t Depth() const { return open_.size(); }

  /// As long as a rule is being answered.
  class Answering {
   public:
    Answering(Request& request, std::string_view rule, std::string_view words) : request_(request) {
      request.open_.push_back({rule, words});
    }
    ~Answering() { request_.open_.pop_back(); }
    Answering(const Answering&) = delete;

   private:
    Request& request_;
  };

 private:
  using Clock = std::chrono::steady_clock;
  struct Asked {
    std::string_view rule, words;
  };
  Clock::time_point end_;
  unsigned steps_ = 0;
  bool hasTimedOut_ = false;
  std::vector<Asked> open_;
};

}  // namespace Verbolt
