/*
 * Connects the option sliders with GlobalSettings. Init fills each slider from the current
 * settings and ties its caption to it; Destroy writes most of the values back when the panel goes
 * away, but applies none of them. Volume is the exception, as it takes effect while the slider
 * moves. The save button works independently of this and reports the result to the player.
 */
#include "options/settings_fragment.h"

#include "engine/core/log.h"
#include "framework/config/translations_manager.h"
#include "options/global_settings.h"
#include "screens/pause/pause_state.h"
#include "screens/popups/generic_popup_state.h"
#include "worlds/storage/notices.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

REGISTER_COMPONENT(SettingsFragment)

using Common::Managers::Manager;
using Common::Managers::TranslationsManager;

namespace {
std::string Number(float value) { return engine::Join(value); }
std::string TimeOfDay(float value) {
  // The key "dawn" for the evening is an old mistake, but the translations use it.
  static constexpr std::pair<const char*, const char*> names[] = {
      {"morning", "morning"}, {"midday", "midday"}, {"dawn", "evening"}, {"night", "night"}};
  // The slider's value is the index, so it must stay within 0..3, in the order of
  // GlobalSettings::TimeOfDay.
  const auto& [key, english] = names[static_cast<int>(value)];
  return TranslationsManager::GetText(std::string("settings.time.") + key, english);
}
std::string Quality(float value) {
  static constexpr const char* names[] = {"low", "normal", "high"};
  std::string name = names[static_cast<int>(value)];
  // The English name serves both as the end of the translation key and as the default text.
  return TranslationsManager::GetText("settings.quality." + name, name);
}

/// Sets a slider's value and makes the caption show it.
void Bind(engine::Slider& slider, TranslateText& caption, float value,
          std::string (*print)(float)) {
  slider.Set(value);
  // The visitor reads the slider each time it runs, so a caption such as "Volume: {x}" becomes
  // "Volume: 70" and follows later changes. It holds a reference, so the slider must live as long
  // as the caption uses it. Both placeholders are three characters long, hence the 3 in replace.
  caption.AddVisitor([&slider, print](std::string text) {
    for (const char* placeholder : {"{x}", "{X}"})
      if (auto at = text.find(placeholder); at != text.npos)
        text.replace(at, 3, print(slider.value));
    return text;
  });
  slider.changed.Add(caption, [&caption](float) { caption.ForceRefresh(); });
}

/// Returns the world's present time of day. The stored option is only the time that the player
/// chose last.
GlobalSettings::TimeOfDay TimeNow() {
  engine::Object* sun = engine::FindTagged("Sun");
  auto* clock = sun ? sun->Get<SunClock>() : nullptr;
  return clock ? clock->GetTimeOfDay() : GlobalSettings::timeOfDay();
}
}  // namespace

void SettingsFragment::Init(std::shared_ptr<FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  // `parameter` has been moved from by now, so the start values come from startParameter. Without
  // a pause parameter, both the time panel and the save button are hidden.
  const auto& menu = startParameter->pauseStartParameter;
  timePanelGO->SetActive(menu && menu->allowTimeChange);
  saveButton->Owner().SetActive(menu && menu->canSave);
  saveButton->clicked.Add(*this, [this] { OnSaveWorld(); });
  Bind(*fovSlider, *fovText, GlobalSettings::fovLevel(), Number);
  Bind(*timeOfDaySlider, *timeOfDayText, static_cast<float>(TimeNow()), TimeOfDay);
  Bind(*qualitySlider, *qualityText, GlobalSettings::qualityLevel(), Quality);
  Bind(*viewDistanceSlider, *viewDistanceText, GlobalSettings::viewDistance(), Number);
  Bind(*sensitivitySlider, *sensitivityText, GlobalSettings::sensitivity(), Number);
  Bind(*volumeSlider, *volumeText, static_cast<float>(GlobalSettings::volume()), Number);
  // Stores and applies the volume at each change, so that the player hears it at once. Destroy
  // therefore leaves it out.
  volumeSlider->changed.Add(
      *this, [](float percent) { GlobalSettings::SetVolume(static_cast<int>(percent)); });
  // Read back from the slider, so that Destroy compares two slider values even if Set has adjusted
  // the number. Storing an unchanged step would shift the clock to that step's fixed time, for
  // example to exactly 0.5 for midday.
  timeAtStart_ = timeOfDaySlider->value;
}

void SettingsFragment::Destroy() {
  GlobalSettings::SetFovLevel(static_cast<int>(fovSlider->value));
  GlobalSettings::SetQualityLevel(static_cast<int>(qualitySlider->value));
  GlobalSettings::SetViewDistance(static_cast<int>(viewDistanceSlider->value));
  GlobalSettings::SetSensitivity(sensitivitySlider->value);
  // The sun only moves if the player has changed the time.
  if (!timePanelGO->ActiveSelf() || timeOfDaySlider->value == timeAtStart_) return;
  // Both calls are needed: the first stores the choice, and the second makes the next LoadSettings
  // act on it.
  GlobalSettings::SetTimeOfDay(static_cast<GlobalSettings::TimeOfDay>(timeOfDaySlider->value));
  GlobalSettings::SetTimeOfDayDirty();
}

void SettingsFragment::OnSaveWorld() {
  using Popup = GenericPopupStateStartParameter;
  // A failed save ends here with a notice; the popup below appears only after a successful one.
  if (!Manager::Get<SavedWorldManager>().SaveWorldAndData()) return Notices::NotSaved();
  auto message = std::make_shared<Popup>();
  message->configureLeftButton = Popup::NoButton();
  message->configureRightButton = Popup::Button("rateus.ok", "OK");
  message->configureMessage = Popup::Text("menu.savedworld", "World saved");
  Manager::Get<Common::Managers::StateMachineManager>().PushState<GenericPopupState>(message);
}

}  // namespace States
