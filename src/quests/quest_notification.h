#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/popups/top_notification.h"

/// Tells of a quest that is done, or a recipe that is open now.
class QuestNotification : public TopNotification {
 public:
  struct QuestUnlockInfo : ShowInformation {
    std::string name;  // of the quest or the recipe
    std::shared_ptr<engine::Sprite> sprite;
  };
  engine::Ref<engine::Text> text, name;
  engine::Ref<engine::Image> image;
  std::shared_ptr<engine::Sprite> empty;  // in place of a missing picture
  DESCRIBE(QuestNotification, TopNotification, text, name, image, empty)
  REQUIRED(text, name, image)

  /// On the play screen, when its turn comes.
  static void Show(const char* translationKey, const char* english, std::string name,
                   std::shared_ptr<engine::Sprite> sprite);

 protected:
  void SetElement(const ShowInformation& information) override;
};
