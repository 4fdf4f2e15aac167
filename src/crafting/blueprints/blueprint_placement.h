#pragma once

#include <string>

/// Lets the player choose where the building will stand. `craftableId` is the thing that he has one
/// less of then, or -1. False, and he is told, if this game has no such blueprint.
bool PlaceBlueprint(const std::string& blueprintName, int craftableId);

/// "Cottage", in the player's language.
std::string BlueprintTitle(const std::string& blueprintName);
