#include "common/core/calendar.h"
#include "engine/animation/animator.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "gifts/daily_chest_manager.h"
#include "gifts/gift_flight.h"
#include "gifts/new_player.h"
#include "screens/play/hud_element.h"

namespace {
using namespace Common::Managers;

/// The button of the free chest, on the title screen and in play. The chest fills up during its
/// cooldown; a press opens it once it is full.
class DailyChestUI : public States::HudElement {
 public:
  // The coloured pictures of the chest's front and lid. They become visible bit by bit while the
  // player waits for the next free chest.
  engine::Ref<engine::Image> front, lid;
  engine::Ref<engine::Text> timerText;
  engine::Ref<engine::Text> animatedText;  // the number of coins that the chest gave
  // The button appears this many seconds before the chest can be opened. If this is 0, it is always
  // shown.
  int ahead = 0;
  DESCRIBE(DailyChestUI, HudElement, front, lid, timerText, animatedText, ahead)
  REQUIRED(front, lid, timerText, animatedText)

  bool Wanted() const override {
    if (!Manager::Contains<DailyChestManager>() ||
        !Gameplay::ModelManager::Of<DailyChestSettingsModule>().IsEnabled() || IsNewPlayer())
      return false;
    return ahead == 0 || engine::Clock::SinceStart() < openUntil_ ||
           Chest().UpdateSecondsToWait() < ahead;
  }

  void OnStart() override {
    Owner().Get<engine::Button>()->clicked.Add(*this, [this] { OnOpen(); });
    if (!Wanted()) return Owner().SetActive(false);
    OnGui();
  }

  void OnGui() override {
    const auto wait = Chest().UpdateSecondsToWait();
    const auto cooldown =
        Gameplay::ModelManager::Of<DailyChestSettingsModule>().GetTimeToNextChest();
    if (engine::Clock::SinceStart() >= openUntil_)
      front->fillAmount = lid->fillAmount =
          engine::Clamp01(1 - static_cast<float>(wait) / static_cast<float>(std::max(cooldown, 1)));
    Owner().GetInChildren<engine::Animator>()->SetBool("full", wait == 0);
    using Translations = TranslationsManager;
    timerText->text = wait == 0 ? Translations::GetText("dailychest.freechest", "Free chest!")
                                : Translations::GetText("dailychest.timer", "Free chest in") +
                                      ": " + HoursMinutesAndSeconds(wait);
  }

 private:
  static DailyChestManager& Chest() { return Manager::Get<DailyChestManager>(); }

  void OnOpen() {
    // After a press, the button shows the open chest for this many seconds.
    constexpr double OpenTime = 2;
    if (!Chest().IsChestReadyToOpen()) return;
    // The title screen hides its coin counter until the chest is opened.
    if (engine::Object* coins = Owner().Parent()->Find("coins")) coins->SetActive(true);
    Chest().TryOpenChest();
    openUntil_ = engine::Clock::SinceStart() + OpenTime;
    animatedText->text = "+" + std::to_string(Chest().GetLastReward());
    Owner().GetInChildren<engine::Animator>()->SetTrigger("Open");
    Gameplay::Audio::MixersManager::Play("chest_open");
    const Gift coin{engine::Load<engine::Sprite>("widgets/icons/coin"), Gift::Purse};
    ShowGifts(Gifts(5, coin), *Owner().Get<engine::Area>());
  }

  double openUntil_ = 0;  // the chest is shown open until this time of Clock::SinceStart
};
REGISTER_COMPONENT(DailyChestUI)
}  // namespace
