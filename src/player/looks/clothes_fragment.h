#pragma once

#include <optional>

#include "engine/canvas/preview.h"
#include "framework/states/fragment.h"
#include "player/looks/cloth_item.h"
#include "player/looks/human_representation.h"

/// The clothes panel: a preview that can be turned, and a tile for each skin of head, body and
/// legs. A choice is worn and stored at once.
class ClothesFragment : public States::Fragment {
 public:
  struct Row {
    BodyPart part = BodyPart::Head;
    engine::Ref<engine::Object> content;  // the parent of the tiles
    engine::Ref<engine::Object> all;  // the whole row; hidden if the figure lacks this body part
    DESCRIBE(Row, void, part, content, all)
  };
  std::vector<Row> rows;
  engine::Ref<ClothItem> clothesElementTemplate;
  engine::Ref<engine::Preview> preview;
  engine::Ref<engine::Object> currencyTracker;  // the coin display; shown when clothes cost coins
  engine::Color chosenColor;                    // the highlight of the worn clothes' tiles
  DESCRIBE(ClothesFragment, Fragment, rows, clothesElementTemplate, preview, currencyTracker,
           chosenColor)
  REQUIRED(clothesElementTemplate, preview)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  void UpdateFragment() override;
  void Destroy() override { figure_.reset(); }

  /// Handles a press on a skin's tile: puts the skin on the player, or offers to unlock it.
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
