#pragma once

#include "engine/core/object.h"
#include "engine/core/resources.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"

/// An edition as it appears on the title screen of the others. Each is a file in content/editions/.
struct EditionCard : engine::DataRecord {
  std::string edition;  // the edition's folder in editions/; empty for the main game
  std::string titleKey, title;
  std::shared_ptr<engine::Sprite> picture;
  DESCRIBE(EditionCard, void, edition, titleKey, title, picture)
};

/// Creates a button for each other edition, and deals the buttons out among this object's children,
/// which are columns. Pressing one saves this game and starts that edition.
class EditionButtons : public engine::Component {
 public:
  std::shared_ptr<engine::Template> button;
  DESCRIBE(EditionButtons, Component, button)

  void OnCreated() override;
};
