/*
 * Offers the landscapes, which are templates with a Landscape component, and puts a chosen one
 * into the world. All and Draw hand out keys; Apply takes such a key, loads its template and
 * replaces the engine's terrain generator and city manager with copies of the template's.
 */
#include "voxel/terrain/landscape.h"

#include <algorithm>

#include "common/core/copy_components.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "framework/config/translations_manager.h"
#include "voxel/terrain/city_manager.h"
#include "voxel/terrain/growth.h"
#include "voxel/terrain/terrain_generator.h"

namespace Dunmarl {

using engine::Template;

REGISTER_COMPONENT(Landscape)

namespace {
const std::string Folder = "terrain/";

std::vector<std::shared_ptr<Template>> Templates() {
  auto templates = engine::LoadAll<Template>("terrain");
  std::erase_if(templates, [](const auto& land) { return !land->template Get<Landscape>(); });
  // Draw picks by position in this list, so a changed order changes what a seed gives.
  std::ranges::stable_sort(templates, {},
                           [](const auto& land) { return land->template Get<Landscape>()->order; });
  return templates;
}
std::string KeyOf(const Template& land) { return land.path.substr(land.path.rfind('/') + 1); }

template <class ComponentType>
void Replace(const Template& land, engine::Object& engine) {
  // The old component goes even if the template has none to replace it.
  engine::Destroy(engine.Get<ComponentType>());
  if (const ComponentType* original = land.Get<ComponentType>())
    Common::Utils::CopyComponents::CopyFields(*original, engine.Add(original->GetType()));
}
}  // namespace

std::vector<Landscape::Choice> Landscape::All() {
  std::vector<Choice> all;
  for (const auto& land : Templates()) {
    const std::string key = KeyOf(*land);
    all.push_back({key, Common::Managers::TranslationsManager::GetText(
                            "landscapes." + key, land->Get<Landscape>()->title)});
  }
  return all;
}

std::string Landscape::Draw(int seed, const std::string& but) {
  auto templates = Templates();
  std::erase_if(templates, [&](const auto& land) {
    return !land->template Get<Landscape>()->isDrawn || KeyOf(*land) == but;
  });
  // If nothing is left to draw, the key is empty, and Apply then changes nothing.
  return templates.empty() ? "" : KeyOf(*templates[PositionHash(seed, 0, 0, 0) % templates.size()]);
}

void Landscape::Apply(const std::string& key, engine::Object& engine) {
  if (key.empty()) return;
  auto land = engine::Load<Template>(Folder + key);
  // This check comes before the first Replace, so a failed load leaves the engine's components as
  // they were.
  if (!land || !land->Get<TerrainGenerator>())
    return engine::Log::Error("There is no landscape \"", key, "\": the world has the usual one");
  Replace<TerrainGenerator>(*land, engine);
  Replace<CityManager>(*land, engine);
}

}  // namespace Dunmarl
