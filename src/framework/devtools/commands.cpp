#include "engine/walkthrough/command.h"
#include "framework/devtools/developer_mode.h"

static const engine::Command developer(
    "developer", "switches the developer mode on: the menu has the developers' panel, too",
    [](const engine::Words&) {
      Common::Managers::DeveloperModeBehaviour::get()->DeveloperOn();
      return "";
    });
