/*
 * Tests which object a ray hits and which pointer events follow from it. Small components write
 * the events they get into one shared list, which Taken hands over and empties, so each check
 * covers only what came since the last one. The fixture adds two visible squares to Desk, inner as
 * a child of outer, and most tests move, press, release or remove a ray over them. Later tests add
 * further canvases, an obstacle and a bend.
 */
#include "Desk.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by all tests of this file, so SetUp empties it.
std::vector<std::string> events;

// Records the events that reach its object, with the ray's number.
class Listener : public Component, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  void OnPointerEnter(const PointerEvent& event) override { Note("enter", event); }
  void OnPointerExit(const PointerEvent& event) override { Note("exit", event); }

 protected:
  void Note(std::string_view what, const PointerEvent& event) const {
    events.push_back(fmt::format("{} {} {}", Owner().Name(), what, event.ray));
  }
};
class Clicked : public Listener, public IPointerClickHandler {
  void OnPointerClick(const PointerEvent& event) override { Note("click", event); }
};
class Dragged : public Component, public IDragHandler {
  void OnBeginDrag(const PointerEvent&) override { events.push_back("begin"); }
  void OnEndDrag(const PointerEvent&) override { events.push_back("end"); }
};

// Takes away the ray whose release is just being handled, so RemoveRay is entered from within the
// input's own work.
class Remover : public Component, public IPointerUpHandler {
  void OnPointerUp(const PointerEvent& event) override { UiInput::Get().RemoveRay(event.ray); }
};

std::vector<std::string> Taken() {
  return std::exchange(events, {});
}

class PointerTest : public Desk {
 protected:
  void SetUp() override { events.clear(); }
  SceneObject& MakeSeen(std::string name, SceneObject& parent, Vec2 place, Vec2 size) {
    SceneObject& object = Make(std::move(name), parent, place, size);
    // The image is what a ray can hit; an object without a graphic lets it through.
    object.Add<UiImage>();
    return object;
  }
  SceneObject& outer = MakeSeen("outer", top, {0, 0}, {400, 400});
  // Covers 50 to 150 across in outer, so the centre of outer stays free and can be pointed at.
  SceneObject& inner = MakeSeen("inner", outer, {100, 0}, {100, 100});
};

TEST_F(PointerTest, EnterAndExitReachAncestorsOnceForEachRay) {
  outer.Add<Listener>();
  inner.Add<Listener>();
  Frame();
  Point(0, inner);
  EXPECT_THAT(Taken(), ElementsAre("inner enter 0", "outer enter 0"));
  Point(0, outer);  // from the child to its parent
  // Outer is still under the ray as the parent of inner, so it gets neither an exit nor a second
  // enter.
  EXPECT_THAT(Taken(), ElementsAre("inner exit 0"));
  Point(0, inner);
  EXPECT_THAT(Taken(), ElementsAre("inner enter 0"));
  Point(1, outer);
  EXPECT_THAT(Taken(), ElementsAre("outer enter 1"));
  // Below outer, which ends at -200, but still on the canvas. The second ray stays on outer, so
  // only exits of ray 0 are raised.
  Point(0, top, false, {0, -390});
  EXPECT_THAT(Taken(), ElementsAre("inner exit 0", "outer exit 0"));
  // Removing a ray sends its exits at once, without a frame.
  UiInput::Get().RemoveRay(1);
  EXPECT_THAT(Taken(), ElementsAre("outer exit 1"));
}

TEST_F(PointerTest, AClickGoesToTheNearestHandlerAndAllOfItsObject) {
  outer.Add<Clicked>();
  outer.Add<Clicked>();
  Frame();
  Point(0, inner);
  // Drops the enter events, since Clicked also records those.
  Taken();
  Click(inner);
  // Inner has no click handler, so the click goes up to outer, where both components get it.
  EXPECT_THAT(Taken(), ElementsAre("outer click 0", "outer click 0"));
  inner.Add<Clicked>();
  Taken();
  Click(inner);
  // With a handler of its own, inner takes the click and outer gets nothing.
  EXPECT_THAT(Taken(), ElementsAre("inner click 0"));

  Point(0, inner, true);  // pressed here, released elsewhere
  Point(0, outer, true, {-100, 0});
  Taken();
  Point(0, outer, false, {-100, 0});
  // Outer could take a click, but the press began on inner, so the release here counts for
  // neither.
  EXPECT_THAT(Taken(), IsEmpty());
}

TEST_F(PointerTest, ADragOfWhatLiesAroundEndsTheClick) {
  outer.Add<Dragged>();
  auto* button = inner.Add<Button>();
  int clicks = 0;
  button->Clicked.Add(button, [&] { ++clicks; });
  Frame();
  DragBy(inner, {30, 0});
  // The ray is still pressed after DragBy, yet the button has given up its press because the drag
  // has begun around it.
  EXPECT_EQ(button->State(), SelectionState::Highlighted) << "still held";
  Point(0, inner);
  EXPECT_THAT(Taken(), ElementsAre("begin", "end"));
  EXPECT_EQ(clicks, 0);

  // 3 units instead of 30 are too little for a drag, so the release becomes a click.
  DragBy(inner, {3, 0});  // a trembling hand
  Point(0, inner);
  EXPECT_THAT(Taken(), IsEmpty());
  EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTest, ATremblingHandClicksACanvasSeenFromTheSideToo) {
  outer.Add<Dragged>();
  auto* button = inner.Add<Button>();
  int clicks = 0;
  button->Clicked.Add(button, [&] { ++clicks; });
  Frame();
  // About 1000 units from inner, so as far away as the rays of Point.
  const Vec3 eye = inner.ToWorld(Vec3(-990, 0, -140));  // 8 degrees off the canvas
  const auto pointAt = [&](float right, bool pressed) {
    const Vec3 direction = glm::normalize(inner.ToWorld(Vec3(right, 0, 0)) - eye);
    UiInput::Get().SetRay({.id = 0, .ray = {eye, direction}, .pressed = pressed});
    Frame();
  };
  pointAt(0, true);
  // 40 units along the canvas are more than the 30 that count as a drag above. Seen at such a flat
  // angle they are a tiny turn of the hand, so this has to remain a click.
  pointAt(40, true);  // a third of a degree
  pointAt(40, false);
  EXPECT_THAT(Taken(), IsEmpty());
  EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTest, ALostPointerReleasesWithoutAClick) {
  auto* button = inner.Add<Button>();
  int clicks = 0;
  button->Clicked.Add(button, [&] { ++clicks; });
  Frame();
  Point(0, inner, true);
  EXPECT_EQ(button->State(), SelectionState::Pressed);
  // Removing a pressed ray releases the button without counting as a click.
  UiInput::Get().RemoveRay(0);
  EXPECT_EQ(clicks, 0);
  EXPECT_NE(button->State(), SelectionState::Pressed);

  inner.Add<Remover>();  // a handler that takes the same pointer away
  Point(0, inner, true);
  // The release reaches Remover, which removes the same ray again while it is being removed. The
  // button must not be left thinking that it is pointed at.
  UiInput::Get().RemoveRay(0);
  EXPECT_FALSE(button->IsPointedAt());
}

TEST_F(PointerTest, HandlersMayDestroyWhatTheyStandOn) {
  auto* button = inner.Add<Button>();
  inner.Add<Clicked>();
  // Destroys the parent of the clicked object in the middle of the click, while another click
  // handler on the same object is still to come.
  button->Clicked.Add(button, [&] { world.DestroyNow(&outer); });
  Frame();
  Click(inner);
  Frame();
  EXPECT_FALSE(UiInput::Get().Hit(0));
}

TEST_F(PointerTest, TheNearerThingIsHit) {
  Canvas& nearer = widgets::MakeCanvas("Nearer", {200, 200});
  nearer.Owner().SetPosition({0, 0, -0.3f});
  nearer.Owner().Add<UiImage>();
  Frame();
  Point(0, outer);
  EXPECT_EQ(UiInput::Get().Hit(0).canvas, &nearer);
  // The rays start 1 in front of the main canvas, and this one stands 0.3 before it.
  EXPECT_NEAR(UiInput::Get().Hit(0).distance, 0.7f, 1e-4);
  // Inner's centre is at 100, so this points at 120, past the nearer canvas, which ends at 100.
  Point(0, inner, false, {20, 0});
  EXPECT_EQ(UiInput::Get().Hit(0).object, &inner);

  UiInput::Get().SetObstacle([](const PointerRay&) { return 0.9f; });  // a wall between
  // The wall at 0.9 comes before the main canvas at 1, so the ray ends there until the canvas is
  // put on top.
  Point(0, inner, false, {20, 0});
  EXPECT_FALSE(UiInput::Get().Hit(0));
  canvas.SetOnTop(true);
  Point(0, inner, false, {20, 0});
  EXPECT_TRUE(UiInput::Get().Hit(0));

  // Over the wall, and over the nearer panel only without a negative order.
  UiInput::Get().SetObstacle([](const PointerRay&) { return 0.8f; });
  // With order 0 the canvas on top wins even against the nearer one at 0.7. With -1 it gives way
  // where the two overlap, but is still hit through the wall beside it.
  for (const int order : {0, -1}) {
    canvas.SetOrder(order);
    Frame();
    Point(0, outer);
    EXPECT_EQ(UiInput::Get().Hit(0).canvas, order < 0 ? &nearer : &canvas);
    Point(0, inner, false, {20, 0});
    EXPECT_EQ(UiInput::Get().Hit(0).canvas, &canvas);
  }
}

TEST_F(PointerTest, InTheSamePlaceThePanelShownLastIsHit) {
  Canvas& second = widgets::MakeCanvas("Second", {1000, 800});
  second.Owner().Add<UiImage>();
  const auto hit = [&] {
    Point(0, outer);
    return UiInput::Get().Hit(0).canvas;
  };
  Frame();
  EXPECT_EQ(hit(), &second);
  canvas.BringToFront();
  EXPECT_EQ(hit(), &canvas);
  // Switching a panel off and on counts as showing it again, so it comes back in front.
  second.Owner().SetActive(false);
  Frame();
  second.Owner().SetActive(true);
  Frame();
  EXPECT_EQ(hit(), &second);
}

TEST_F(PointerTest, APanelCanBePutOnAnother) {
  Canvas& panel = widgets::MakeCanvas("Panel", {100, 100});
  auto* image = panel.Owner().Add<UiImage>();
  panel.Owner().SetPosition({0, 2, 0});
  Frame();
  panel.Owner().SetParent(&top);
  Frame();
  Point(0, panel.Owner());
  EXPECT_EQ(UiInput::Get().Hit(0).object, &image->Owner());
  // Under another canvas the panel's image belongs to that one; without a parent, the panel is hit
  // as a canvas of its own again.
  EXPECT_EQ(UiInput::Get().Hit(0).canvas, &canvas);
  panel.Owner().SetParent(nullptr);
  Frame();
  Point(0, panel.Owner());
  EXPECT_EQ(UiInput::Get().Hit(0).canvas, &panel);
}

TEST_F(PointerTest, ABentCanvasIsHitWhereItIsDrawn) {
  canvas.SetBendRadius(1000);
  Frame();
  const Vec3 edge = canvas.ToWorld({400, 0});
  // Measured along the arc, 400 units at a radius of 1000 are 0.4 radians, which comes forward by
  // 1000 * (1 - cos 0.4), about 79 units or 0.079.
  EXPECT_LT(edge.z, -0.07f);  // comes towards the reader
  float distance = 0;
  const auto point = canvas.Intersect({{0, 0, -0.5f}, glm::normalize(edge - Vec3(0, 0, -0.5f))}, distance);
  ASSERT_TRUE(point);
  // The hit is given in the flat coordinates of the canvas, so it returns the 400 that ToWorld
  // started from.
  EXPECT_NEAR(point->x, 400, 0.1);
  EXPECT_NEAR(distance, glm::distance(edge, Vec3(0, 0, -0.5f)), 1e-4);
}

}  // namespace
}  // namespace engine
