#pragma once

#include <deque>
#include <memory>
#include <string>

#include "engine/core/object.h"

/// A notification that slides in, stays for a while and slides out. Only one is shown at a time,
/// across all instances without `hasOwnPlace`; later messages are queued. It runs in real time, so
/// also while the game is paused, but waits while its screen is covered.
class TopNotification : public engine::Component {
 public:
  struct ShowInformation {
    std::string information;
    float timeToHide = 1.5f;  // real seconds for which the message stays on screen
    bool setOnTop = false;    // draws the message above everything else on the canvas

    ShowInformation() = default;
    ShowInformation(std::string information, float timeToHide, bool setOnTop)
        : information(std::move(information)), timeToHide(timeToHide), setOnTop(setOnTop) {}
    virtual ~ShowInformation() = default;
  };
  using Information = std::shared_ptr<ShowInformation>;

  /// The object that a message with `setOnTop` brings to the top of the canvas; null means the
  /// notification's own.
  engine::Ref<engine::Object> parentTransform;
  float hideAnimationTime = 0.18f;  // real seconds that hiding takes
  bool hasOwnPlace = false;         // true if this notification may be shown alongside others
  DESCRIBE(TopNotification, engine::Component, parentTransform, hideAnimationTime, hasOwnPlace)

  void Show(Information information);
  /// Takes the message with this text off the screen or out of the queue. The others stay.
  void Withdraw(const std::string& text);
  /// Hides the notification at once and drops its queue.
  virtual void HideImmediately();
  /// Hides the notification at once, and returns the message on screen and those in its queue, to
  /// be shown later.
  std::deque<Information> Postpone();
  bool showing() const { return showing_; }
  /// The maximum time in real seconds until the newest queued message is shown.
  float LongestWait() const;

  void OnEnabled() override { ShowNext(); }
  void OnDisabled() override;

 protected:
  virtual void PrepareToShow(bool setAtTop);
  /// Fills the notification with a message. The default writes the text.
  virtual void SetElement(const ShowInformation& information);
  void Forget();
  /// Override to merge `next` into `known`, a message that is shown or queued, and return true.
  /// Return false to queue `next` separately.
  virtual bool Joins(ShowInformation& /*known*/, const ShowInformation& /*next*/) { return false; }
  /// Returns true if `one` is the message that is on the screen now.
  bool IsShown(const ShowInformation& one) const { return showing_ && shown_.get() == &one; }

 private:
  void ShowNext();
  /// Lets the next queued message be shown, by this or another notification.
  void EndTurn();
  engine::Routine HideLater(float timeToHide);
  void Trigger(const char* name);

  bool showing_ = false;
  Information shown_;
  std::deque<Information> queue_;
  engine::RunningRoutine hiding_;
};
