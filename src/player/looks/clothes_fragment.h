#pragma once

#include <optional>

#include "engine/canvas/preview.h"
#include "framework/states/fragment.h"
#include "player/looks/cloth_item.h"
#include "player/looks/human_representation.h"

/// Where the player dresses: a figure that can be turned, and a tile for each skin on the head, the
/// body and the legs. What is chosen is worn at once, and stored.
class ClothesFragment : public States::Fragment {
 public:
  struct Row {
    BodyPart part = BodyPart::Head;
    engine::Ref<engine::Object> content;  // takes the tiles
    engine::Ref<engine::Object> all;      // hidden where there is nothing to dress
    DESCRIBE(Row, void, part, content, all)
  };
  std::vector<Row> rows;
  engine::Ref<ClothItem> clothesElementTemplate;
  engine::Ref<engine::Preview> preview;
  engine::Ref<engine::Object> currencyTracker;  // shown where clothes cost coins
  engine::Color chosenColor;                    // of the tiles of what is worn
  DESCRIBE(ClothesFragment, Fragment, rows, clothesElementTemplate, preview, currencyTracker,
           chosenColor)
  REQUIRED(clothesElementTemplate, preview)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;
  void Destroy() override { figure_.reset(); }

  /// As a press on its tile does: puts it on, or offers what opens it.
  void Choose(BodyPart part, int skin);

 private:
  struct Tile {
    BodyPart part;
    int skin;
    engine::Ref<ClothItem> item;
  };
  void Wear(BodyPart part, int skin);
  void Buy(BodyPart part, int skin, int price);
  void OfferMore();

  std::vector<Tile> tiles_;
  std::optional<HumanRepresentation> figure_;
};
