/*
 * Shows the saved worlds as cards and lets the player play, add, rename or delete one. The cards
 * are rebuilt whenever the screen starts or is uncovered again, so the selection is kept as a
 * world id and not as a card. Thumbnails are decoded in a batch when the list is built and then
 * one per update, and stay cached by world id until the screen finishes. Playing another world or
 * adding one first goes through SaveWorldCheckState, which hands back whether to save the running
 * world.
 */
#include "worlds/screens/choose_world_state.h"

#include <algorithm>
#include <future>

#include "engine/canvas/scroll_view.h"
#include "engine/input/input.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "screens/loading/loading_state.h"
#include "screens/play/play.h"
#include "screens/title/title_state.h"
#include "worlds/screens/max_worlds_state.h"
#include "worlds/screens/save_world_check_state.h"
#include "worlds/screens/world_name_select_state.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/vfs/file_webgl.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

REGISTER_COMPONENT(ChooseWorldConnector)
REGISTER_COMPONENT(ChooseWorldState)

namespace {
constexpr int VisibleCards = 6;  // how many worlds are visible when the list opens

StateMachineManager& Screens() { return Manager::Get<StateMachineManager>(); }
SavedWorldManager& Worlds() { return Manager::Get<SavedWorldManager>(); }
const WorldsSettingsModule& Settings() {
  return Gameplay::ModelManager::Of<WorldsSettingsModule>();
}
}  // namespace

void ChooseWorldState::OnStart() {
  // The choice of the next screen is stored in TitleState and not made here, so it uses the worlds
  // and settings of the moment when the title runs it.
  Screens().GetStateInstance<TitleState>().customOnStartAction = [] {
    const auto& worlds = Worlds().worlds();
    // The size is tested first, so worlds[0] is never read from an empty list.
    const bool newPlayer = worlds.size() == 1 && worlds[0]->resources;
    // An edition that shows a wardrobe before play skips the list of worlds. The player can open
    // the list from the menu.
    const engine::Type* wardrobe = engine::Type::Find("States.DressupState");
    // Find gives null if no such type is registered, so the pointer is tested before it is used.
    const bool hasWardrobe = wardrobe && Screens().ContainsState(*wardrobe);
    if (newPlayer || hasWardrobe || !Settings().GetWorldsEnabled() || AreStartupWindowsSuppressed())
      Screens().SetState<LoadLevelState>();
    else
      Screens().SetState<ChooseWorldState>();
  };
}

void ChooseWorldState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  ChooseWorldConnector& view = *connector();
  view.returnButton->clicked.Add(*this, [this] { OnReturn(); });
  view.playButton->clicked.Add(*this, [this] { OnWorldPlay(); });
  view.renameButton->clicked.Add(*this, [this] { OnWorldRename(); });
  view.deleteButton->clicked.Add(*this, [this] { OnWorldDelete(); });
  selectedId_.clear();
  // This comes before CheckList, because ShowPictures passes over worlds whose screenWasMade is
  // false.
  if (auto world = Worlds().GetLoadedWorld(); world && !world->screenWasMade)
    Worlds().TakeThumbnail();
  CheckList();
}

void ChooseWorldState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  CheckList();
}

void ChooseWorldState::FinishState() {
  PellmorScreen::FinishState();
  // The next opening reads the files again, and so picks up thumbnails that were replaced in
  // between.
  pictures_.clear();
}

void ChooseWorldState::CheckList() {
  for (const auto& element : elements_)
    if (element) engine::Destroy(&element->Owner());
  elements_.clear();
  auto worlds = Worlds().GetAllWorlds();
  for (const auto& world : worlds) {
    auto& element = CreateElement(world);
    element.lastPlayed->SetActive(world->lastUsed && worlds.size() > 1);
    // The first click on a card selects it, and a click on the selected card plays it. The handler
    // holds the id by value, so it doesn't depend on the loop's variables.
    element.button->clicked.Add(element, [this, id = world->uniqueId] {
      if (id == selectedId_) return OnWorldPlay();
      OnWorldSelect(id);
    });
  }
  // The card without a world must stay the last one: SelectNext leaves it out by subtracting one
  // from the number of cards.
  auto& add = CreateElement(nullptr);
  add.button->clicked.Add(add, [this] { OnWorldAdd(); });
  ShowPictures(VisibleCards);
  // After a deletion the selected id is no longer found, and the selection falls back to the
  // current world.
  OnWorldSelect(Worlds().GetWorldById(selectedId_) ? selectedId_
                                                   : Worlds().GetCurrentWorld().uniqueId);
}

WorldSelectElement& ChooseWorldState::CreateElement(WorldDataPtr world) {
  ChooseWorldConnector& view = *connector();
  engine::Object& card =
      engine::Instantiate(view.worldPrefabElement->Owner(), view.elementsParent.Get());
  card.SetName(world ? world->name : "new");
  card.SetActive(true);
  auto& element = *card.Get<WorldSelectElement>();
  element.Init(std::move(world));
  // The reference is to the card itself and not to the entry in elements_, so it stays valid when
  // the vector grows.
  return *elements_.emplace_back(element);
}

void ChooseWorldState::ShowPictures(int count) {
  using Harrowfs::FileWebGL::Exists, Harrowfs::FileWebGL::ReadAllBytes, engine::Texture;
  // All decoding is started in the first loop and awaited in the second. Waiting inside the first
  // loop would decode the pictures one after another.
  std::vector<std::pair<WorldSelectElement*, std::future<std::shared_ptr<Texture>>>> reading;
  for (const auto& element : elements_) {
    const auto& world = element->GetData();
    if (!world || !world->screenWasMade) continue;
    if (auto loaded = pictures_.find(world->uniqueId); loaded != pictures_.end()) {
      // Cached pictures don't use up `count`. With a count of 1 and three uncached worlds, this
      // call decodes the first, and the next two calls decode the others.
      element->Show(loaded->second);
    } else if (count-- > 0) {
      const std::string file = world->GetImagePath();
      // The file is read on the calling thread, and only the decoding runs in the task, which owns
      // the bytes. A missing file gives no bytes and so a null texture.
      auto read = [bytes = Exists(file) ? ReadAllBytes(file) : std::string()] {
        return bytes.empty() ? nullptr : Texture::FromBytes(bytes);
      };
      reading.emplace_back(element, std::async(std::launch::async, std::move(read)));
    }
  }
  for (auto& [element, texture] : reading) {
    auto read = texture.get();
    auto picture = read ? std::make_shared<engine::Sprite>(read) : nullptr;
    // A null picture is cached too; otherwise a missing thumbnail would be tried again in each
    // update and hold up the ones after it.
    element->Show(pictures_[element->GetData()->uniqueId] = picture);
  }
}

void ChooseWorldState::OnWorldSelect(const std::string& id) {
  selectedId_ = id;
  for (const auto& element : elements_)
    element->Select(element->GetData() && element->GetData()->uniqueId == id);
  connector()->deleteButton->Owner().SetActive(id != Worlds().GetCurrentWorld().uniqueId);
}

void ChooseWorldState::ScrollTo(const WorldSelectElement& card) {
  auto* list = card.Owner().GetInParents<engine::ScrollView>();
  const engine::Rect window = list->Owner().Get<engine::Area>()->OnScreen(),
                     target = card.Owner().Get<engine::Area>()->OnScreen();
  // The range is the part of the content that doesn't fit in the window, and positions are
  // fractions of it. With content of 1000 and a window of 600 it is 400, so a card that sticks out
  // 100 below moves the position by -0.25.
  const float range = list->content->OnScreen().Size().y - window.Size().y;
  const float above = target.max.y - window.max.y, below = window.min.y - target.min.y;
  // If everything fits, the range is zero or less and must not be used as a divisor. A card that
  // is fully visible doesn't move the list.
  if (range <= 0 || (above <= 0 && below <= 0)) return;
  list->SetPosition(list->Position() + engine::vec2(0, (above > 0 ? above : -below) / range));
}

void ChooseWorldState::SelectNext(int offset) {
  const int worlds = int(elements_.size()) - 1;
  auto chosen = std::ranges::find_if(elements_, [this](const auto& element) {
    return element->GetData() && element->GetData()->uniqueId == selectedId_;
  });
  // The selection stops at the ends: with three worlds, going on from index 2 gives 3, which is
  // clamped to 2. The clamp needs at least one world, or its upper bound would be below zero.
  int next = std::clamp(int(chosen - elements_.begin()) + offset, 0, worlds - 1);
  OnWorldSelect(elements_[next]->GetData()->uniqueId);
  ScrollTo(*elements_[next]);
}

void ChooseWorldState::UpdateState() {
  PellmorScreen::UpdateState();
  ShowPictures(1);
  using engine::Key, engine::Input::Pressed;
  if (Pressed(Key::Right)) SelectNext(1);
  if (Pressed(Key::Left)) SelectNext(-1);
}

bool ChooseWorldState::CheckNumberOfFreeWorlds() {
  // The comparison is strict because one more world is to be added: with a limit of 3, two used
  // slots pass and three don't.
  return Worlds().GetNumberOfUsedSlots() < Settings().GetFreeWorlds();
}

void ChooseWorldState::OnWorldPlay() {
  // The world that is already current needs no question about saving, as it isn't being left.
  if (Worlds().CheckIfCurrentAndValid(selectedId_)) {
    Worlds().OnPlayWorld(selectedId_);
    return ReturnToPlay();
  }
  SaveWorldCheckState::AskBeforeLeaving(
      [id = selectedId_](bool save) { Worlds().ChangeWorld(id, save); });
}

void ChooseWorldState::OnWorldAdd() {
  SaveWorldCheckState::AskBeforeLeaving([](bool save) {
    auto creation = std::make_shared<WorldSelectType>();
    // Nothing is saved yet; the answer travels with the parameter to the naming screen, directly
    // or by way of MaxWorldsState.
    creation->saveRunningWorld = save;
    if (CheckNumberOfFreeWorlds())
      Screens().PushState<WorldNameSelectState>(creation);
    else
      Screens().PushState<MaxWorldsState>(creation);
  });
}

void ChooseWorldState::OnWorldDelete() {
  auto remove = [id = selectedId_] {
    // The world is deleted before the prompt closes, so that the rebuild in UnfreezeState no
    // longer finds it.
    Worlds().DeleteWorld(id);
    Screens().PopState();
  };
  Screens().PushState<SaveWorldCheckState>(std::make_shared<SaveWorldStartParameter>(
      Worlds().GetWorldById(selectedId_), false, remove, [] { Screens().PopState(); }));
}

void ChooseWorldState::OnWorldRename() {
  auto renaming = std::make_shared<WorldSelectType>();
  renaming->currentWorldId = selectedId_;
  Screens().PushState<WorldNameSelectState>(renaming);
}

void ChooseWorldState::OnReturn() {
  if (Worlds().CanReturnToGame())
    Screens().PopState();
  else
    Worlds().OnReturnToTitleScreen();
}

}  // namespace States
