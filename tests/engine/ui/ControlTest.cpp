/*
 * Tests the ready-made controls: when they raise Changed or Clicked, how groups restrict them, and
 * how they answer to rays. Some tests call setters directly and compare the recorded events in
 * order. Others place a control with Make, run a frame so that it has its size, and then use
 * Click, DragBy or Point from Desk. Handlers are added after a control is made, so its first value
 * is not among the records.
 */
#include "Desk.h"

namespace engine {
namespace {

using testing::ElementsAre;

class ControlTest : public Desk {};

TEST_F(ControlTest, OnlyARealChangeOfAValueIsRaised) {
  Slider& slider = widgets::MakeSlider(top, 0, 10, 4);
  std::vector<float> raised;
  slider.Changed.Add(&slider, [&](float value) { raised.push_back(value); });
  slider.SetValue(4);
  // Held to the limit, 20 becomes 10 and is raised as 10; the 11 that follows also becomes 10,
  // which is no change.
  slider.SetValue(20);
  slider.SetValue(11);  // the limit again
  slider.SetValueQuietly(2);
  // The 2 set quietly lies below the new limits and moves to 5. Neither step raises anything.
  slider.SetLimits(5, 8);
  EXPECT_EQ(slider.Value(), 5);
  slider.SetWholeNumbers(true);
  slider.SetValue(6.5f);  // halves go to the even neighbour
  EXPECT_THAT(raised, ElementsAre(10, 6));

  Dropdown& dropdown = widgets::MakeDropdown(top, {"a", "b", "c"}, 2);
  std::vector<int> chosen;
  dropdown.Changed.Add(&dropdown, [&](int value) { chosen.push_back(value); });
  // The third option is gone, so the choice moves from 2 to the last one left, 1, without an
  // event. Setting 1 again is then no change.
  dropdown.SetOptions({"x", "y"});
  EXPECT_EQ(dropdown.Value(), 1);
  dropdown.SetValue(1);
  dropdown.SetValue(0);
  dropdown.ClearOptions();
  EXPECT_THAT(chosen, ElementsAre(0));
}

TEST_F(ControlTest, HandlersMaySetTheValueAgain) {
  Toggle& toggle = widgets::MakeToggle(top, "Keeps on");
  std::vector<bool> raised;
  toggle.Changed.Add(&toggle, [&](bool on) {
    // Recorded before the value is set again, because SetOn calls this handler from within itself.
    // The other way round, the last two entries would change places.
    raised.push_back(on);
    toggle.SetOn(true);
  });
  toggle.SetOn(true);
  toggle.SetOn(false);
  EXPECT_TRUE(toggle.IsOn());
  EXPECT_THAT(raised, ElementsAre(true, false, true));
}

TEST_F(ControlTest, OneToggleOfAGroupIsOn) {
  auto* group = top.Add<ToggleGroup>();
  Toggle& a = widgets::MakeRadio(top, "a", *group, true);
  Toggle& b = widgets::MakeRadio(top, "b", *group);
  std::vector<std::string> raised;
  a.Changed.Add(&a, [&](bool on) { raised.push_back(on ? "a on" : "a off"); });
  b.Changed.Add(&b, [&](bool on) { raised.push_back(on ? "b on" : "b off"); });
  // Turning one toggle on turns the other off, and the one going off is raised first.
  b.SetOn(true);
  b.SetOn(false);  // one has to stay on
  EXPECT_TRUE(b.IsOn());
  EXPECT_THAT(raised, ElementsAre("a off", "b on"));
  group->SetAllowsAllOff(true);
  b.SetOn(false);
  EXPECT_FALSE(group->AnyOn());
  a.SetOnQuietly(true);
  // A quiet change still keeps the group to one toggle: a goes off, and neither of them raises an
  // event.
  b.SetOnQuietly(true);
  EXPECT_FALSE(a.IsOn());
  EXPECT_THAT(raised, ElementsAre("a off", "b on", "b off"));
}

TEST_F(ControlTest, AGroupAboveSwitchesControlsOff) {
  SceneObject& panel = Make("Panel", top, {0, 0}, {400, 200});
  auto* group = panel.Add<CanvasGroup>();
  Button& button = widgets::MakeButton(panel, "Go");
  int clicks = 0;
  button.Clicked.Add(&button, [&] { ++clicks; });
  Frame();
  group->SetInteractable(false);
  // The state follows the group at once, with no frame between.
  EXPECT_EQ(button.State(), SelectionState::Disabled);
  Click(button.Owner());
  group->SetInteractable(true);
  Click(button.Owner());
  EXPECT_EQ(clicks, 1);
  // The button is still interactable here, but rays no longer find it, so the count stays at 1.
  group->SetTakesPointer(false);
  Frame();
  Click(button.Owner());
  EXPECT_EQ(clicks, 1);
}

TEST_F(ControlTest, LooksFadeInRealTime) {
  Button& button = widgets::MakeButton(top, "Go");
  button.SetColors({.normal = {0, 0, 0, 1}, .highlighted = {1, 1, 1, 1}, .fadeSeconds = 0.1f});
  // Stops the scaled time, so a fade that depended on it would stay at its start.
  Clock::SetScale(0);
  Frame();
  button.OnPointerEnter({});
  // 0.06 of the 0.1 seconds: the fade has to be on its way but not finished. The six frames
  // further down bring the total to 0.18.
  for (int frame = 0; frame < 3; ++frame) world.RunFrame(0.02);
  EXPECT_GT(button.TargetGraphic()->Fade().r, 0.2f);
  EXPECT_LT(button.TargetGraphic()->Fade().r, 0.9f);
  for (int frame = 0; frame < 6; ++frame) world.RunFrame(0.02);
  // The scale is shared by the whole process, so it is put back for the tests that follow.
  Clock::SetScale(1);
  EXPECT_EQ(button.TargetGraphic()->Fade().r, 1);
}

TEST_F(ControlTest, ASliderFollowsTheRayBeyondItsEnds) {
  SceneObject& place = Make("Place", top, {0, 0}, {444, 76});
  Slider& slider = widgets::MakeSlider(place, 0, 100, 50);
  Frame();
  // 100 of 400 units are a quarter of the range, which takes the value from 50 to 75.
  DragBy(slider.Handle()->Owner(), {100, 0});  // the track is 400 long
  EXPECT_NEAR(slider.Value(), 75, 0.1);
  // This ends far to the right of the track and above it; the slider keeps following the ray and
  // stops at its limit.
  DragBy(slider.Handle()->Owner(), {900, 300});
  EXPECT_EQ(slider.Value(), 100);
}

TEST_F(ControlTest, ADropdownIsChosenFromItsList) {
  SceneObject& place = Make("Place", top, {0, 0}, {300, 76});
  Dropdown& dropdown = widgets::MakeDropdown(place, {"one", "two", "three"});
  Frame();
  Click(dropdown.Owner());
  ASSERT_TRUE(dropdown.IsOpen());
  // The list has just been made and needs a frame to be laid out before a ray can find its
  // options.
  Frame();
  SceneObject* third = nullptr;
  for (Button* option : dropdown.Owner().GetAllBelow<Button>())
    if (option->Owner().Name() == "three") third = &option->Owner();
  ASSERT_TRUE(third);
  Click(*third);
  EXPECT_EQ(dropdown.Value(), 2);
  EXPECT_FALSE(dropdown.IsOpen());
  Frame();
  Click(dropdown.Owner());
  Frame();
  Click(top);  // beside the list
  // 50 units in from the canvas's left and lower edges, far from the dropdown in the middle.
  // Closing the list this way leaves the choice as it was.
  Point(0, top, true, {-450, -350});
  Point(0, top, false, {-450, -350});
  EXPECT_FALSE(dropdown.IsOpen());
  EXPECT_EQ(dropdown.Value(), 2);
}

TEST_F(ControlTest, ScrollingShowsAndReachesHiddenRows) {
  SceneObject& place = Make("Place", top, {0, 0}, {400, 400});
  ScrollView& view = widgets::MakeScrollView(place);
  std::vector<Button*> rows;
  for (int i = 0; i < 50; ++i) rows.push_back(&widgets::MakeButton(view.Content()->Owner(), fmt::format("{}", i)));
  Frame();
  Frame();
  const float rowHeight = rows[0]->Owner().Get<RectTransform>()->Size().y;
  // The rows follow each other without gaps, so the content is exactly fifty rows high.
  EXPECT_NEAR(view.Content()->Size().y, 50 * rowHeight, 0.1);
  // Positions run from 1 at the top to 0 at the bottom, and the bar's value follows the same
  // scale.
  EXPECT_EQ(view.Position().y, 1);
  EXPECT_EQ(view.VerticalBar()->Value(), 1);

  std::vector<float> bar;
  view.VerticalBar()->Changed.Add(&view, [&](float value) { bar.push_back(value); });
  view.BringIntoView(*rows[49]->Owner().Get<RectTransform>());
  EXPECT_EQ(view.Position().y, 0);
  // The jump reaches the bar as a single change, not as a series of steps.
  EXPECT_THAT(bar, ElementsAre(0));
  Frame();
  Point(0, rows[49]->Owner());
  EXPECT_EQ(UiInput::Get().Hit(0).object, &rows[49]->Owner());
  // Row 30 still has its place in the content, but it lies outside the view's window and must not
  // take the ray there.
  Point(0, rows[30]->Owner());  // above the window
  EXPECT_FALSE(UiInput::Get().Hit(0));

  Point(0, rows[49]->Owner(), false, {0, 0}, {0, 1});  // a line up
  EXPECT_GT(view.Position().y, 0);
  // Moving the content by hand has to reach the bar at once, without a frame. The lines below
  // check the opposite way, from the bar to the content.
  view.Content()->Owner().SetLocalPosition(view.Content()->Owner().LocalPosition() + Vec3(0, -40, 0));
  EXPECT_EQ(view.VerticalBar()->Value(), view.Position().y);
  view.VerticalBar()->SetValue(1);
  EXPECT_EQ(view.Position().y, 1);
}

}  // namespace
}  // namespace engine
