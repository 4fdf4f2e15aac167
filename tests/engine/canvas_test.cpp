/*
 * Exercises the canvas user interface from layout to text entry by building small widget trees,
 * feeding them simulated input and comparing the outcome as text. The fixture's View turns an XML
 * fragment into objects below one shared canvas and lays them out at once, so their areas can be
 * measured right away. Input goes through Devices and reaches the widgets when a frame runs, which
 * is why Touch and Lift end with one. Components declared here append what they receive to a
 * string, so a single comparison checks both which events came and in what order. The window size
 * is shared by everything and decides the canvas scale, so the pixel numbers hold at the size that
 * the fixture sets.
 */
#include "engine/canvas/canvas.h"

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/pointer.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/canvas/toggle.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "engine/input/input.h"
#include "tests/engine/fixture.h"

namespace {
using namespace engine;

/// A canvas in a window of 1280 x 1024 pixels, so that a canvas unit is a pixel.
struct CanvasTest : EngineTest {
  // The members below are initialized before this body runs, so the canvas is created at the
  // earlier window size. It gets the new one at the next update, which View makes itself.
  CanvasTest() { Window::SetSize(1280, 1024); }
  // The size is global and outlives the test, so it is put back for whatever runs next.
  ~CanvasTest() override { Window::SetSize(1280, 720); }

  Object& canvas = CreateObject("Canvas");
  // Refers to a component of the object above and must stay declared after it, because members are
  // initialized in the order of their declaration.
  Canvas& root = canvas.Add<Canvas>();

  // Wraps the fragment in an object named "view", so components at its top level belong to that
  // object and nested objects become its children. Views made earlier in a test stay on the
  // canvas, so search the returned object rather than the canvas.
  Object& View(const std::string& text) {
    auto made = Template::FromText("<object name=\"view\">" + text + "</object>", "view.xml");
    EXPECT_EQ(made->Problems(), 0) << log;
    Object& view = Instantiate(*made, &canvas);
    // Without this update the new areas would have no layout yet, and a test that measures them
    // before running a frame would read stale numbers.
    Canvas::Update();
    return view;
  }

  // Calling this again before Lift moves the finger that is already down, which is how the tests
  // drag. Each call is a frame of its own, so two calls are two separate steps of a movement.
  void Touch(vec2 pixel, int finger = 0) {
    Devices::Touch(finger, pixel);
    Frame();
  }
  void Lift(int finger = 0) {
    Devices::Lift(finger);
    Frame();
  }
  // Presses where the widget can really be hit, so a covered, clipped or disabled one fails here
  // with the reason. The assertion leaves only this function: the calling test goes on without the
  // press.
  void Press(Object& widget) {
    auto spot = Pointers::FindSpot(widget);
    ASSERT_EQ(spot.problem, "") << widget.Name();
    Touch(spot.pixel);
    Lift();
  }
};

/// The object's area in pixels, as "left bottom right top".
std::string ScreenArea(const Object& object) {
  Rect area = object.Get<Area>()->OnScreen();
  // Rounding to whole pixels hides float errors from scaling and rotation, so areas can be
  // compared as strings.
  return Value<vec4>::Print(glm::round(vec4(area.min, area.max)));
}

// ---- Layout -------------------------------------------------------------------------------------

TEST_F(CanvasTest, AreasFollowTheirAnchorsAndMargins) {
  // Margins run left, bottom, right, top: '10 20 30 40' gives 100+10, 100+20, 500-30, 300-40.
  // Between separate anchors, size is added to the span: with anchor '0 0 1 0' a width of -20
  // makes 400-20 = 380, from 110 to 490. With a single anchor point it is the size itself: anchor
  // '0.5 1' is the point 300 300, position moves it to 300 260, and 300 x 80 around that gives 150
  // 220 450 300.
  struct Case {
    const char *area, *pixels;  // the parent's area is "100 100 500 300"
  } cases[] = {
      {"<Area/>", "100 100 500 300"},
      {"<Area margin='10'/>", "110 110 490 290"},
      {"<Area margin='10 20 30 40'/>", "110 120 470 260"},
      {"<Area anchor='0.5 1' position='0 -40' size='300 80'/>", "150 220 450 300"},
      {"<Area anchor='0 0' pivot='0 0' position='5 6' size='10 20'/>", "105 106 115 126"},
      {"<Area anchor='0 0 1 0' pivot='0.5 0' size='-20 50'/>", "110 100 490 150"},
      {"<Area anchor='0.25 0.5 0.75 1'/>", "200 200 400 300"},
      {"<Area anchor='0.5 0.5' size='100 100'/><AspectFitter ratio='2'/>", "250 175 350 225"},
  };
  for (const auto& [area, pixels] : cases) {
    std::string text = Join("<Area anchor='0 0' pivot='0 0' position='100 100' size='400 200'/>",
                            "<object name='in'>", area, "</object>");
    EXPECT_EQ(ScreenArea(*View(text).Find("in")), pixels) << area;
  }
}

TEST_F(CanvasTest, TheCanvasIsScaledToFitItsReferenceSizeIntoTheWindow) {
  Object& corner = *View("<object name='c'><Area anchor='1 1' size='20 20'/></object>").Find("c");
  // The scale is the smaller of width/1280 and height/1024, so the whole reference size stays
  // visible and the other direction gains units. For 1280 x 512 that is min(1, 0.5) = 0.5, which
  // makes the canvas 2560 x 1024 units.
  struct Case {
    int width, height;
    float scale;
    vec2 units;
  } cases[] = {{2560, 2048, 2, {1280, 1024}},
               {1280, 512, 0.5f, {2560, 1024}},
               {640, 1024, 0.5f, {1280, 2048}}};
  for (const auto& c : cases) {
    Window::SetSize(c.width, c.height);
    Canvas::Update();
    EXPECT_EQ(root.Scale(), c.scale);
    EXPECT_EQ(canvas.Get<Area>()->Size(), c.units);
    // The object is anchored to the top right corner, so its world position equals the window size
    // in pixels at any scale.
    EXPECT_EQ(vec2(corner.Position()), vec2(c.width, c.height));
  }
}

TEST_F(CanvasTest, AreasKeepAPositionThatCodeHasSet) {
  // A size of -280 -24 leaves a view of 1000 x 1000, whose right edge is at 1140 rather than 1280.
  // The change of parent below therefore has to work out a new offset to keep the object in place.
  Object& view = View(
      "<Area size='-280 -24'/><object name='a'><Area anchor='1 0' size='50 50'/>"
      "</object>");
  Object& moved = *view.Find("a");
  moved.SetPosition({300, 200, 0});
  Frame();
  EXPECT_EQ(ScreenArea(moved), "275 175 325 225");
  moved.SetParent(&canvas, Placement::KeepWorld);
  Frame();
  EXPECT_EQ(ScreenArea(moved), "275 175 325 225");
  // The scale stays 1 because the height still limits it, so the canvas just becomes 100 units
  // wider. The centre was 1280-300 = 980 from the right edge and ends at 1380-980 = 400.
  Window::SetSize(1380, 1024);
  Frame();
  EXPECT_EQ(ScreenArea(moved), "375 175 425 225") << "it keeps its distance from the right edge";
}

TEST_F(CanvasTest, LayoutsPlaceTheirChildren) {
  // Spare room is shared out when a layout expands: 300 minus 20 spacing and two widths of 40
  // leaves 200, so each child grows by 100 to 140. A grid without a column count takes as many as
  // fit: three cells of 90 fill 270, and centring them leaves 15 at each side. The fourth cell
  // starts a row at that same 15 instead of being centred alone.
  struct Case {
    const char *layout, *children, *areas;  // the parent's area is "0 0 300 200"
  } cases[] = {
      {"<HorizontalLayout spacing='10' padding='5'/>", "50 20, 60 30",
       "5 175 55 195, 65 165 125 195"},
      {"<HorizontalLayout align='MiddleRight'/>", "50 20, 60 30", "190 90 240 110, 240 85 300 115"},
      {"<HorizontalLayout expandWidth='true' expandHeight='true' spacing='20'/>", "40 20, 40 30",
       "0 0 140 200, 160 0 300 200"},
      {"<VerticalLayout spacing='10' align='UpperCenter'/>", "50 20, 60 30",
       "125 180 175 200, 120 140 180 170"},
      {"<VerticalLayout align='LowerLeft'/>", "50 20, 60 30", "0 30 50 50, 0 0 60 30"},
      {"<GridLayout cellSize='100 50' spacing='10 10' columns='2'/>", "0 0, 0 0, 0 0",
       "0 150 100 200, 110 150 210 200, 0 90 100 140"},
      {"<GridLayout cellSize='90 50' align='UpperCenter'/>", "0 0, 0 0, 0 0, 0 0",
       "15 150 105 200, 105 150 195 200, 195 150 285 200, 15 100 105 150"},
  };
  for (const auto& [layout, children, areas] : cases) {
    std::string text = Join("<Area anchor='0 0' pivot='0 0' size='300 200'/>", layout);
    for (auto size : SplitList(children))
      text += Join("<object name='c'><Area size='", size, "'/></object>");
    std::string found;
    for (Object* child : View(text).Children())
      found += (found.empty() ? "" : ", ") + ScreenArea(*child);
    EXPECT_EQ(found, areas) << layout;
  }
}

TEST_F(CanvasTest, ASizeFitterResizesItsAreaToFitTheContents) {
  // The children ask for height in three ways: by their text, by a minimum of 30 that outweighs
  // the area's own 10, and by a height of 500 that ignoreLayout keeps out of the sum.
  Object& view = View(
      "<Area anchor='0 1' pivot='0 1' size='200 0'/><VerticalLayout expandWidth='true'/>"
      "<SizeFitter height='true'/>"
      "<object name='words'><Text text='one' fontSize='20'/></object>"
      "<object name='wide'><Area size='0 10'/><LayoutElement minHeight='30'/></object>"
      "<object name='free'><Area size='0 500'/><LayoutElement ignoreLayout='true'/></object>");
  Area& area = *view.Get<Area>();
  float initial = area.Size().y;
  EXPECT_GT(initial, 30 + 15);
  view.Find("words")->Get<Text>()->text = "so many words that they need several lines of text";
  // Changing a text doesn't resize anything by itself; the new height appears with the next
  // update.
  EXPECT_EQ(area.Size().y, initial);
  Canvas::Update();
  EXPECT_GT(area.Size().y, initial + 30);
  view.Find("wide")->SetActive(false);
  Canvas::Update();
  EXPECT_GT(area.Size().y, initial);
  // With "wide" inactive, the text fills the fitted area exactly, which also shows that the 500
  // units of "free" aren't counted.
  EXPECT_EQ(view.Find("words")->Get<Area>()->Size(), area.Size());
}

// ---- Drawing order and hit tests ----------------------------------------------------------------

TEST_F(CanvasTest, NewScreensAreShownBelowTheLastChildOfTheCanvas) {
  // Exists before the other screens, so it would be covered if Show simply appended them.
  Object& top = CreateObject("top", &canvas);
  top.Add<Image>();
  for (const char* name : {"first", "second"}) {
    Object& screen = CreateObject(name);
    screen.Add<Image>();
    root.Show(screen);
  }
  Frame();
  EXPECT_EQ(canvas.Child(canvas.ChildCount() - 1).Name(), "top");
  EXPECT_EQ(Pointers::At({5, 5})->Name(), "top");
  top.SetActive(false);
  Frame();
  EXPECT_EQ(Pointers::At({5, 5})->Name(), "second");
  canvas.Find("first")->Add<Canvas>().order = 1;
  Frame();
  EXPECT_EQ(Pointers::At({5, 5})->Name(), "first") << "a canvas of its own has its own order";
}

TEST_F(CanvasTest, TouchesHitTheTopmostVisibleWidget) {
  // Later siblings lie on top. The strip starts at 500 500 and is mirrored to the left before the
  // turn, so it runs down to about 359 359 instead of up through 560 560. Its image has an alpha
  // of 0 and is hit all the same. "ghost" covers everything but lets touches through, and the mask
  // cuts the 950 wide "cut" off at x = 50.
  Object& view = View(
      "<object name='behind'><Image/></object>"
      "<object name='turned' rotation='0 0 45' scale='-1 1 1'>"
      "<Area anchor='0 0' pivot='0 0.5' position='500 500' size='200 20'/><Image color='1 1 1 "
      "0'/></object>"
      "<object name='ghost'><Area/><CanvasGroup touchable='false'/><Image/></object>"
      "<object name='window'><Area anchor='0 0' pivot='0 0' size='50 50'/><Mask/>"
      "<object name='cut'><Area size='900 0'/><Image/></object></object>");
  auto at = [&](float x, float y) { return Pointers::At({x, y})->Name(); };
  EXPECT_EQ(at(440, 440), "turned") << "mirrored, then turned";
  EXPECT_EQ(at(560, 560), "behind");
  EXPECT_EQ(at(49, 20), "cut");
  EXPECT_EQ(at(51, 20), "behind");
  EXPECT_EQ(Pointers::FindSpot(*view.Find("ghost")).problem, "is behind \"behind\"");
}

// ---- Pointer events -----------------------------------------------------------------------------

class Listener : public Component,
                 public PointerDown,
                 public PointerUp,
                 public PointerClick,
                 public PointerEnter,
                 public PointerExit {
 public:
  std::string events;
  DESCRIBE(Listener, Component)
  void OnPointerDown(const Pointer&) override { events += "down "; }
  void OnPointerUp(const Pointer&) override { events += "up "; }
  void OnPointerClick(const Pointer&) override { events += "click "; }
  void OnPointerEnter(const Pointer&) override { events += "enter "; }
  void OnPointerExit(const Pointer&) override { events += "exit "; }
  // Empties the record as it returns it, so the next check sees just what happened since this one.
  std::string TakeEvents() { return std::exchange(events, ""); }
};
// Registration lets the XML fragments create the component by its name.
REGISTER_COMPONENT(Listener)

class Dragged : public Component, public BeginDrag, public Drag, public EndDrag, public Drop {
 public:
  std::string events;
  DESCRIBE(Dragged, Component)
  void OnBeginDrag(const Pointer&) override { events += "begin "; }
  void OnDrag(const Pointer& finger) override {
    events += Value<vec2>::Print(finger.movement) + " ";
  }
  void OnEndDrag(const Pointer&) override { events += "end "; }
  void OnDrop(const Pointer&) override { events += "drop "; }
  // Marks the end of a frame's pointer events, so the string also shows which frame an event came
  // in.
  void OnFrame() override { events += "| "; }
};
REGISTER_COMPONENT(Dragged)

TEST_F(CanvasTest, WidgetsGetPointerEnterOnlyWhileAFingerIsDown) {
  Object& view = View(
      "<object name='left'><Area anchor='0 0 0.5 1'/><Image/><Listener/></object>"
      "<object name='right'><Area anchor='0.5 0 1 1'/><Image/><Listener/></object>");
  auto &left = *view.Find("left")->Get<Listener>(), &right = *view.Find("right")->Get<Listener>();
  // A mouse that merely hovers counts as being over the interface but sends no enter event.
  Devices::MoveMouse({100, 100});
  Frame();
  EXPECT_EQ(left.TakeEvents(), "");
  EXPECT_TRUE(Pointers::OverInterface());
  Touch({100, 100});
  EXPECT_EQ(left.TakeEvents(), "enter down ");
  // The finger slides across the border at x = 640. Enter and exit follow the finger, while the
  // later up event still goes to the widget that was pressed.
  Touch({1000, 100});
  EXPECT_EQ(left.TakeEvents(), "exit ");
  EXPECT_EQ(right.TakeEvents(), "enter ");
  Lift();
  EXPECT_EQ(left.TakeEvents(), "up ") << "no click: it was lifted elsewhere";
  EXPECT_EQ(right.TakeEvents(), "exit ");
  Touch({1000, 100});
  Lift();
  EXPECT_EQ(right.TakeEvents(), "enter down up click exit ");
}

TEST_F(CanvasTest, DragEventsComeOnceAFrameWithTheWholeMovement) {
  // The widget fills the canvas, so the finger is still above it when lifted and it receives its
  // own drop, before the end of the drag.
  auto& dragged = *View("<Image/><Dragged/>").Get<Dragged>();
  Touch({100, 100});
  Devices::MoveMouse({110, 100});
  Devices::MoveMouse({130, 105});
  Frame();
  Frame();
  // Moves within a frame are summed: 130 to 135 to 120 arrives as one movement of -10. The frame
  // before this had no movement and so has no drag event.
  Devices::MoveMouse({135, 105});
  Devices::MoveMouse({120, 105});
  Frame();
  Lift();
  EXPECT_EQ(dragged.events, "| begin 30 5 | | -10 0 | drop end | ");
}

TEST_F(CanvasTest, ScrollingDoesntClickButtons) {
  std::string rows;
  for (int i = 0; i < 20; ++i)
    rows += Join("<object name='row", i, "'><Area size='0 50'/><Image/><Button/></object>");
  // Twenty rows of 50 make a list of 1000 units in a view of 300, so 700 can be scrolled. Position
  // 1 is the start of the list and 0 its end.
  Object& view = View(
      "<Area anchor='0 0' pivot='0 0' size='200 300'/><ScrollView/><object name='content'>"
      "<VerticalLayout expandWidth='true'/>" +
      rows + "</object>");
  auto& scroll = *view.Get<ScrollView>();
  int clicks = 0;
  for (Button* button : view.GetAllInChildren<Button>()) button->clicked.Add([&] { ++clicks; });
  EXPECT_EQ(ScreenArea(*view.Find("row0")), "0 250 200 300");
  EXPECT_EQ(scroll.Position().y, 1);
  EXPECT_EQ(Pointers::FindSpot(*view.Find("row19")).problem, "is out of sight");

  Touch({100, 275});
  Touch({102, 277});
  Lift();
  EXPECT_EQ(clicks, 1) << "a tiny movement still counts as a click";
  Touch({100, 100});
  EXPECT_TRUE(view.Find("row3")->Get<Button>()->Held());
  Touch({100, 200});
  // Once the movement counts as scrolling, the button lets go of the press, so lifting the finger
  // can't click it.
  EXPECT_FALSE(view.Find("row3")->Get<Button>()->Held());
  EXPECT_EQ(ScreenArea(*view.Find("row2")), "0 250 200 300") << "the list follows the finger";
  Lift();
  EXPECT_EQ(clicks, 1);
  Pass(3);
  // Following the finger for 100 units accounts for 1 - 100/700; a lower value means the list went
  // on after the finger was lifted.
  EXPECT_LT(scroll.Position().y, 1 - 100 / 700.0f) << "the list goes on by inertia";

  scroll.SetPosition({0, 1});
  Frame();
  Touch({100, 100});
  Touch({100, 200});
  Lift();
  // Touches the list while it is still gliding. Position is read with the finger down, to compare
  // it with the one after the release.
  Touch({100, 100});
  const float caughtAt = scroll.Position().y;
  Lift();
  Pass(1);
  EXPECT_EQ(clicks, 1) << "a press on the gliding list only stops it";
  EXPECT_NEAR(scroll.Position().y, caughtAt, 0.01f);
  // The list is at rest now, so the same press clicks again.
  Touch({100, 100});
  Lift();
  EXPECT_EQ(clicks, 2);

  scroll.SetPosition({0, 0});
  Frame();
  EXPECT_EQ(ScreenArea(*view.Find("row19")), "0 0 200 50");
  Touch({100, 100});
  Touch({100, 290});
  EXPECT_NE(ScreenArea(*view.Find("row19")), "0 0 200 50") << "the list is pulled beyond its end";
  Lift();
  Pass(2);
  EXPECT_EQ(ScreenArea(*view.Find("row19")), "0 0 200 50");
  // A wheel turn of 1 moves the list by 80 units towards its start, which takes the last row from
  // 0 down to -80.
  Devices::TurnWheel({0, 1});
  Frame();
  EXPECT_EQ(ScreenArea(*view.Find("row19")), "0 -80 200 -30");
}

// ---- Controls -----------------------------------------------------------------------------------

class Shop : public Component {
 public:
  std::string events;
  DESCRIBE(Shop, Component)
  OPERATIONS(Shop, Open)
  void Open() { events += "open "; }
};
REGISTER_COMPONENT(Shop)

TEST_F(CanvasTest, ButtonsCallTheirOnClickOperationBeforeListeners) {
  // The button gives just the name of the operation; the Shop that runs it sits two objects
  // higher.
  Object& view = View(
      "<Shop/><object name='group'><CanvasGroup/>"
      "<object name='buy'><Image/><Button onClick='Open'/></object></object>");
  auto& events = view.Get<Shop>()->events;
  auto& button = *view.GetInChildren<Button>();
  button.clicked.Add([&] { events += "first "; });
  button.clicked.Add([&] { events += "second "; });
  Press(button.Owner());
  EXPECT_EQ(events, "open first second ");
  Pointers::Send(button.Owner(), &Submit::OnSubmit);
  // Clearing removes the listeners added in code but not the operation named in the template, so
  // the last click adds a lone "open".
  button.clicked.Clear();
  button.Click();
  EXPECT_EQ(events, "open first second open first second open ");
  view.GetInChildren<CanvasGroup>()->interactable = false;
  Frame();
  EXPECT_EQ(Pointers::FindSpot(button.Owner()).problem, "is disabled");
  // Touches the pixel directly because Press would fail on the disabled button. The button fills
  // the canvas, so the touch does land on it.
  Touch({100, 100});
  Lift();
  EXPECT_EQ(events, "open first second open first second open ");
}

TEST_F(CanvasTest, OnlyOneToggleOfAGroupIsOn) {
  std::string toggle = "<Area size='0 50'/><Image/>";
  Object& view = View(
      "<ToggleGroup/><VerticalLayout expandWidth='true'/>"
      "<object name='a'>" +
      toggle +
      "<Toggle on='true'/></object>"
      "<object name='b'>" +
      toggle + "<Toggle/></object>");
  auto &a = *view.Find("a")->Get<Toggle>(), &b = *view.Find("b")->Get<Toggle>();
  std::string events;
  a.changed.Add([&](bool on) { events += on ? "a on " : "a off "; });
  b.changed.Add([&](bool on) { events += on ? "b on " : "b off "; });
  Press(b.Owner());
  // Pressing the toggle that is already on changes nothing and sends no event, so the group isn't
  // left without a choice.
  Press(b.Owner());
  EXPECT_EQ(events, "a off b on ");
  EXPECT_EQ(view.Get<ToggleGroup>()->Chosen(), &b);
  // Setting a toggle from code obeys the group too and notifies in the same order: first the one
  // that goes off, then the one that goes on.
  a.Set(true);
  EXPECT_EQ(events, "a off b on b off a on ");
}

TEST_F(CanvasTest, SlidersFollowTheFingerAndSnapToSteps) {
  Object& view = View(
      "<Area anchor='0 0' pivot='0 0' size='100 20'/><Image/>"
      "<Slider min='10' max='20' step='1' value='10' handle='handle' fill='fill'/>"
      "<object name='fill'/><object name='handle'><Area size='4 0'/></object>");
  auto& slider = *view.Get<Slider>();
  std::string events;
  slider.changed.Add([&](float value) { events += PrintNumber(value) + " "; });
  // On a width of 100 for values from 10 to 20, x = 33 is 13.3 and snaps to 13. At 34 the result
  // is 13 again and sends no event, 75 gives 17.5 and snaps to 18, and 500 is held at the maximum
  // of 20.
  Touch({33, 10});
  Touch({34, 10});
  Touch({75, 10});
  Touch({500, 10});
  Lift();
  EXPECT_EQ(events, "13 18 20 ");
  slider.Set(15);
  slider.Set(15);
  // The handle and fill move with the layout. Value 15 is the middle, so a handle 4 wide reaches
  // from 48 to 52.
  Canvas::Update();
  EXPECT_EQ(events, "13 18 20 15 ");
  EXPECT_EQ(ScreenArea(*view.Find("handle")), "48 0 52 20");
  EXPECT_EQ(ScreenArea(*view.Find("fill")), "0 0 50 20");
}

TEST_F(CanvasTest, TextsThatNameKeysShowTheLettersOfThePlayersKeyboard) {
  // The labels stand in the order of the keys A to Z: the first, Q, belongs to key A and the 23rd,
  // Z, to key W.
  Devices::LabelKeys("QBCDEFGHIJKL,NOPARSTUVZXYW");  // a French keyboard
  // Letters are replaced where they stand alone, so "move" and "F11" stay as they are. Chinese
  // characters beside a letter don't make it part of a word.
  for (const auto& [text, shown] : {std::pair{"W A S D: move", "Z Q S D: move"},
                                    {"Hold Shift, S or F11", "Hold Shift, S or F11"},
                                    {"按S键爬升，W键俯冲", "按S键爬升，Z键俯冲"}})
    EXPECT_EQ(Input::NameKeys(text), shown);
  Object& view = View(
      "<object name='cap'><Text text='W' namesKeys='true'/></object>"
      "<object name='plain'><Text text='Z'/></object>");
  // Compares widths because the text component keeps its own text and the replaced letter shows up
  // just in the layout.
  auto width = [&](const char* label) {
    return view.Find(label)->Get<Text>()->LayOut({100, 50}, 1).Size().x;
  };
  EXPECT_EQ(width("cap"), width("plain"));
  view.Find("plain")->Get<Text>()->text = "W";
  EXPECT_GT(width("plain"), width("cap"));
}

/// The window reports a held key again and again, each time with its text.
TEST_F(CanvasTest, KeysThatAreHeldWhenATextFieldGetsTheFocusTypeNothing) {
  Object& view = View(
      "<Area anchor='0 0' pivot='0 0' size='300 50'/><Image/><InputField/>"
      "<object name='label'><Text align='MiddleLeft'/></object>");
  auto& field = *view.Get<InputField>();
  // Never releases the key, so calling it again with the same key acts like the repeats of a held
  // one.
  auto press = [this](Key key, const char* text) {
    Devices::Press(key);
    Devices::Type(text);
    Frame();
  };
  press(Key::W, "w");
  press(Key::E, "e");
  field.Begin();
  for (int i = 0; i < 3; ++i) press(Key::E, "e");
  press(Key::H, "h");
  press(Key::H, "h");
  press(Key::W, "w");
  EXPECT_EQ(field.text, "hh");
  // A release ends the silence for this key: the next press types, although W is still ignored.
  Devices::Release(Key::E);
  press(Key::E, "e");
  EXPECT_EQ(field.text, "hhe");
}

TEST_F(CanvasTest, TextFieldsSupportEditingAndInputMethods) {
  Object& view = View(
      "<Area anchor='0 0' pivot='0 0' size='300 50'/><Image/><InputField limit='6'/>"
      "<object name='label'><Text align='MiddleLeft'/></object>"
      "<object name='hint'><Text text='Name'/></object>");
  auto& field = *view.Get<InputField>();
  std::string changes, ended;
  field.changed.Add([&](const std::string& text) { changes += text + "|"; });
  field.ended.Add([&](const std::string& text) { ended += text + "|"; });
  Press(view);
  ASSERT_TRUE(field.Writing());

  Devices::Compose("nihao");
  Frame();
  EXPECT_EQ(field.text, "");
  EXPECT_EQ(field.label->text, "nihao") << "the label shows the text that is being composed";
  // Each Type sends its own change event, even within a frame. The result has 6 characters in 10
  // bytes, so it fits the limit of 6, which counts characters.
  Devices::Type("你好");
  Devices::Type("a<b>");
  Frame();
  EXPECT_EQ(changes, "你好|你好a<b>|");

  // The modifier goes down before the key and up after it, so it is held at the moment of the
  // stroke.
  auto stroke = [&](Key key, Key with = Key::None) {
    if (with != Key::None) Devices::Press(with);
    Devices::Press(key);
    Devices::Release(key);
    if (with != Key::None) Devices::Release(with);
    Frame();
  };
  stroke(Key::Home);
  stroke(Key::Delete);
  stroke(Key::Right);
  stroke(Key::Backspace);
  EXPECT_EQ(field.text, "a<b>") << "a stroke deletes a whole UTF-8 character";
  stroke(Key::End);
  stroke(Key::Delete);
  EXPECT_EQ(log, "") << "there is nothing to delete";
  // Selects "<b>" backwards from the end. Cutting it leaves "a"; pasting twice would give 7
  // characters, so the last ">" is dropped.
  for (int i = 0; i < 3; ++i) stroke(Key::Left, Key::LeftShift);
  stroke(Key::X, Key::LeftControl);
  EXPECT_EQ(field.text, "a");
  stroke(Key::V, Key::LeftControl);
  stroke(Key::V, Key::LeftControl);
  EXPECT_EQ(field.text, "a<b><b") << "no more than the limit";
  // The key is left down on purpose: it ends the typing, yet the game must not see it as held.
  Devices::Press(Key::Enter);
  Frame();
  EXPECT_EQ(ended, "a<b><b|");
  EXPECT_FALSE(Input::Held(Key::Enter))
      << "the key stroke that ends the typing doesn't reach the game";
  Press(view);
  // The field covers 300 x 50 pixels, so this touch lands outside and takes the focus away.
  Touch({600, 600});
  EXPECT_FALSE(field.Writing());
}

}  // namespace
