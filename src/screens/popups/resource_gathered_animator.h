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
    std::uint16_t blockId = 0;
    CraftableInformation(std::uint16_t blockId, float timeToHide)
        : ResourceInformation(0, timeToHide), blockId(blockId) {}
    std::shared_ptr<engine::Sprite> GetImage() const override;
  };

  engine::Ref<engine::Image> image;
  DESCRIBE(ResourceGatheredAnimator, TopNotification, image)
  REQUIRED(image)

  void HideImmediately() override;

 protected:
  void SetElement(const ShowInformation& information) override;
};
