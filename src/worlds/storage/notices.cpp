/*
 * Builds the popups that tell the player about a failed save or a repaired saved game. Both
 * notices end in Show, which fills in the start parameter of the generic popup and pushes that
 * popup onto the state machine. ReportRepair is a routine: it waits for a suitable screen, then
 * uses WorldsOf to turn the store's outdated keys into the names of worlds.
 */
#include "worlds/storage/notices.h"

#include <algorithm>

#include "engine/core/loop.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "screens/play/play.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/title/title_state.h"
#include "worlds/storage/saved_world_manager.h"

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;

namespace {
using Popup = States::GenericPopupStateStartParameter;

void Show(const std::string& title, const std::string& message, bool offersToQuit = false) {
  const auto ok = Popup::Button("payment.OK", "OK");
  auto popup = std::make_shared<Popup>();
  // OK alone sits on the right. With the offer to quit, OK moves to the left and Quit takes its
  // place.
  popup->configureLeftButton = offersToQuit ? ok : Popup::NoButton();
  popup->configureRightButton =
      offersToQuit ? Popup::DestructiveButton("menu.quit", "Quit", engine::Loop::Quit) : ok;
  popup->configureTitle = Popup::Text("", title);
  popup->configureMessage = Popup::Text("", message);
  Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(popup);
}

/// Returns the names of the worlds that own any of these keys of the store, separated by commas.
std::string WorldsOf(const std::vector<std::string>& keys) {
  std::string names;
  for (const auto& world : Manager::Get<SavedWorldManager>().worlds()) {
    // The slash at the end keeps worlds apart whose ids begin alike: a key in the folder "a_10/"
    // doesn't count for the world "a_1".
    auto isOfWorld = [folder = world->GetPath() + "/"](const auto& key) {
      return key.starts_with(folder);
    };
    // A world is named once, however many of its keys are outdated.
    if (std::ranges::any_of(keys, isOfWorld)) names += (names.empty() ? "" : ", ") + world->name;
  }
  return names;
}
}  // namespace

void Notices::NotSaved(bool isLeaving) {
  Show(TranslationsManager::GetText("worlds.notsaved.title", "Not saved"),
       TranslationsManager::GetText(
           "worlds.notsaved",
           "There may be no room left on the disk. Nothing is lost as long as the game is open: "
           "make some room, then save again."),
       isLeaving);
}

engine::Routine Notices::ReportRepair() {
  auto& screens = Manager::Get<StateMachineManager>();
  // Looks again in each frame, because SavedWorldManager::Init starts this routine and neither
  // screen need be open by then.
  while (!screens.IsCurrentStateA<States::TitleState>() && !States::IsPlaying())
    co_await engine::NextFrame();
  const auto& repair = engine::Store::LastRepair();
  // Init has already put recovered worlds into the list, so they can be named too. If no listed
  // world owns an outdated key, this stays empty and the vaguer text below is chosen.
  std::string worlds = WorldsOf(repair.outdated);
  std::string result =
      repair.complete ? TranslationsManager::GetText("worlds.repaired.whole",
                                                     "It was put right, and nothing is missing.")
      : worlds.empty()
          ? TranslationsManager::GetText(
                "worlds.repaired.nearly",
                "It was put right as far as possible. What you did last may be missing.")
          : TranslationsManager::GetText(
                "worlds.repaired.worlds",
                "It was put right. What you did last may be missing in these worlds:") +
                " " + worlds;
  Show(TranslationsManager::GetText("worlds.repaired.title", "Saved game repaired"),
       TranslationsManager::GetText("worlds.repaired", "The file of your saved game was damaged.") +
           " " + result);
}
