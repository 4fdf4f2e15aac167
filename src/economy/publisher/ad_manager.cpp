#include "economy/publisher/ad_manager.h"

#include "economy/publisher/platform.h"
#include "engine/canvas/button.h"
#include "engine/core/loop.h"
#include "ports/advertising.h"

namespace {
bool Ask(bool (Tolvane::IPlatform::*request)()) {
  bool shown = false;
  engine::Guarded([&] { shown = (Tolvane::IPlatform::get().*request)(); }, "The publisher");
  return shown;
}

struct Publisher : Advertising {
  bool IsThere() override { return Ask(&Tolvane::IPlatform::ShowsAds); }
  bool ShowDue() override { return ADManager::ShowBlackAd(); }
} publisher;

enum class Ad { Black, White, Box };
DESCRIBE_ENUM(Ad, Black, White, Box)

/// For the views of a phone's edition: asks for an advertisement when the button beside it is
/// pressed, or, without a button, whenever it appears.
class ShowAD : public engine::Component {
 public:
  Ad kind = Ad::Black;
  DESCRIBE(ShowAD, engine::Component, kind)

  void OnStart() override {
    if (auto* button = Owner().Get<engine::Button>())
      button->clicked.Add(*this, [this] { Show(); });
  }
  void OnEnabled() override {
    if (!Owner().Get<engine::Button>()) Show();
  }

 private:
  void Show() const {
    if (kind == Ad::Black) ADManager::ShowBlackAd();
    if (kind == Ad::White) ADManager::ShowWhiteAd();
    if (kind == Ad::Box) ADManager::ShowBox();
  }
};
REGISTER_COMPONENT(ShowAD)
}  // namespace

bool ADManager::ShowBlackAd() {
  return AutoAdSettings::platform == AutoAdSettings::VIVO
             ? Ask(&Tolvane::IPlatform::ShowInterstitialAd2)
             : ShowWhiteAd();
}
bool ADManager::ShowWhiteAd() { return Ask(&Tolvane::IPlatform::ShowInterstitialAd); }
bool ADManager::ShowBox() { return Ask(&Tolvane::IPlatform::BaoXiang); }

void AutoAdSettings::Receiver(std::string_view message) {
  if (message == "SetPlatform Xm") platform = XiaoMi;
  if (message == "SetPlatform Vivo") platform = VIVO;
  if (message == "SetPlatform Oppo") platform = OPPO;
  if (message == "SetPlatform Hw") platform = HuaWei;
}
