/*
 * Extends TopNotification with messages that carry an id and a count instead of a text. The
 * dynamic type of the message picks the catalogue lookup, through the virtual GetImage.
 */
#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/popups/top_notification.h"

/// Shows the icon of what the player has just picked up, with a count if there are several.
class ResourceGatheredAnimator : public TopNotification {
 public:
  struct ResourceInformation : ShowInformation {
    int id = 0, count = 1;
    // The text is empty and setOnTop is false, so the message waits while the notification's
    // parent is inactive.
    ResourceInformation(int id, float timeToHide)
        : ShowInformation({}, timeToHide, false), id(id) {}
    virtual std::shared_ptr<engine::Sprite> GetImage() const;
  };
  struct CraftableInformation : ResourceInformation {
    using ResourceInformation::ResourceInformation;
    std::shared_ptr<engine::Sprite> GetImage() const override;
  };

  engine::Ref<engine::Image> image;
  engine::Ref<engine::Text> count;
  DESCRIBE(ResourceGatheredAnimator, TopNotification, image, count)
  REQUIRED(image, count)

  void HideImmediately() override;

 protected:
  void SetElement(const ShowInformation& information) override;
  bool Joins(ShowInformation& known, const ShowInformation& next) override;

 private:
  void ShowCount(int number);
};
