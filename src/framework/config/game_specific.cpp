/*
 * Adapts objects and settings to the running variant of the game. The two components do their work
 * once, in OnCreated, and compare their entries with ConnectionInfoManager's `gameName`, so that
 * name has to be set before they are created. The variant's settings and the build information
 * come from resources instead and are read on request.
 */
#include "framework/config/game_specific.h"

#include <algorithm>

#include "common/core/json.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/core/log.h"
#include "framework/managers/connection_info_manager.h"

using Common::Managers::ConnectionInfoManager;
using Common::Managers::Manager;

REGISTER_COMPONENT(GameSpecificColorChanger)
REGISTER_COMPONENT(GameSpecificObjectChanger)

void GameSpecificColorChanger::OnCreated() {
  UpdateColor();
  engine::Destroy(this);
}

void GameSpecificColorChanger::UpdateColor() {
  const std::string& game = Manager::Get<ConnectionInfoManager>().gameName;
  if (game.empty()) return;
  auto* image = Owner().Get<engine::Image>();
  auto* text = Owner().Get<engine::Text>();
  if (!image && !text)
    return engine::Log::Error("\"", Owner().Name(), "\" has no target component to colour");
  for (const auto& entry : gameSpecificColors) {
    if (entry.gameName != game) continue;
    // An entry for a component that the object lacks is passed over.
    if (entry.target == TargetType::Image && image) image->color = entry.color;
    if (entry.target == TargetType::Text && text) text->color = entry.color;
  }
}

void GameSpecificObjectChanger::OnCreated() {
  auto isFor = [](const ObjectConfiguration& configuration, const std::string& game) {
    return std::ranges::count(configuration.gameNames, game) > 0;
  };
  const std::string& game = Manager::Get<ConnectionInfoManager>().gameName;
  bool found = false;
  for (auto& configuration : configurations) {
    bool fits = isFor(configuration, game);
    // If an object is listed in several entries, the last of them decides whether it is shown.
    if (configuration.obj) configuration.obj->SetActive(fits);
    // A fitting entry counts even if its `obj` is null, and then the "common" fallback isn't used.
    found |= fits;
  }
  if (found) return;
  auto common = std::ranges::find_if(configurations, [&](auto& c) { return isFor(c, "common"); });
  // The loop above has hidden this object along with the others, so it has to be switched on
  // again.
  if (common != configurations.end() && common->obj) common->obj->SetActive(true);
}

Common::Model::Settings TarskFiles::GetSettingsForGame(std::string_view game) {
  using Common::Model::Settings;
  using Records = Common::Utils::OrderedMap<std::string, Settings::SerializableSettings>;
  auto text = engine::LoadText("RuntimeTarskData");
  // A missing resource, text that can't be deserialized and an unlisted variant all lead to empty
  // settings, so callers can't tell them apart.
  if (!text) return {};
  auto records = Common::Utils::JSONHelper::Deserialize<Records>(*text);
  if (!records || !records->contains(game)) return {};
  return Settings::FromSerializableSettings(records->at(game));
}

std::shared_ptr<RuntimePlayerSettings> RuntimePlayerSettings::get() {
  auto asset = engine::Load<RuntimePlayerSettings>("RuntimePlayerSettings");
  if (!asset) engine::Log::Error("There's no RuntimePlayerSettings asset in Resources!");
  return asset;
}
