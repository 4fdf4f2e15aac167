#include "player/inventory/player_items.h"

#include "crafting/catalogue.h"

PlayerItems PlayerItems::LoadFromPlayerPrefs() { return {}; }
int PlayerItems::GetCraftableCountByBlock(std::uint16_t) const { return 0; }
void PlayerItems::UseCraftableBlock(std::uint16_t, int) {}
bool PlayerItems::IsBlockUnlocked(std::uint16_t) const { return true; }
