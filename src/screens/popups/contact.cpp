#include "screens/popups/contact.h"

#include "engine/canvas/button.h"
#include "engine/device.h"
#include "framework/config/model_manager.h"
#include "screens/popups/support_state.h"

REGISTER_MODULE(ContactModule)

namespace States {

/// Leads to the letter to the makers. It is there if they have an address.
class SupportButton : public engine::Component {
 public:
  DESCRIBE(SupportButton, engine::Component)
  void OnCreated() override {
    Owner().SetActive(SupportState::CanSend());
    Owner().Get<engine::Button>()->clicked.Add(*this, [] {
      using namespace Common::Managers;
      Manager::Get<StateMachineManager>().PushState<SupportState>();
    });
  }
};
REGISTER_COMPONENT(SupportButton)

/// Shows the page about the player's data, if there is one.
class PrivacyPolicyButton : public engine::Component {
 public:
  DESCRIBE(PrivacyPolicyButton, engine::Component)
  void OnCreated() override {
    const std::string page = Gameplay::ModelManager::Of<ContactModule>().GetPrivacyPolicy();
    Owner().SetActive(!page.empty());
    Owner().Get<engine::Button>()->clicked.Add(*this, [page] { engine::Device::OpenLink(page); });
  }
};
REGISTER_COMPONENT(PrivacyPolicyButton)

}  // namespace States
