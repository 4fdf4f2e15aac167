#pragma once

#include "engine/core/object.h"
#include "engine/core/resources.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"

/// One of the games of this house, as the titles of the others show it: a file of
/// content/editions/.
struct EditionCard : engine::DataRecord {
  std::string edition;  // its folder in editions/; empty for the main game
  std::string titleKey, title;
  std::shared_ptr<engine::Sprite> picture;
  DESCRIBE(EditionCard, void, edition, titleKey, title, picture)
};

/// The other games, dealt out to its children in turn. Who chooses one finds himself there, and
/// everything here is saved.
class EditionButtons : public engine::Component {
 public:
  std::shared_ptr<engine::Template> button;
  DESCRIBE(EditionButtons, Component, button)

  void OnCreated() override;
};
