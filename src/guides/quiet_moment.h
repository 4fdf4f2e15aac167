#pragma once

/// Tells when something may open by itself: the player is in play, and has done nothing for a
/// while. Ask in each frame.
///
///   QuietMoment quiet_;
///   void OnFrame() override { if (!shown_ && quiet_.Lasted(3)) Show(); }
class QuietMoment {
 public:
  bool Lasted(double seconds);

 private:
  double since_ = -1;  // real time; negative: it isn't quiet
};
