/*
 * Runs the prompt in which the player types a world's name, either to rename a world or to create
 * one. StartState looks up the id in its parameter, fills in the view accordingly and connects the
 * handlers. UpdateState keeps the accept button in step with the name field, and both that button
 * and the field's `entered` event lead through OnAccept to OnRename or OnCreate. `landscape_` is
 * set by the landscape buttons and read only when a world is created.
 */
#include "worlds/screens/world_name_select_state.h"

#include "common/core/conversions.h"
#include "framework/config/translations_manager.h"
#include "screens/widgets/color_manager.h"
#include "voxel/terrain/landscape.h"
#include "worlds/storage/notices.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;

REGISTER_COMPONENT(LandscapeElement)
REGISTER_COMPONENT(WorldNameSelect)
REGISTER_COMPONENT(WorldNameSelectState)

void WorldNameSelectState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  type_ = std::dynamic_pointer_cast<WorldSelectType>(parameter);
  // Without a parameter of this type the defaults apply: a world is created, the loaded one isn't
  // saved and the back button is shown.
  if (!type_) type_ = std::make_shared<WorldSelectType>();
  auto& worlds = Manager::Get<SavedWorldManager>();
  WorldNameSelect& view = *connector();
  auto renamed = worlds.GetWorldById(type_->currentWorldId);
  proposedName_ = renamed ? "" : worlds.GetNameOfNewWorld();
  view.inputText->text = renamed ? renamed->name : proposedName_;
  view.buttonLabel->text =
      renamed ? TranslationsManager::GetText("choose.world.button.name.rename", "Rename")
              : TranslationsManager::GetText("choose.world.button.name.create", "Create");
  view.landscapes->SetActive(!renamed);
  if (!renamed) OfferLandscapes();
  view.inputText->entered.Add(*this, [this](const std::string&) { OnAccept(); });
  view.inputText->escaped.Add(*this, [this] { Leave(); });
  view.createButton->clicked.Add(*this, [this] { OnAccept(); });
  view.returnButton->clicked.Add(*this, [] { Manager::Get<StateMachineManager>().PopState(); });
  view.returnButton->Owner().SetActive(type_->returnable);
  BeginTyping();
}

void WorldNameSelectState::BeginTyping() {
  engine::InputField& field = *connector()->inputText;
  field.Begin();
  // This doesn't hold once the player has typed a name of his own. Choosing a landscape then
  // focuses the field again without selecting his text, which the next key would otherwise
  // replace.
  if (field.text == proposedName_) field.SelectAll();
}

void WorldNameSelectState::OfferLandscapes() {
  WorldNameSelect& view = *connector();
  const auto all = Dunmarl::Landscape::All();
  for (const auto& land : all) {
    engine::Object& button =
        engine::Instantiate(view.landscapeElement->Owner(), view.landscapes.Get());
    button.SetName(land.key);
    auto& element = *button.Get<LandscapeElement>();
    element.key = land.key;
    element.title->text = land.title;
    element.picture->sprite = engine::Load<engine::Sprite>("terrain/pictures/" + land.key);
    // The key is copied because `land` belongs to a local list that is gone by the time of the
    // click.
    element.button->clicked.Add(element, [this, key = land.key] {
      SelectLandscape(key);
      BeginTyping();
    });
    button.SetActive(true);
  }
  // The first landscape is preselected, so that a player who clicks none of them still gets one.
  SelectLandscape(all.empty() ? "" : all[0].key);
}

void WorldNameSelectState::SelectLandscape(const std::string& landscape) {
  using Color = ColorManager::ColorCategory;
  landscape_ = landscape;
  // All buttons are coloured anew, so the one selected before loses its highlight.
  for (auto* element : connector()->landscapes->GetAllInChildren<LandscapeElement>())
    element->frame->color = Manager::Get<ColorManager>().GetColorForCategory(
        element->key == landscape ? Color::HIGHLIGHT_COLOR : Color::DISABLED_COLOR);
}

void WorldNameSelectState::UpdateState() {
  PellmorScreen::UpdateState();
  connector()->createButton->interactable = !Name().empty();
}

std::string WorldNameSelectState::Name() const {
  return std::string(Trimmed(connector()->inputText->text));
}

void WorldNameSelectState::OnAccept() {
  const std::string name = Name();
  // The disabled button doesn't cover this case, because the field's `entered` event comes here
  // too.
  if (name.empty()) return;
  if (type_->currentWorldId.empty())
    OnCreate(name);
  else
    OnRename(name);
}

void WorldNameSelectState::OnRename(const std::string& name) {
  Manager::Get<SavedWorldManager>().RenameWorld(type_->currentWorldId, name);
  Manager::Get<StateMachineManager>().PopState();
}

void WorldNameSelectState::OnCreate(const std::string& name) {
  auto& worlds = Manager::Get<SavedWorldManager>();
  // Saving comes first: if the disk is full, no world is added.
  if (type_->saveRunningWorld) {
    if (!worlds.SaveWorldAndData()) return Notices::NotSaved();
    worlds.TakeThumbnail();
  }
  // The second argument tells whether to save the loaded world. It is false because the block
  // above has done that if it was asked for.
  worlds.ChangeWorld(worlds.AddNewUserWorld(name, landscape_), false);
  if (type_->onCreated) type_->onCreated(name);
}

}  // namespace States
