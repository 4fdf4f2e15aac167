#include "screens/popups/contact.h"

#include "engine/canvas/button.h"
#include "engine/device.h"
#include "framework/config/model_manager.h"
#include "screens/popups/support_state.h"

REGISTER_MODULE(ContactModule)

namespace States {

/// Makes the button on its object open the contact form. Hides the button if the settings contain
/// no support address.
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

/// Makes the button on its object open the web page with the privacy policy. Hides the button if
/// the settings contain no such page.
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
