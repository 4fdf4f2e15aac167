// Tests of taps on the kitchen, and of the marks that are drawn over it.
#include "cooking/kitchen_marks.h"
#include "engine/canvas/area.h"
#include "engine/canvas/canvas.h"
#include "engine/input/devices.h"
#include "tests/cooking/cook.h"

namespace {

using namespace Cooking;

// Touches the screen where a device is seen, and checks both what the worker does and which marks
// appear on the canvas. The base fixture loads the kitchen first, then the marks are created under
// a canvas of their own. Marks are counted by type among the children of the marks object.
struct KitchenTaps : KitchenTest {
  KitchenTaps() {
    auto& canvas = engine::CreateObject("canvas");
    canvas.Add<engine::Canvas>();
    marks = engine::Instantiate("cooking/marks/marks", &canvas)->Get<KitchenMarks>();
    Frame();
  }
  // Aims half a unit above the device's origin. It runs exactly one frame, with the finger down,
  // so what follows sees the result of that same frame.
  void Press(const Device& device) {
    const auto position = device.Owner().Position() + engine::Up * 0.5f;
    engine::Devices::Touch(1, engine::vec2(kitchen().mainCam->ToScreen(position)));
    Frame();
    engine::Devices::Lift(1);
  }
  template <class T>
  int Shown() {
    return static_cast<int>(marks->Owner().GetAllInChildren<T>().size());
  }
  KitchenMarks* marks = nullptr;
};

TEST_F(KitchenTaps, TapStartsTheWorkerAndShowsAMarkInTheSameFrame) {
  Press(Find("tomato"));
  EXPECT_TRUE(kitchen().worker->busy());
  EXPECT_EQ(Shown<QueueMark>(), 1);
  Pass(5);
  EXPECT_EQ(kitchen().worker->heldProducts().size(), 1u);
  EXPECT_EQ(Shown<QueueMark>(), 0);
}

TEST_F(KitchenTaps, EveryDeviceIsInsideAWindowOfAnyShape) {
  auto& camera = *kitchen().mainCam;
  // Read before the loop changes the camera's area, so every shape is measured against the full
  // window.
  const engine::vec4 window = camera.PixelArea();
  for (engine::vec2 shape : {engine::vec2(450, 800), {960, 1080}, {1280, 1024}, {2560, 1080}}) {
    // The area is a share of the window: in a window of 900 x 1600, the shape 450 x 800 would give
    // 0.5 and 0.5. The frame after it lets the camera adapt.
    camera.area = {0, 0, shape.x / window.z, shape.y / window.w};
    Frame();
    for (const auto& device : kitchen().workPlace->devices()) {
      if (device->category == Device::Category::FURNITURE) continue;  // isn't needed to cook
      const auto pixel = camera.ToScreen(device->Owner().Position() + engine::Up * 0.5f);
      const bool inside = engine::Rect{{}, shape}.Contains(engine::vec2(pixel));
      EXPECT_TRUE(inside) << device->Key() << " in " << shape.x << " x " << shape.y;
    }
  }
}

TEST_F(KitchenTaps, TapAnywhereOnADeviceUsesIt) {
  Press(Find("pizza.base"));
  Pass(3);
  Press(Find("chopping.block"));
  Pass(3);
  // The block holds the base only if both presses worked: one to fetch it and one to put it down.
  EXPECT_EQ(Find<TimeDevice>("chopping.block").GetPlacedProducts().size(), 1u);
}

TEST_F(KitchenTaps, OrderPanelStaysUntilTheGuestIsServedOrGone) {
  kitchen().GenerateWave();
  kitchen().StartWave();
  Pass(8);
  const int guests = Shown<CookingOrderPanel>();
  ASSERT_GT(guests, 0);
  auto& guest = *kitchen().Owner().GetInChildren<Customer>();
  EXPECT_TRUE(marks->PanelOf(guest));
  // The dish is handed over directly, without taps, so a single frame is enough for the panel to
  // give way to the money.
  auto& dish = *engine::Instantiate("cooking/dishes/pizza", &kitchen().Owner())->Get<GameProduct>();
  kitchen().worker->PickUpProduct(dish);
  guest.OnInteraction(*kitchen().worker);
  Frame();
  EXPECT_FALSE(marks->PanelOf(guest));
  EXPECT_EQ(Shown<Money>(), 1);
  kitchen().LeaveWave();
  Pass(2);
  EXPECT_EQ(Shown<CookingOrderPanel>() + Shown<Money>(), 0);
}

}  // namespace
