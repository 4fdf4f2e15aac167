#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "ports/crafting.h"

/// A tile of a list: the picture of a thing, how many the player has, a lock, and a mark for
/// what a quest asks for.
class CraftItem : public engine::Component {
 public:
  engine::Ref<engine::Image> mainSprite;
  engine::Ref<engine::Text> text;  // the count; the object around it is shown with it
  engine::Ref<engine::Object> currencyLock, questNotification;
  engine::Ref<engine::Image> lockSprite;  // of what opens it; may be absent
  DESCRIBE(CraftItem, engine::Component, mainSprite, text, currencyLock, questNotification,
           lockSprite)
  REQUIRED(mainSprite, text, currencyLock, questNotification)

  /// None shows nothing.
  void SetSprite(std::shared_ptr<engine::Sprite> sprite);
  /// The count takes the place of the "{0}" in `format`.
  void ShowCount(int count, CraftableStatus status, std::string_view format);
  void HideCount();
  /// Its picture, how many the player has, and whether a quest asks for it.
  void ShowCraftable(const Craftable& craftable, CraftableStatus status);

  void Lock(bool enable) { currencyLock->SetActive(enable); }
  bool Locked() const { return currencyLock->ActiveSelf(); }
  void SetTextOnLock(const std::string& words);
  void EnableNotification(bool enable) { questNotification->SetActive(enable); }
};
