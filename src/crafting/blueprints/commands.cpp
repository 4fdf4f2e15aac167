// What a walkthrough can do with plans of buildings.
#include "crafting/blueprints/blueprint_craftable_object.h"
#include "crafting/blueprints/blueprint_manager.h"
#include "engine/walkthrough/command.h"

namespace {
const engine::Command commands[] = {
    {"plan", "BLUEPRINT: the player chooses where it will stand",
     [](const engine::Words& words) -> std::string {
       BlueprintCraftableObject::Place(words[0], -1);
       return "";
     }},
    {"plans", "how many there are in the world; or: build, which lets all build themselves",
     [](const engine::Words& words) -> std::string {
       auto& plans = Common::Managers::Manager::Get<BlueprintManager>();
       if (words.Or(0, "") == "build")
         for (const auto& plan : plans.placedBlueprints()) plans.InstantFill(*plan);
       return std::to_string(plans.placedBlueprints().size());
     }},
};
}  // namespace
