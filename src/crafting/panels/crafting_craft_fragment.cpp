/*
 * Runs the panel of a single recipe: it shows the costs, sets the buttons to match the recipe's
 * status, and crafts, upgrades or uses the item on a click. `OnCreated` wires the buttons once,
 * `Init` fills the panel for a recipe, and `Craft` refreshes it after a success. The colours are
 * only a hint, so the click handlers check the conditions again. Spending the materials is left to
 * the tab's `onCraft`.
 */
#include "crafting/panels/crafting_craft_fragment.h"

#include "crafting/crafting_manager.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "ports/quests.h"
#include "ports/survival.h"
#include "screens/popups/toast_manager.h"
#include "screens/widgets/color_controller.h"
#include "sky/sun_controller.h"

REGISTER_COMPONENT(CraftingCraftFragment)

using Color = ColorManager::ColorCategory;
using Common::Managers::Manager, Common::Managers::TranslationsManager;
using Kind = Craftable::type;

namespace {
int Owned(const Craftable& recipe) {
  return PlayerData::get().playerItems.GetCraftableCount(recipe.id);
}

/// Returns why the player can't equip a weapon between two fights. Some fights are by day.
std::string WhyUnarmed() {
  const std::string day = TranslationsManager::GetText("crafting.noweaponsduringday",
                                                       "Cannot equip weapons during the day.");
  const std::string wait = Survival::get().NextFight();
  // At night the reason is just the text about the next fight. By day the general rule comes
  // first, with that text below it if there is one.
  return wait.empty() ? day : SunController::IsNightNow() ? wait : day + "\n" + wait;
}

/// Returns why the player can't use an item of that recipe now, or an empty text if he can.
std::string WhyUnusable(const Craftable& recipe) {
  const bool isFight = Survival::get().nightActivated();
  // Owning none is reported first, whatever the time. After that, weapons need a running fight,
  // while blocks and creatures need its end.
  if (Owned(recipe) < 1) return TranslationsManager::GetText("crafting.no.Items", "No items");
  if (recipe.craftableType == Kind::Weapon && !isFight) return WhyUnarmed();
  if ((recipe.craftableType == Kind::Block || recipe.craftableType == Kind::Mob) && isFight)
    return TranslationsManager::GetText("crafting.after.fight", "Wait until the fight is over.");
  return "";
}

void SetColor(const engine::Button& button, Color color) {
  // The button's object must have a `ColorController`.
  button.Owner().Get<ColorController>()->SetCategory(color);
}
}  // namespace

void CraftingCraftFragment::OnCreated() {
  RecipePanel::OnCreated();
  // The handlers read `craftable()` when clicked, so they need no new wiring when another recipe
  // is shown.
  craftButton->clicked.Add(*this, [this] { Craft(); });
  useButton->clicked.Add(*this, [this] { OnUseButton(); });
  upgradeButton->clicked.Add(*this, [this] { OnUpgradeButton(); });
  getResourcesButton->clicked.Add(*this, [this] { tab().GetResources(); });
}

void CraftingCraftFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  // The base takes the parameter first; the two calls below rely on `craftable()`.
  RecipePanel::Init(std::move(parameter));
  ShowNeeded();
  CheckButtonsState();
}

void CraftingCraftFragment::ShowNeeded() {
  needed_.Show(craftable(), *resourceElementTemplate, *resourcesParent);
}

void CraftingCraftFragment::CheckButtonsState() {
  const bool isUpgrade = craftable().craftableType == Kind::Upgradeable;
  craftButton->Owner().SetActive(!isUpgrade);
  useButton->Owner().SetActive(!isUpgrade);
  upgradeButton->Owner().SetActive(isUpgrade);
  const CraftableStatus status = craftable().status();
  // NoResources also covers missing craftables, so the button can appear when only those are
  // lacking.
  getResourcesButton->Owner().SetActive(tab().enableResourcesForAd() &&
                                        status == CraftableStatus::NoResources);

  // The status alone isn't enough: a weapon that can be owned once still reports Craftable when
  // the player has it, and `MayHaveMore` rules it out.
  const bool possible = status == CraftableStatus::Craftable && craftable().MayHaveMore();
  SetColor(*craftButton, possible ? Color::FONT_COLOR_GREEN : Color::THIRD_COLOR);
  SetColor(*upgradeButton, possible ? Color::FONT_COLOR_GREEN : Color::THIRD_COLOR);
  SetColor(*useButton, WhyUnusable(craftable()).empty() ? Color::MAIN_COLOR : Color::THIRD_COLOR);
}

bool CraftingCraftFragment::Craft() {
  // The limit is tested before `onCraft`, so a refused item never reaches the tab. A false result
  // leaves the panel as it is.
  if (!craftable().MayHaveMore() || !tab().onCraft(craftable())) return false;
  ShowCraftable();
  ShowNeeded();
  CheckButtonsState();
  gigantBlock->Owner().Get<engine::Animator>()->SetTrigger("Bump");
  return true;
}

void CraftingCraftFragment::OnUpgradeButton() {
  if (!Craft()) return;
  // The last step has no successor, so the lookup gives null and the tab opens the same recipe
  // again.
  Craftable* next = Manager::Get<CraftingManager>().GetCraftable(craftable().upgradeId);
  tab().Open(next ? *next : craftable());
}

void CraftingCraftFragment::OnUseButton() {
  // Any reason ends the click here, so the cases below can count on an owned item that is allowed
  // at this moment.
  if (const std::string reason = WhyUnusable(craftable()); !reason.empty())
    return Manager::Get<ToastManager>().ShowToast(reason, 3);
  switch (craftable().craftableType) {
    case Kind::Custom:
      if (auto* item = craftable().CustomItem()) item->OnUseAction(craftable().id);
      break;
    case Kind::Weapon:
      Survival::get().EquipWeaponWithId(craftable().weaponId);
      tab().Close();
      break;
    // Blocks and creatures end up here and are handed to the tab as the selected block.
    default:
      tab().OnBlockSelected(craftable());
  }
}
