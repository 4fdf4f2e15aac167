#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translations_manager.h"
#include "screens/play/gameplay_state_connector.h"
#include "screens/widgets/keyboard_key_fake_input.h"

namespace {
using engine::Object;

/// Lists the mouse buttons and keys of the HUD's buttons with what they do. The mouse buttons are
/// inserted above the rows that the list already has, and the keys are added below.
class KeysList : public engine::Component {
 public:
  /// The inactive template of a row. Its children are the key "cap", the pictures "left" and
  /// "right" of the mouse buttons, and the "label".
  engine::Ref<Object> row;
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
    Object& copy = engine::Instantiate(*row, &Owner());
    copy.Find("cap")->SetActive(key.mouseButton < 0);
    copy.Find("left")->SetActive(key.mouseButton == 0);
    copy.Find("right")->SetActive(key.mouseButton == 1);
    copy.Find("cap")->GetInChildren<engine::Text>(engine::Search::All)->text =
        engine::NameOf(key.key);
    copy.Find("label")->Get<engine::Text>()->text =
        Common::Managers::TranslationsManager::GetText("keys." + key.Owner().Name(), key.does);
    if (key.mouseButton >= 0) copy.SetSiblingIndex(key.mouseButton);
    copy.SetActive(true);
  }
};
REGISTER_COMPONENT(KeysList)
}  // namespace
