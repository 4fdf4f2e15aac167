#pragma once

#include "engine/canvas/preview.h"
#include "engine/canvas/text.h"

namespace Cooking {

/// Shows the kind of guest that first appears on the coming day. It hides itself if there is none.
class NewGuest : public engine::Component {
 public:
  engine::Ref<engine::Preview> portrait;
  engine::Ref<engine::Text> guestName;
  DESCRIBE(NewGuest, engine::Component, portrait, guestName)
  REQUIRED(portrait, guestName)

  void OnStart() override;
};

}  // namespace Cooking
