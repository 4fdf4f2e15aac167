#pragma once

#include "engine/canvas/preview.h"
#include "engine/canvas/text.h"

namespace Cooking {

/// Shows who comes for the first time on the coming day. Not there when it is nobody.
class NewGuest : public engine::Component {
 public:
  engine::Ref<engine::Preview> portrait;
  engine::Ref<engine::Text> guestName;
  DESCRIBE(NewGuest, engine::Component, portrait, guestName)
  REQUIRED(portrait, guestName)

  void OnStart() override;
};

}  // namespace Cooking
