/*
 * Asks a yes-or-no question about a world, either whether to save it before leaving or whether to
 * delete it. The start parameter brings the world, the kind of question and a callback for each
 * answer, and StartState fills in the texts to match. AskBeforeLeaving builds the saving question
 * for other screens and skips it when no game is running.
 */
#include "worlds/screens/save_world_check_state.h"

#include "common/core/fill_in.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "screens/popups/generic_popup_state.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(SaveWorldCheckConnector)
REGISTER_COMPONENT(SaveWorldCheckState)

namespace {
struct PromptText {
  const char *key, *text;
};
/// Shows the translated message, with {0} replaced by `name`.
void SetPromptText(TranslateText& text, PromptText message, const std::string& name = {}) {
  text.translationKey = message.key;
  text.defaultText = message.text;
  // Without this, a text that is set again would keep the visitor with the earlier name.
  text.ClearVisitors();
  text.AddVisitor(
      [name](std::string translated) { return Common::Utils::FillIn(translated, name); });
  text.ForceRefresh();
}
}  // namespace

void SaveWorldCheckState::AskBeforeLeaving(std::function<void(bool save)> leave) {
  auto& worlds = Manager::Get<SavedWorldManager>();
  // With no game to return to there is nothing to save, so the caller goes on at once.
  if (!worlds.CanReturnToGame()) return leave(false);
  // Taken before the prompt opens, because StartState shows a picture only if screenWasMade is
  // set.
  if (!worlds.GetLoadedWorld()->screenWasMade) worlds.TakeThumbnail();
  auto answer = [leave = std::move(leave)](bool save) {
    return [leave, save] {
      // The prompt is popped before `leave` runs. `leave` may push another screen, and a later pop
      // would remove that one instead.
      Manager::Get<StateMachineManager>().PopState();
      leave(save);
    };
  };
  Manager::Get<StateMachineManager>().PushState<SaveWorldCheckState>(
      std::make_shared<SaveWorldStartParameter>(worlds.GetLoadedWorld(), true, answer(true),
                                                answer(false)));
}

void SaveWorldCheckState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  auto* question = dynamic_cast<SaveWorldStartParameter*>(parameter.get());
  // A parameter of another type is refused like a missing one, before any text or button is set.
  if (!question || !question->data)
    throw std::runtime_error("A prompt needs a world to ask about.");
  SaveWorldCheckConnector& view = *connector();
  view.worldPrefabElement->Init(question->data);
  if (question->data->screenWasMade)
    view.worldPrefabElement->Show(question->data->GetThumbnailImage());
  const std::string& name = question->data->name;
  if (!question->forSave) {
    SetPromptText(*view.doYouWantToSaveText,
                  {"choose.world.question.delete", "Do you want to delete?"});
    SetPromptText(*view.youWillLose,
                  {"choose.world.question.delete.lose", "You will lose {0} permanently!"}, name);
    SetPromptText(*view.acceptText, {"choose.world.delete", "Delete"});
    MarkAsDestructive(*view.acceptButton);
    SetPromptText(*view.refuseText, {"choose.world.keep", "Keep"});
  } else {
    SetPromptText(*view.doYouWantToSaveText, {"choose.world.question", "Do you want to save?"});
    SetPromptText(
        *view.youWillLose,
        {"choose.world.result",
         "If you don't save {0}, your changes to the land will be lost! What you crafted stays."},
        name);
    SetPromptText(*view.acceptText, {"choose.world.save", "Save"});
    SetPromptText(*view.refuseText, {"choose.world.dontsave", "Don't save"});
  }
  // The buttons only run the callbacks, so each callback has to close the prompt itself. The
  // return button closes it without calling either, which leaves the world as it is.
  view.acceptButton->clicked.Add(*this, question->onAccept);
  view.refuseButton->clicked.Add(*this, question->onRefuse);
  view.returnButton->clicked.Add(*this, [] { Manager::Get<StateMachineManager>().PopState(); });
  view.returnButton->Owner().SetActive(ShouldShowReturnButton());
}

bool SaveWorldCheckState::ShouldShowReturnButton() {
  return !Gameplay::ModelManager::Of<WorldsSettingsModule>().IsThisGameZanthe();
}

}  // namespace States
