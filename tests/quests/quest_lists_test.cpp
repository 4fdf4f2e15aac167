/*
 * Builds a panel from markup, fills it with two resource amounts whose pictures come from a
 * catalogue in the test, and checks the row that each amount gets.
 */
#include "engine/canvas/canvas.h"
#include "ports/crafting.h"
#include "quests/adventure/fill_with_resources_fragment.h"
#include "quests/quest_ui_element.h"
#include "tests/engine/fixture.h"

namespace {
using QuestLists = EngineTest;

TEST_F(QuestLists, TheResourceListShowsPicturesAndCounts) {
  auto view = engine::Template::FromText(
      "<object name='panel'><FillWithResourcesFragment elementTemplate='row' contentHolder='rows'/>"
      "<object name='rows'><Area/></object>"
      "<object name='row' active='false'><Area/><QuestItemElement/>"
      "<object name='image'><Image/></object><object name='count'><Text/></object>"
      "<object name='description'><Text/><TranslateText/></object></object></object>",
      "test");
  ASSERT_EQ(view->Problems(), 0) << log;
  auto& canvas = engine::CreateObject("canvas");
  canvas.Add<engine::Canvas>();
  auto& panel = *engine::Instantiate(*view, &canvas).Get<States::FillWithResourcesFragment>();
  auto picture = std::make_shared<engine::Sprite>(std::make_shared<engine::Texture>(2, 2));
  struct : CraftingCatalogue {
    std::shared_ptr<engine::Sprite> GetResourceImage(int id) override {
      return id == 3 ? picture : nullptr;
    }
    // A local struct can't use the test's variable of the same name, so it has its own pointer,
    // which must be set before Fill runs.
    std::shared_ptr<engine::Sprite> picture;
  } catalogue;
  catalogue.picture = picture;
  panel.Fill({{3, 12}, {5, 1}});

  // The template 'row' lies beside 'rows' and not in it, so the search finds just the two copies,
  // in the order of the amounts.
  auto rows = panel.contentHolder->Owner().GetAllInChildren<QuestItemElement>();
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0]->description->translationKey, "item.quest.name.3");
  EXPECT_EQ(rows[0]->image->sprite, picture);
  EXPECT_EQ(rows[0]->count->text, "x12");
  EXPECT_EQ(rows[1]->itemId, 5);
}

}  // namespace
