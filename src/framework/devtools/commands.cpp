/*
 * Registers a command that calls DeveloperOn on the DeveloperModeBehaviour instance and answers
 * with an empty string.
 */
#include "engine/walkthrough/command.h"
#include "framework/devtools/developer_mode.h"

static const engine::Command developer(
    "developer", "switches the developer mode on, which adds the developers' panel to the menu",
    [](const engine::Words&) {
      Common::Managers::DeveloperModeBehaviour::get()->DeveloperOn();
      return "";
    });
