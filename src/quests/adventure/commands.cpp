/*
 * Adds walkthrough commands that place the player before a named object and that read or change a
 * quest's state. Each gets its words and returns the text to report, which is empty when there is
 * nothing to tell.
 */
#include "engine/walkthrough/command.h"
#include "player/player.h"
#include "quests/adventure/adventure_quest_manager.h"

namespace {
using Common::Managers::Manager;
using QuestSystems::Adventure::EQuestState;

const engine::Command commands[] = {
    {"meet", "NAME: moves the player in front of that object, facing it",
     [](const engine::Words& words) -> std::string {
       const engine::Object* other = engine::FindObject(words[0]);
       Player* player = Player::get();
       if (!other || !player) throw std::runtime_error("there is no " + words[0]);
       const float yaw = engine::ToEuler(other->Rotation()).y;
       // Two units along the object's forward direction and one unit up. The half turn makes the
       // player look back at it: an object with yaw 90 gives the player yaw 270.
       player->SetDown(other->Position() + other->Forward() * 2.0f + engine::Up, yaw + 180);
       return "";
     }},
    {"wish", "ID [STATE]: tells or sets the state of that adventure quest",
     [](const engine::Words& words) -> std::string {
       auto* quest = Manager::Get<AdventureQuestManager>().GetQuest(int(words.Number(0)));
       if (!quest) return "none";
       if (words.Count() == 1) return std::string(engine::NameOf(quest->questState));
       // Compares the word with the enum's described names and assigns the state directly, without
       // checking requirements or granting a reward.
       for (const auto& [name, state] : NamedValues(EQuestState()))
         if (name == words[1]) quest->questState = state;
       return "";
     }}};
}  // namespace
