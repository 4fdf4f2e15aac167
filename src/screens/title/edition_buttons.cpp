#include "screens/title/edition_buttons.h"

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/device.h"
#include "framework/config/translations_manager.h"
#include "framework/game_setup.h"

REGISTER_COMPONENT(EditionButtons)

void EditionButtons::OnCreated() {
  const auto columns = Owner().Children();
  std::size_t dealt = 0;
  const auto cards = engine::LoadAll<EditionCard>("editions");
  for (const auto& card : cards) {
    if (GameSetup(card->edition).name == engine::Device::ApplicationName()) continue;
    engine::Object& made = engine::Instantiate(*button, columns[dealt++ % columns.size()]);
    made.GetInChildren<engine::Text>()->text =
        Common::Managers::TranslationsManager::GetText(card->titleKey, card->title);
    made.Find("picture")->Get<engine::Image>()->sprite = card->picture;
    made.Get<engine::Button>()->clicked.Add(*this, [card] { PlayNext(card->edition); });
  }
}
