#pragma once

#include "engine/ui/RectTransform.h"

namespace engine {

// The size that something needs along an axis, in units. `flexible` is its share of the remaining space.
struct LayoutSize {
  float minimum = 0, preferred = 0, flexible = 0;
};

// Implemented by components that have a size of their own: texts, images, layouts, LayoutElement. If an object has
// several, the largest minimum counts, and of the other sizes the largest among those with the highest priority.
struct ILayoutElement {
  virtual ~ILayoutElement() = default;
  virtual LayoutSize SizeAlong(Axis axis) const = 0;  // negative values are ignored
  virtual int LayoutPriority() const { return 0; }
};

class Layout {
 public:
  // Lays out everything below the rectangle at once, inactive panels too. Otherwise changes are laid
  // out before the frame is drawn.
  static void RebuildNow(SceneObject& root) { Run(root, true); }
  static void RebuildNow(RectTransform& root) { Run(root.Owner(), true); }
  // Lays out at once what would be laid out at the end of the frame, so that positions can be read.
  static void Finish();
  // Its sizes or children have changed.
  static void Mark(SceneObject& object);
  static LayoutSize SizeOf(const SceneObject& object, Axis axis);

 private:
  friend class UserInterface;
  static void Run(SceneObject& root, bool everything);
  static void MeasureBelow(SceneObject& object, Axis axis, bool everything);
  static void ArrangeBelow(SceneObject& object, Axis axis, bool everything);
};

// Sizes for an object that override those of its graphics and layout. Negative ones are not set.
class LayoutElement : public Component, public ILayoutElement {
  RECORD(LayoutElement);

 public:
  using Requires = Companions<RectTransform>;
  Vec2 Minimum() const { return minimum_; }
  void SetMinimum(Vec2 size);
  Vec2 Preferred() const { return preferred_; }
  void SetPreferred(Vec2 size);
  float PreferredHeight() const { return preferred_.y; }
  void SetPreferredHeight(float height) { SetPreferred({preferred_.x, height}); }
  void SetFlexible(Vec2 share);
  bool IsIgnored() const { return ignored_; }  // layouts leave it alone, and it takes no room
  void SetIgnored(bool ignored);

  LayoutSize SizeAlong(Axis axis) const override;
  int LayoutPriority() const override { return 1; }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Vec2 minimum_{-1};
  Vec2 preferred_{-1};
  Vec2 flexible_{-1};
  bool isControl_ = false;  // at least as large as the theme wants what is pressed to be
  bool ignored_ = false;
};

// As a text one number for all sides, two for the sides and for top and bottom, or all four.
struct Margins {
  float left = 0, right = 0, top = 0, bottom = 0;
  static Margins All(float each) { return {each, each, each, each}; }
  float Along(Axis axis) const { return axis == Axis::Horizontal ? left + right : top + bottom; }
};
bool FromText(std::string_view text, Margins& value);
void AppendText(std::string& text, const Margins& value);

enum class Align : uint8_t {
  TopLeft,
  Top,
  TopRight,
  Left,
  Centre,
  Right,
  BottomLeft,
  Bottom,
  BottomRight,
};
ENUM_NAMES(Align, TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight)
// 0 at the left or top, 0.5 in the middle, 1 at the right or bottom.
inline float FractionOf(Align align, Axis axis) {
  const int place = static_cast<int>(align);
  return static_cast<float>(axis == Axis::Horizontal ? place % 3 : place / 3) * 0.5f;
}

// Places its active children, in sibling order; hidden and ignored ones take no room. A disabled
// layout leaves everything where it is.
class LayoutGroup : public Component, public ILayoutElement {
  RECORD(LayoutGroup);

 public:
  using Requires = Companions<RectTransform>;
  const Margins& Padding() const { return padding_; }
  void SetPadding(const Margins& padding);
  Align ChildAlignment() const { return alignment_; }
  void SetChildAlignment(Align alignment);

  LayoutSize SizeAlong(Axis axis) const override { return states_[static_cast<int>(axis)].size; }

 protected:
  friend class Layout;
  friend class UserInterface;
  void OnEnable() override;
  void OnDisable() override;
  virtual LayoutSize Measure(Axis axis) = 0;  // the children have been measured
  virtual void Arrange(Axis axis) = 0;
  std::vector<RectTransform*> Children() const;
  void MarkChanged();

 private:
  Margins padding_;
  Align alignment_ = Align::TopLeft;
  struct State {  // along an axis, since something has changed
    LayoutSize size;
    bool isMeasured = false;
    float arrangedIn = -1;
  };
  State& StateOf(Axis axis) { return states_[static_cast<int>(axis)]; }
  State states_[2];
};

// A row or column. Children get the size they prefer, less when room is short, down to their
// minimum; what is left over goes to flexible ones, or to all when `expand` is set.
class LinearLayout : public LayoutGroup {
  RECORD(LinearLayout);

 public:
  float Spacing() const { return spacing_; }
  void SetSpacing(float units);
  // Else they keep the size they have.
  bool SizesChildren(Axis axis) const { return axis == Axis::Horizontal ? sizeWidth_ : sizeHeight_; }
  bool Expands(Axis axis) const { return axis == Axis::Horizontal ? expandWidth_ : expandHeight_; }
  void SetExpands(bool width, bool height);

 protected:
  explicit LinearLayout(Axis main) : main_(main) {}
  LayoutSize Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  LayoutSize ChildSize(const RectTransform& child, Axis axis) const;
  struct Child {
    Ref<RectTransform> rect;
    LayoutSize size;
  };
  std::vector<Child> measured_[2];  // along each axis
  const Axis main_;
  float spacing_ = 0;
  bool sizeWidth_ = true, sizeHeight_ = true;
  bool expandWidth_ = false, expandHeight_ = false;
};

class HorizontalLayout : public LinearLayout {
  RECORD(HorizontalLayout);

 public:
  HorizontalLayout() : LinearLayout(Axis::Horizontal) {}
};

class VerticalLayout : public LinearLayout {
  RECORD(VerticalLayout);

 public:
  VerticalLayout() : LinearLayout(Axis::Vertical) {}
};

// Cells of one size, row by row.
class GridLayout : public LayoutGroup {
  RECORD(GridLayout);

 public:
  Vec2 CellSize() const { return cellSize_; }
  void SetCellSize(Vec2 size);
  Vec2 Spacing() const { return spacing_; }
  void SetSpacing(Vec2 spacing);

 protected:
  LayoutSize Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  int ColumnsIn(float width, int cells) const;
  Vec2 cellSize_{100};
  Vec2 spacing_{0};
  int columns_ = 0;      // 0: as many as fit
  int mostColumns_ = 0;  // if set, the grid is as wide as its cells, and has more than one row only beyond this many
};

enum class Fit : uint8_t { Keep, Minimum, Preferred };
ENUM_NAMES(Fit, Keep, Minimum, Preferred)

// Gives its rectangle the size that its content needs.
class ContentFitter : public Component {
  RECORD(ContentFitter);

 public:
  using Requires = Companions<RectTransform>;
  Fit FitAlong(Axis axis) const { return axis == Axis::Horizontal ? width_ : height_; }
  void SetFit(Fit width, Fit height);

 protected:
  void OnEnable() override;

 private:
  Fit width_ = Fit::Keep;
  Fit height_ = Fit::Keep;
};

}  // namespace engine
