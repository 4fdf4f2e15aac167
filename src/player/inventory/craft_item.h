#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "ports/crafting.h"

/// A list tile for a block or a recipe: its icon, the owned count, a lock, and a mark if a quest
/// asks for it.
class CraftItem : public engine::Component {
 public:
  engine::Ref<engine::Image> mainSprite;
  /// Shows the item's count; hiding the count hides this text's parent.
  engine::Ref<engine::Text> text;
  engine::Ref<engine::Object> currencyLock, questNotification;
  /// Optional; on a locked recipe, shows the picture of the quest that unlocks it.
  engine::Ref<engine::Image> lockSprite;
  DESCRIBE(CraftItem, engine::Component, mainSprite, text, currencyLock, questNotification,
           lockSprite)
  REQUIRED(mainSprite, text, currencyLock, questNotification)

  /// Sets the icon; null hides it.
  void SetSprite(std::shared_ptr<engine::Sprite> sprite);
  /// Shows `format` with the count in place of "{0}", coloured by `status`. The count is hidden for
  /// a locked or fully upgraded item.
  void ShowCount(int count, CraftableStatus status, std::string_view format);
  void HideCount();
  /// Shows a craftable's icon, and where they apply its owned count, lock and quest mark.
  void ShowCraftable(const Craftable& craftable, CraftableStatus status);

  void Lock(bool enable) { currencyLock->SetActive(enable); }
  bool Locked() const { return currencyLock->ActiveSelf(); }
  void SetTextOnLock(const std::string& label);
  void EnableNotification(bool enable) { questNotification->SetActive(enable); }
};
