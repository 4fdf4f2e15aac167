#include "engine/graphics/renderer.h"
#include "player/looks/skin_list.h"

/// Dresses a copy of people/person in one skin from head to foot. What else is on it stays as it
/// is.
class WholeSkin : public engine::Component {
 public:
  std::shared_ptr<engine::Texture> skin;
  DESCRIBE(WholeSkin, engine::Component, skin)
  REQUIRED(skin)

  void OnCreated() override {
    const auto bare = engine::Load<engine::Material>("people/first-skin");
    const auto dressed = SkinList::MaterialOf(skin);
    for (auto* part : Owner().GetAllInChildren<engine::Renderer>())
      std::ranges::replace(part->materials, bare, dressed);
  }
};
REGISTER_COMPONENT(WholeSkin)
