#include "screens/title/edition_buttons.h"

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/device.h"
#include "framework/config/translations_manager.h"
#include "framework/game_setup.h"

REGISTER_COMPONENT(EditionButtons)

namespace {
bool IsThisGame(const EditionCard& card) {
  return GameSetup(card.edition).name == engine::Device::ApplicationName();
}
std::string TitleOf(const EditionCard& card) {
  return Common::Managers::TranslationsManager::GetText(card.titleKey, card.title);
}

/// Writes the edition's name into the Text on its object, below the logo. In the main game the text
/// stays empty, because the logo is the game's name.
class EditionName : public engine::Component {
 public:
  DESCRIBE(EditionName, engine::Component)

  void OnCreated() override {
    for (const auto& card : engine::LoadAll<EditionCard>("editions"))
      if (!card->edition.empty() && IsThisGame(*card))
        Owner().Get<engine::Text>()->text = TitleOf(*card);
  }
};
REGISTER_COMPONENT(EditionName)
}  // namespace

void EditionButtons::OnCreated() {
  const auto columns = Owner().Children();
  std::size_t dealt = 0;
  const auto cards = engine::LoadAll<EditionCard>("editions");
  const auto main = std::ranges::find_if(cards, [](auto& card) { return card->edition.empty(); });
  const bool isListed = std::ranges::any_of(cards, [](auto& card) { return IsThisGame(*card); });
  for (auto card : cards) {
    if (card->edition.empty() && isListed) continue;
    // The running edition needs no button. The main game's button takes its place, so that all
    // other buttons keep their positions.
    if (IsThisGame(*card)) {
      if (main == cards.end()) continue;
      card = *main;
    }
    engine::Object& made = engine::Instantiate(*button, columns[dealt++ % columns.size()]);
    made.GetInChildren<engine::Text>()->text = TitleOf(*card);
    made.Find("picture")->Get<engine::Image>()->sprite = card->picture;
    made.Get<engine::Button>()->clicked.Add(*this, [card] { PlayNext(card->edition); });
  }
}
