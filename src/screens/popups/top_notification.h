#pragma once

#include <deque>
#include <memory>
#include <string>

#include "engine/core/object.h"

/// A notice that comes, stays for a while and goes. What is shown meanwhile waits for its turn,
/// also in other notices: there is one at a time. It runs in real time, so also while the game is
/// paused. On a screen that is covered it waits.
class TopNotification : public engine::Component {
 public:
  struct ShowInformation {
    std::string information;
    float timeToHide = 1.5f;  // real seconds on the screen
    bool setOnTop = false;    // above everything else on the canvas

    ShowInformation() = default;
    ShowInformation(std::string information, float timeToHide, bool setOnTop)
        : information(std::move(information)), timeToHide(timeToHide), setOnTop(setOnTop) {}
    virtual ~ShowInformation() = default;
  };
  using Information = std::shared_ptr<ShowInformation>;

  engine::Ref<engine::Object> parentTransform;  // moves with the notice; may be absent
  float hideAnimationTime = 0.18f;              // real seconds before the next one may come
  bool hasOwnPlace = false;                     // others may be seen at the same time
  DESCRIBE(TopNotification, engine::Component, parentTransform, hideAnimationTime, hasOwnPlace)

  void Show(Information information);
  /// Takes it away at once, with all that wait.
  virtual void HideImmediately();
  bool showing() const { return showing_; }

  void OnEnabled() override { ShowNext(); }
  void OnDisabled() override;

 protected:
  virtual void PrepareToShow(bool setAtTop);
  /// Fills the notice. This one writes the text.
  virtual void SetElement(const ShowInformation& information);
  void Forget();
  /// Lets a notice that is shown or waits tell of the next one, too. False: it comes by itself.
  virtual bool Joins(ShowInformation& /*known*/, const ShowInformation& /*next*/) { return false; }
  /// The notice on the screen.
  bool IsShown(const ShowInformation& one) const { return showing_ && shown_.get() == &one; }

 private:
  void ShowNext();
  /// Lets the next one be shown, here or elsewhere.
  void EndTurn();
  engine::Routine HideLater(float timeToHide);
  void Trigger(const char* name);

  bool showing_ = false;
  Information shown_;
  std::deque<Information> queue_;
  engine::RunningRoutine hiding_;
};
