/*
 * Turns incoming experience into levels and announces them. When the experience reaches needed_,
 * IncreaseLevel spends it level by level, informs quests, statistics and the callback, and starts
 * the delayed notice. needed_ follows from level_ and the settings, so it isn't stored, and each
 * change of level_ must be followed by UpdateNeededExperience. Level and experience stay in memory
 * until Save writes them.
 */
#include "player/progress/progress_manager.h"

#include "engine/animation/animator.h"
#include "engine/canvas/layout.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/devtools/developer_mode.h"
#include "framework/managers/canvas_manager.h"
#include "framework/stats/stats_manager.h"
#include "player/progress/level_up_notification.h"
#include "player/progress/progress_module.h"
#include "ports/quests.h"

REGISTER_COMPONENT(ProgressManager)

using Common::Managers::GameCallbacksManager;
using Common::Managers::ProgressModule;
using Common::Managers::StatsManager;
using Gameplay::ModelManager;
namespace Store = engine::Store;

namespace {
constexpr const char *LevelKey = "player.level", *ExperienceKey = "player.experience";
}

std::vector<const engine::Type*> ProgressManager::GetDependencies() {
  return {&engine::Type::Of<ModelManager>(), &engine::Type::Of<GameCallbacksManager>()};
}

void ProgressManager::Init() {
  Load();
  // Load has just computed the need, but a downloaded model can change the settings behind it. The
  // update alone raises no level: experience that now suffices is spent at the next
  // IncreaseExperience.
  ModelManager::Of<ProgressModule>().onModelDownloaded.Add(*this,
                                                           [this] { UpdateNeededExperience(); });
  Get<GameCallbacksManager>().RegisterListener(*this);
}

void ProgressManager::UpdateNeededExperience() {
  const auto& settings = ModelManager::Of<ProgressModule>();
  // Level 1 needs just the base. With a base of 300, level 3 needs 300 * 1.15^2 = 396.75, cut to
  // 396, or 300 + 50 * 2 = 400 with an additive of 50.
  auto before = static_cast<float>(level_ - 1),
       base = static_cast<float>(settings.GetExperienceBase());
  float needed = settings.GetUseAdditive()
                     ? base + static_cast<float>(settings.GetExperienceAdditive()) * before
                     : std::pow(settings.GetExperienceMultiplier(), before) * base;
  // The lower bound lets each pass of the loop in IncreaseLevel use up experience, so that it
  // ends. The upper bound keeps the value within the range of int.
  needed_ = static_cast<int>(std::clamp(needed, 1.0f, 1e9f));
}

void ProgressManager::IncreaseExperience(int amount) {
  experience_ += amount;
  if (experience_ >= needed_) IncreaseLevel();
}

void ProgressManager::IncreaseLevel() {
  int gained = 0;
  do {
    ++level_;
    ++gained;
    // With 320 of 300, 20 carries over; a level granted at 250 of 300 leaves 0 instead of -50.
    experience_ = std::max(experience_ - needed_, 0);
    UpdateNeededExperience();
  } while (experience_ >= needed_);

  // Runs once per level gained, but only after the loop, so a callback that reads level,
  // experience and need finds them settled.
  for (; gained > 0; --gained) {
    Quests::get().IncreaseQuestOfType(QuestType::GetXLevel, 1);
    if (Contains<StatsManager>()) Get<StatsManager>().LevelUp(level_);
    if (onLevelUpCallbacks) onLevelUpCallbacks();
  }
  HideLevelUpNotificationImmediately();
  // Drops a notice that is still waiting out its delay, so that quick successive levels end in a
  // single one.
  StopRoutines();
  StartRoutine(ShowNotice());
}

engine::Routine ProgressManager::ShowNotice() {
  co_await engine::Seconds(0.2);
  // The notice is created at the first level-up and reused later. Without a template, levels rise
  // silently.
  if (!notice_ && levelUpTemplate) {
    auto& canvas = Get<Common::Managers::CanvasManager>().canvas();
    notice_ = engine::Instantiate(*levelUpTemplate, &canvas.Owner())
                  .GetInChildren<TopNotification>(engine::Search::All);
    if (auto* levelUp = dynamic_cast<LevelUpNotification*>(notice_.Get()))
      levelUp->categoryToOpen = categoryToOpenOnNotificationClick;
  }
  if (notice_) notice_->Show(std::make_shared<TopNotification::ShowInformation>("", 1.5f, true));
}

void ProgressManager::HideLevelUpNotificationImmediately() {
  if (notice_) notice_->HideImmediately();
}

void ProgressManager::ResetProgress() {
  level_ = 1;
  experience_ = 0;
  UpdateNeededExperience();
  Save();
}

void ProgressManager::Save() {
  Store::Set(LevelKey, level_);
  Store::Set(ExperienceKey, experience_);
}

void ProgressManager::Load() {
  level_ = Store::GetInt(LevelKey, 1);
  experience_ = Store::GetInt(ExperienceKey, 0);
  UpdateNeededExperience();
}

void ProgressManager::OnFrame() {
  auto* developer = Common::Managers::DeveloperModeBehaviour::get();
  if (!developer || !developer->isDeveloper()) return;
  if (engine::Input::Pressed(engine::Key::Digit1)) IncreaseExperience(2);
  if (engine::Input::Pressed(engine::Key::Digit2)) IncreaseExperience(200);
}

void ProgressManager::OnPause(bool paused) {
  if (paused) Save();
}
