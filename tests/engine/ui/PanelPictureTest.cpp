/*
 * Builds one panel with many kinds of widgets, brings it into a fixed state and compares the
 * camera's view of it with the picture named "panel". The order matters: the first frame lays out
 * the widgets, then the list is scrolled and the dropdown opened, and further frames let the
 * result settle before the picture is taken.
 */
#include "../render/ExpectPicture.h"
#include "../render/Studio.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/UserInterface.h"
#include "engine/ui/Widgets.h"

namespace engine {

// A bent panel with a fading part, a scrolled list and an open dropdown, seen from the side.
TEST_F(Studio, PanelInTheScene) {
  LookFrom({0.7f, 1.3f, -1.25f}, {0.05f, 1, 0});
  Canvas& canvas = widgets::MakeCanvas("Panel", {1400, 900});
  canvas.Owner().SetPosition({0, 1, 0});
  canvas.SetBendRadius(1200);
  widgets::MakePanel(canvas.Owner());
  SceneObject& row = widgets::MakeRow(canvas.Owner(), 32, Margins::All(32)).Owner();
  row.Get<HorizontalLayout>()->SetExpands(true, true);

  ScrollView& list = widgets::MakeScrollView(row, 4);
  for (int i = 1; i <= 20; ++i) widgets::MakeButton(list.Content()->Owner(), fmt::format("Part {}", i));
  SceneObject& column = widgets::MakeColumn(row, 16).Owner();
  widgets::MakeText(column, "Section", TextKind::Title);
  Dropdown& dropdown = widgets::MakeDropdown(column, {"Plane", "Box", "Sphere"}, 1);
  // An empty element 250 units high, so the open list does not cover the sliders below it.
  widgets::MakeObject("Room for the list", &column).Add<LayoutElement>()->SetMinimum({0, 250});
  // The same slider twice, once at an alpha of 0.4 and once in full, so the picture shows the
  // effect of the group.
  widgets::MakeSlider(column, 0, 1, 0.3f).Owner().Add<CanvasGroup>()->SetAlpha(0.4f);
  widgets::MakeSlider(column, 0, 1, 0.3f);

  world.RunFrame(0.1);
  // Halfway down can only be worked out once the frame above has given the rows their heights.
  list.SetVerticalPosition(0.5f);
  dropdown.Open();
  world.RunFrame(0.1);
  GlyphAtlas::Get().Finish();
  // Half a second more after the glyphs are finished, so texts and fades no longer change.
  for (int frame = 0; frame < 5; ++frame) world.RunFrame(0.1);
  ExpectPicture(camera->TakePicture({720, 480}), "panel");
}

}  // namespace engine
