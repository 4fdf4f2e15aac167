// What a walkthrough can do with plans of buildings.
#include "crafting/blueprints/blueprint_craftable_object.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "engine/walkthrough/command.h"

namespace {
BlueprintManager& Plans() { return Common::Managers::Manager::Get<BlueprintManager>(); }

const engine::Command commands[] = {
    {"plan", "BLUEPRINT: the player chooses where it will stand",
     [](const engine::Words& words) -> std::string {
       BlueprintCraftableObject::Place(words[0], -1);
       return "";
     }},
    {"plans", "how many there are in the world; or: build, which lets all build themselves",
     [](const engine::Words& words) -> std::string {
       if (words.Or(0, "") == "build")
         for (const auto& plan : Plans().placedBlueprints()) Plans().InstantFill(*plan);
       return std::to_string(Plans().placedBlueprints().size());
     }},
};
}  // namespace
