/*
 * Tests how rectangles get their place and size: from anchors, from an aspect ratio, and from
 * rows, columns and grids. Parts with known wishes are put into a parent, the layout runs either
 * through Layout::RebuildNow or in the next frame, and the resulting sizes are compared with sums
 * done by hand. The last test holds the theme's texts and controls to least sizes that depend on
 * the distance of the reader.
 */
#include "../../support/SetField.h"
#include "Desk.h"
#include "engine/ui/AspectFitter.h"

namespace engine {
namespace {

using testing::ElementsAre;
using widgets::MakeObject;

class LayoutTest : public Desk {
 protected:
  SceneObject& Part(SceneObject& parent, Vec2 size, float flexible = -1) {
    SceneObject& part = MakeObject("Part", &parent);
    auto* element = part.Add<LayoutElement>();
    element->SetPreferred(size);
    // A flexible of -1 leaves the part without a share of spare room, as the first part of the row
    // below shows.
    element->SetFlexible({flexible, -1});
    return part;
  }
  // Left edge and width of each, from the parent's left edge, in whole units.
  static std::vector<std::pair<int, int>> Across(SceneObject& parent) {
    std::vector<std::pair<int, int>> found;
    for (SceneObject* child : parent.Children()) {
      // LocalRect is relative to the child itself, so it is moved by the child's position to be
      // comparable with the parent's rectangle.
      const Rect rect = child->Get<RectTransform>()->LocalRect().Moved(Vec2(child->LocalPosition()));
      found.emplace_back(std::lround(rect.min.x - RectOf(parent).LocalRect().min.x), std::lround(rect.Width()));
    }
    return found;
  }
};

TEST_F(LayoutTest, AnchorsHoldARectangleWhileItsParentGrows) {
  SceneObject& parent = Make("Parent", top, {0, 0}, {200, 100});
  SceneObject& stretched = MakeObject("Stretched", &parent);
  SceneObject& corner = Make("Corner", parent, {0, 0}, {20, 20});
  // Keeps 10 units from the left and 30 from the right, so a width of 400 leaves 360.
  RectOf(stretched).Stretch(10, 30, 0, 0);
  RectOf(corner).SetInset(Edge::Right, 5, 20);
  RectOf(corner).SetInset(Edge::Top, 5, 20);
  parent.SetActive(false);  // all of this holds for panels that are not shown
  RectOf(parent).SetSize({400, 300});
  EXPECT_EQ(RectOf(stretched).Size(), Vec2(360, 300));
  // A size of 20 with an inset of 5 puts the centre 15 units from the edges, which lie at 200 and
  // 150 from the parent's centre.
  EXPECT_EQ(Vec2(corner.LocalPosition()), Vec2(200 - 15, 150 - 15));
  corner.SetLocalPosition({0, 0, 0});
  // Setting the local position is converted back: the anchor is the parent's upper right corner at
  // (200, 150), so the centre lies at (-200, -150) from it.
  EXPECT_EQ(RectOf(corner).AnchoredPosition(), Vec2(-200, -150));
  const auto corners = RectOf(corner).WorldCorners();
  // Opposite corners, 20 units apart in width, which are 0.02 in the world.
  EXPECT_NEAR(corners[2].x - corners[0].x, 0.02f, 1e-6);
}

TEST_F(LayoutTest, AnAspectFitterFitsIntoOrCoversItsParent) {
  SceneObject& parent = Make("Parent", top, {0, 0}, {400, 100});
  SceneObject& picture = MakeObject("Picture", &parent);
  auto* fitter = picture.Add<AspectFitter>();
  fitter->SetAspectRatio(2);
  // Fitting inside 400 by 100 at a ratio of 2 is limited by the height. Covering it is decided by
  // the width, which gives 400 by 200.
  EXPECT_EQ(RectOf(picture).Size(), Vec2(200, 100));
  fitter->SetMode(AspectMode::EnvelopeParent);
  EXPECT_EQ(RectOf(picture).Size(), Vec2(400, 200));
  RectOf(parent).SetSize({100, 300});
  // The fitter's own setters act at once, but the new size of the parent is checked after a frame.
  // To cover 100 by 300 the height decides: 300 high and 600 wide.
  top.World().RunFrame(0.01);
  EXPECT_EQ(RectOf(picture).Size(), Vec2(600, 300));
}

TEST_F(LayoutTest, ARowSharesItsRoom) {
  SceneObject& row = Make("Row", top, {0, 0}, {400, 100});
  auto* layout = row.Add<HorizontalLayout>();
  layout->SetPadding({10, 10, 0, 0});
  layout->SetSpacing(5);
  SceneObject& first = Part(row, {50, 20});
  Part(row, {100, 20}, 1);
  SceneObject& last = Part(row, {70, 20}, 2);
  Layout::RebuildNow(row);
  // 400 - 20 - 10 = 370 for 220: 150 to share, one part and two.
  EXPECT_THAT(Across(row), ElementsAre(std::pair(10, 50), std::pair(65, 150), std::pair(220, 170)));
  last.SetActive(false);
  Frame();
  // Without the last part one gap goes too: 400 - 20 - 5 = 375 for 150, and all 225 to spare go to
  // the only flexible part.
  EXPECT_EQ(Across(row)[1], std::pair(65, 325));
  first.SetAsLastSibling();
  Frame();
  // Now first among the children, the flexible part starts at the padding and keeps its width.
  EXPECT_EQ(Across(row)[0], std::pair(10, 325));
  layout->SetEnabled(false);
  // A working layout would now widen the remaining part to 380.
  first.SetActive(false);
  Frame();
  EXPECT_EQ(Across(row)[0], std::pair(10, 325)) << "a layout that is off leaves things alone";
}

TEST_F(LayoutTest, AColumnFitsItsWrappedTexts) {
  SceneObject& column = Make("Column", top, {0, 0}, {300, 10});
  column.Add<VerticalLayout>()->SetExpands(true, false);
  // The width stays at 300, which is what makes the text wrap; the height follows from the lines.
  column.Add<ContentFitter>()->SetFit(Fit::Keep, Fit::Preferred);
  UiText& text = widgets::MakeText(column, "one");
  Layout::RebuildNow(column);
  const float line = RectOf(column).Size().y;
  EXPECT_NEAR(line, text.FontSize() * 1.25f, 1);
  text.SetText("a text that needs more than one line of three hundred units");
  Frame();
  EXPECT_GE(text.LineCount(), 2);
  // The height of one line, measured above, serves as the unit here.
  EXPECT_NEAR(RectOf(column).Size().y, line * static_cast<float>(text.LineCount()), 2);
}

TEST_F(LayoutTest, AGridBreaksRowsWhereTheyEnd) {
  SceneObject& grid = Make("Grid", top, {0, 0}, {250, 10});
  auto* layout = grid.Add<GridLayout>();
  layout->SetCellSize({80, 40});
  layout->SetSpacing({5, 5});
  grid.Add<ContentFitter>()->SetFit(Fit::Keep, Fit::Preferred);
  for (int i = 0; i < 5; ++i) MakeObject("Cell", &grid);
  Layout::RebuildNow(grid);
  // Three cells with two gaps take 80 * 3 + 5 * 2 = 250, just the width of the grid. Five cells
  // need two rows, which are 40 + 5 + 40 = 85 high.
  EXPECT_EQ(RectOf(grid).Size().y, 85);
  EXPECT_THAT(Across(grid), ElementsAre(std::pair(0, 80), std::pair(85, 80), std::pair(170, 80), std::pair(0, 80),
                                        std::pair(85, 80)));
}

TEST_F(LayoutTest, AGridWithAMostIsAsWideAsItsCells) {
  SceneObject& grid = Make("Grid", top, {0, 0}, {10, 10});
  auto* layout = grid.Add<GridLayout>();
  layout->SetCellSize({80, 40});
  SetField(*layout, "mostColumns", 3);
  grid.Add<ContentFitter>()->SetFit(Fit::Preferred, Fit::Preferred);
  // The first three cells widen one row. The fourth needs a second row, and the cells are then
  // spread as two by two, so the width goes back to 160 instead of staying at 240.
  for (const Vec2 size : {Vec2(80, 40), Vec2(160, 40), Vec2(240, 40), Vec2(160, 80)}) {
    MakeObject("Cell", &grid);
    Layout::RebuildNow(grid);
    EXPECT_EQ(RectOf(grid).Size(), size);
  }
}

TEST_F(LayoutTest, ThemeIsLegibleAndEasyToHit) {
  const Theme& theme = Theme::Get();
  // A unit is a thousandth of a world unit, so the distance in world units is also the number of
  // units in a thousandth of that distance.
  const float thousandth = theme.distance;  // in units
  UiText& text = widgets::MakeText(Make("Room", top, {0, 0}, {400, 100}), "Body");
  EXPECT_GE(text.PreferredSize(400).y, 24 * thousandth);
  for (SceneObject* control : {&widgets::MakeIconButton(top, "eye").Owner(), &widgets::MakeToggle(top, "").Owner(),
                               &widgets::MakeButton(top, "x").Owner()})
    EXPECT_GE(Layout::SizeOf(*control, Axis::Horizontal).minimum, 64 * thousandth) << control->Name();
}

}  // namespace
}  // namespace engine
