#include "engine/graphics/renderer.h"
#include "player/looks/skin_list.h"

/// Gives a whole person one skin texture. It belongs on an object made from the template
/// people/person, and leaves other materials on it unchanged.
class WholeSkin : public engine::Component {
 public:
  std::shared_ptr<engine::Texture> skin;
  DESCRIBE(WholeSkin, engine::Component, skin)
  REQUIRED(skin)

  void OnCreated() override {
    const auto original = engine::Load<engine::Material>("people/first-skin");
    const auto replacement = SkinList::MaterialOf(skin);
    for (auto* renderer : Owner().GetAllInChildren<engine::Renderer>())
      std::ranges::replace(renderer->materials, original, replacement);
  }
};
REGISTER_COMPONENT(WholeSkin)
