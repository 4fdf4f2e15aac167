/*
 * Tests how ManagersContainer finds the managers below it, initialises them in tree order and
 * makes them available through Manager::Get. The small services defined here write their type
 * names to a shared string when initialised, so its content shows both which ones ran and in which
 * order. The fixture empties that string before each test and builds the tree while its root is
 * inactive; activating the root starts the initialisation.
 */
#include "engine/core/scene.h"
#include "engine/store/store.h"
#include "framework/devtools/developer_mode.h"
#include "framework/managers/managers_container.h"
#include "tests/engine/fixture.h"

namespace {
using namespace Common::Managers;
using engine::Object;
using engine::Type;

std::string initialised;

class Service : public Manager {
 public:
  DESCRIBE(Service, Manager)
  void Init() override { initialised += GetType().shortName + " "; }
};
class Cheap : public Service {
 public:
  DESCRIBE(Cheap, Service)
};
// Depends on the base type Service, so any service derived from it that was initialised earlier
// meets the need.
class Needy : public Service {
 public:
  DESCRIBE(Needy, Service)
  std::vector<const Type*> GetDependencies() override { return {&Type::Of<Service>()}; }
};
class Broken : public Service {
 public:
  DESCRIBE(Broken, Service)
  void Init() override { throw std::runtime_error("no luck"); }
};

// Looks up a manager as soon as it is created, possibly before the container has collected any.
class Early : public engine::Component {
 public:
  DESCRIBE(Early, engine::Component)
  void OnCreated() override { Manager::Get<Cheap>(); }
};

struct Managers : EngineTest {
  Managers() {
    initialised.clear();
    box.SetActive(false);  // so that all services exist before the first is initialised
  }
  template <class... T>
  void Start() {
    (engine::CreateObject("service", &box).Add<T>(), ...);
    box.Add<ManagersContainer>();
    box.SetActive(true);
  }
  Object& box = engine::CreateObject("box");
};

TEST_F(Managers, AreInitialisedInTheOrderOfTheObjectTree) {
  // Broken throws and is logged, but Needy behind it is still initialised, because Cheap already
  // serves as its Service.
  Start<Cheap, Broken, Needy>();
  EXPECT_EQ(initialised, "Cheap Needy ");
  EXPECT_NE(log.find("Error while initializing Broken:\nno luck"), std::string::npos);
  EXPECT_EQ(engine::Store::GetInt("playerSessionNo"), 1);
  EXPECT_EQ(&Manager::Get<Service>(), Manager::Get<Service>().Owner().Get<Cheap>())
      << "the first of a derived class answers for its base";
  EXPECT_TRUE(Manager::Contains<Needy>());
}

TEST_F(Managers, InitialisationStopsIfARequiredManagerIsntInitialised) {
  Start<Needy, Cheap>();
  // Needy comes before the Cheap it depends on. Nothing is initialised, not even Cheap, since the
  // failed requirement ends the whole run.
  EXPECT_EQ(initialised, "");
  EXPECT_NE(log.find("needs manager (anonymous namespace).Service to be initialized first!"),
            std::string::npos);
}

TEST_F(Managers, CanBeLookedUpBeforeTheirContainerIsCreated) {
  engine::CreateObject("service", &box).Add<Cheap>();
  box.Add<ManagersContainer>();
  // The first look-up comes from a component that is created before the container.
  engine::CreateObject("early", &box).Add<Early>();
  // Child 1 is the early object; it moves ahead of the service.
  box.Child(1).SetSiblingIndex(0);
  box.SetActive(true);
  // A single entry shows that the early look-up doesn't lead to a second initialisation.
  EXPECT_EQ(initialised, "Cheap ");
}

TEST_F(Managers, TwoManagersOfTheSameTypeAreAnError) {
  Start<Cheap, Cheap>();
  EXPECT_NE(log.find("Duplicated manager type in managers tree! --> (anonymous namespace).Cheap"),
            std::string::npos);
}

TEST_F(Managers, GettingAMissingManagerThrows) {
  Start<Cheap>();
  EXPECT_FALSE(Manager::Contains<Needy>());
  EXPECT_THROW(Manager::Get<Needy>(), UndefinedManagerException);
}

TEST_F(Managers, ASecondManagersContainerIsIgnoredWithAWarning) {
  Start<Cheap>();
  engine::CreateObject("second").Add<ManagersContainer>();
  Frame();
  EXPECT_EQ(initialised, "Cheap ");
  EXPECT_TRUE(DeveloperWarning::get()->duplicatedManagersContainer);
}

}  // namespace
