#pragma once

/// Detects that the player has been idle on the play screen for a while, so that a popup won't
/// interrupt anything. Call Lasted every frame.
///
///   QuietMoment quiet_;
///   void OnFrame() override { if (!shown_ && quiet_.Lasted(3)) Show(); }
class QuietMoment {
 public:
  /// Whether the player has been idle for this many real seconds. Call it every frame.
  bool Lasted(double seconds);

 private:
  double since_ = -1;  // real time at which the idling began; negative while the player is busy
};
