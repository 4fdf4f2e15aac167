#include "common/scene/misc.h"
#include "engine/core/object.h"
#include "framework/stats/crannock.h"

namespace Common::Connection {

/// A sample for trying out the data service: stores a batch of three linked rows each time its
/// object collides with something.
class Test : public engine::Component {
 public:
  DESCRIBE(Test, engine::Component)

  void OnContactBegin(const engine::Contact&) override {
    constexpr auto Schema = "mobile_test";
    Crannock client;
    auto rows = client.transaction();
    const auto family = rows.ensure(Schema, "os_family", {{"name", "Microsoft Windows"}});
    const auto os = rows.ensure(Schema, "os", {{"name", "Windows 8!"}, {"os_family_id", family}});
    rows.insert(Schema, "login_event",
                {{"player_id", 1337}, {"os_id", os}, {"ts", Utils::Misc::GetTimeStamp()}});
    rows.commit();
  }
};
REGISTER_COMPONENT(Test)

}  // namespace Common::Connection
