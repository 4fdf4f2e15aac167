#pragma once

#include <algorithm>
#include <chrono>
#include <string_view>
#include <vector>

namespace Verbolt {

/// Limits the work for one typed line, since rules can redirect to each other in circles. It holds
/// the deadline, which is in real time even when tests step the game's clocks, and the stack of
/// rules that are being answered.
class Request {
 public:
  static constexpr std::size_t MOST_REDIRECTIONS = 50;

  explicit Request(int milliseconds)
      : end_(Clock::now() + std::chrono::milliseconds(milliseconds)) {}

  /// True once the deadline for answering the typed line has passed, or End was called.
  bool IsOver() {
    constexpr int StepsUnasked = 64;
    if (!hasTimedOut_ && steps_++ % StepsUnasked == 0) hasTimedOut_ = Clock::now() > end_;
    return hasTimedOut_;
  }
  void End() { hasTimedOut_ = true; }

  /// Whether `rule` may answer `words` without recursing forever. A rule that is being answered
  /// already may match again only a shorter part of the same words.
  bool MayAsk(std::string_view rule, std::string_view words) const {
    return std::ranges::all_of(open_, [&](const Asked& one) {
      return one.rule.data() != rule.data() ||
             (words.size() < one.words.size() && one.words.find(words) != one.words.npos);
    });
  }
  std::size_t Depth() const { return open_.size(); }

  /// Keeps a chatbot rule on the Request's stack of rules being answered while this object lives.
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
