#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translations_manager.h"
#include "screens/play/gameplay_state_connector.h"
#include "screens/widgets/keyboard_key_fake_input.h"

namespace {
using engine::Object;

/// Lists what mouse buttons and keys do in play, as the HUD's buttons have it. The mouse buttons
/// come before the rows that it has already, and the keys after them.
class KeysList : public engine::Component {
 public:
  engine::Ref<Object> row;  // switched off; has a "cap", pictures of the "left" and "right" mouse
                            // button, and a "label"
  DESCRIBE(KeysList, engine::Component, row)
  REQUIRED(row)

  void OnStart() override {
    const auto* play = States::GameplayStateConnector::Current();
    if (!play) return;
    for (const auto* key :
         play->Owner().GetAllInChildren<KeyboardKeyFakeInput>(engine::Search::All))
      if (!key->does.empty()) Add(*key);
  }

 private:
  void Add(const KeyboardKeyFakeInput& key) {
    Object& made = engine::Instantiate(*row, &Owner());
    made.Find("cap")->SetActive(key.mouseButton < 0);
    made.Find("left")->SetActive(key.mouseButton == 0);
    made.Find("right")->SetActive(key.mouseButton == 1);
    made.Find("cap")->GetInChildren<engine::Text>(engine::Search::All)->text =
        engine::NameOf(key.key);
    made.Find("label")->Get<engine::Text>()->text =
        Common::Managers::TranslationsManager::GetText("keys." + key.Owner().Name(), key.does);
    if (key.mouseButton >= 0) made.SetSiblingIndex(key.mouseButton);
    made.SetActive(true);
  }
};
REGISTER_COMPONENT(KeysList)
}  // namespace
