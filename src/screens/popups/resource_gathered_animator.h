#pragma once

#include "engine/canvas/image.h"
#include "screens/popups/top_notification.h"

/// Shows the picture of what the player just picked up.
class ResourceGatheredAnimator : public TopNotification {
 public:
  struct ResourceInformation : ShowInformation {
    int resourceId = 0;
    ResourceInformation(int resourceId, float timeToHide)
        : ShowInformation({}, timeToHide, false), resourceId(resourceId) {}
    virtual std::shared_ptr<engine::Sprite> GetImage() const;
  };
  struct CraftableInformation : ResourceInformation {
    int craftableId = 0;
    CraftableInformation(int craftableId, float timeToHide)
        : ResourceInformation(0, timeToHide), craftableId(craftableId) {}
    std::shared_ptr<engine::Sprite> GetImage() const override;
  };

  engine::Ref<engine::Image> image;
  DESCRIBE(ResourceGatheredAnimator, TopNotification, image)
  REQUIRED(image)

  void HideImmediately() override;

 protected:
  void SetElement(const ShowInformation& information) override;
};
