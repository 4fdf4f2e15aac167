#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/popups/top_notification.h"

/// The notification for a completed quest or a newly unlocked recipe.
class QuestNotification : public TopNotification {
 public:
  struct QuestUnlockInfo : ShowInformation {
    std::string name;  // the title of the quest or recipe
    std::shared_ptr<engine::Sprite> sprite;
  };
  engine::Ref<engine::Text> text, name;
  engine::Ref<engine::Image> image;
  std::shared_ptr<engine::Sprite> empty;  // the fallback picture for a notification that has none
  DESCRIBE(QuestNotification, TopNotification, text, name, image, empty)
  REQUIRED(text, name, image)

  /// Queues a notification on the play screen. Does nothing if there is no play screen.
  static void Show(const char* translationKey, const char* english, std::string name,
                   std::shared_ptr<engine::Sprite> sprite);

 protected:
  void SetElement(const ShowInformation& information) override;
};
