/*
 * Sizes and places nested rectangles, one axis after the other. For an axis, Run first measures
 * from the innermost objects outwards, then arranges from the root inwards, as a parent needs its
 * children's wishes and a child needs its parent's room. SizeOf merges what the components of an
 * object ask for; groups combine such sizes in Measure and place their children in Arrange. Each
 * group keeps its result and the room it was arranged in, per axis, so that unchanged branches can
 * be skipped. Setters report changes through Layout::Mark.
 */
#include "engine/ui/Layout.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/Theme.h"
#include "engine/ui/UserInterface.h"

namespace engine {

COMPONENT(LayoutElement, FIELD(minimum_), FIELD(preferred_), FIELD(flexible_), FIELD(isControl_), FIELD(ignored_))
FIELDS(LayoutGroup, FIELD(padding_), FIELD(alignment_))
FIELDS(LinearLayout, BASE(LayoutGroup), FIELD(spacing_), FIELD(sizeWidth_), FIELD(sizeHeight_), FIELD(expandWidth_),
       FIELD(expandHeight_))
COMPONENT(HorizontalLayout, BASE(LinearLayout))
COMPONENT(VerticalLayout, BASE(LinearLayout))
COMPONENT(GridLayout, BASE(LayoutGroup), FIELD(cellSize_), FIELD(spacing_), FIELD(columns_), FIELD(mostColumns_))
COMPONENT(ContentFitter, FIELD(width_), FIELD(height_))

bool FromText(std::string_view text, Margins& value) {
  // One number is for all sides; of two, the first is for left and right and the second for top
  // and bottom: "8 4" gives 8, 8, 4, 4. Parts that are no numbers are passed over. With another
  // count `value` stays as it was.
  std::vector<float> numbers;
  for (std::string_view part : Split(text, ' '))
    if (const std::optional<float> number = ParseFloat(part)) numbers.push_back(*number);
  switch (numbers.size()) {
    case 1:
      value = Margins::All(numbers[0]);
      return true;
    case 2:
      value = {numbers[0], numbers[0], numbers[1], numbers[1]};
      return true;
    case 4:
      value = {numbers[0], numbers[1], numbers[2], numbers[3]};
      return true;
    default:
      return false;
  }
}

// Writes the order in which FromText takes four numbers.
void AppendText(std::string& text, const Margins& value) {
  text += fmt::format("{} {} {} {}", value.left, value.right, value.top, value.bottom);
}

// The whole -------------------------------------------------------------------------------------

LayoutSize Layout::SizeOf(const SceneObject& object, Axis axis) {
  // The greatest minimum counts, whatever its priority. For the preferred and flexible sizes the
  // highest priority wins, equals give the greater value, and a negative value is no wish. A
  // preferred 100 at priority 0 and 60 at priority 1 give 60, unless a minimum is above that.
  LayoutSize result;
  // Kept apart for the two sizes, so that an element which sets just one of them leaves the other
  // to those of lower priority.
  int best[2] = {INT_MIN, INT_MIN};
  for (Component* component : object.Components()) {
    const auto* element = CastComponent<ILayoutElement>(component);
    if (!element || !component->IsEnabled()) continue;
    const LayoutSize size = element->SizeAlong(axis);
    const int priority = element->LayoutPriority();
    auto take = [&](int which, float value, float& into) {
      if (value < 0 || priority < best[which]) return;
      into = priority > best[which] ? value : std::max(into, value);
      best[which] = priority;
    };
    result.minimum = std::max(result.minimum, size.minimum);
    take(0, size.preferred, result.preferred);
    take(1, size.flexible, result.flexible);
  }
  // Arrange goes from the minimum up to the preferred size, which must therefore not be the
  // smaller one.
  result.preferred = std::max(result.preferred, result.minimum);
  return result;
}

namespace {

template <class Visit>
void EachShownChild(const SceneObject& object, Visit&& visit) {
  for (SceneObject* child : object.Children())
    if (child->IsActive()) visit(*child);
}

}  // namespace

// A group that nothing has changed in since its last layout is passed over with all below it, unless
// everything is asked for.
void Layout::MeasureBelow(SceneObject& object, Axis axis, bool everything) {
  auto* group = object.Get<LayoutGroup>();
  if (group && !everything && group->StateOf(axis).isMeasured) return;
  // Children come first, because the group's own measure is made from theirs.
  EachShownChild(object, [&](SceneObject& child) { MeasureBelow(child, axis, everything); });
  // The fresh State also resets arrangedIn, so a group that was measured anew does not pass for
  // arranged just because its room is the same.
  if (group) group->StateOf(axis) = {.size = group->Measure(axis), .isMeasured = true};
}

void Layout::ArrangeBelow(SceneObject& object, Axis axis, bool everything) {
  // The object gets its own size before its group reads it as the room for the children. This
  // fitter comes first, and the AspectFitter can then still change the result.
  if (auto* fitter = object.Get<ContentFitter>();
      fitter && fitter->IsEnabled() && fitter->FitAlong(axis) != Fit::Keep) {
    const LayoutSize size = SizeOf(object, axis);
    RectOf(object).SetSizeAlong(axis, fitter->FitAlong(axis) == Fit::Minimum ? size.minimum : size.preferred);
  }
  if (auto* fitter = object.Get<AspectFitter>(); fitter && fitter->IsEnabled()) fitter->Resize();
  if (auto* group = object.Get<LayoutGroup>(); group && group->IsEnabled()) {
    LayoutGroup::State& state = group->StateOf(axis);
    const float room = RectOf(object).Size()[static_cast<int>(axis)];
    // The same sizes in the same room give the same places, so the whole branch below is left as
    // it is.
    if (!everything && state.arrangedIn == room) return;
    group->Arrange(axis);
    state.arrangedIn = room;
  }
  EachShownChild(object, [&](SceneObject& child) { ArrangeBelow(child, axis, everything); });
}

void Layout::Run(SceneObject& root, bool everything) {
  // Heights come after widths: wrapped texts need theirs.
  const UserInterface::LayoutPass pass;
  for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    MeasureBelow(root, axis, everything);
    ArrangeBelow(root, axis, everything);
  }
}

void Layout::Finish() {
  // Without a user interface there is nothing to lay out, and none is made for it.
  if (UserInterface* ui = UserInterface::Existing()) ui->FinishLayout();
}

void Layout::Mark(SceneObject& object) {
  UserInterface::LayoutChanged(object);
}

// Elements and groups ---------------------------------------------------------------------------

LayoutSize LayoutElement::SizeAlong(Axis axis) const {
  const int i = static_cast<int>(axis);
  // A control is at least as large as the theme demands. For others -1 leaves the minimum that was
  // set.
  const Vec2 least = isControl_ ? Vec2(Theme::Get().targetWidth, Theme::Get().controlHeight) : Vec2(-1);
  return {std::max(minimum_[i], least[i]), preferred_[i], flexible_[i]};
}
void LayoutElement::SetMinimum(Vec2 size) {
  // Setting the same size again, even in each frame, asks for no new layout.
  if (std::exchange(minimum_, size) != size) Layout::Mark(Owner());
}
void LayoutElement::SetPreferred(Vec2 size) {
  if (std::exchange(preferred_, size) != size) Layout::Mark(Owner());
}
void LayoutElement::SetFlexible(Vec2 share) {
  if (std::exchange(flexible_, share) != share) Layout::Mark(Owner());
}
void LayoutElement::SetIgnored(bool ignored) {
  if (std::exchange(ignored_, ignored) != ignored) Layout::Mark(Owner());
}
// SizeOf and LayoutGroup::Children heed an element just while it is enabled, so switching it
// changes the layout around it.
void LayoutElement::OnEnable() {
  Layout::Mark(Owner());
}
void LayoutElement::OnDisable() {
  Layout::Mark(Owner());
}

void LayoutGroup::MarkChanged() {
  Layout::Mark(Owner());
}
void LayoutGroup::SetPadding(const Margins& padding) {
  padding_ = padding;
  MarkChanged();
}
void LayoutGroup::SetChildAlignment(Align alignment) {
  alignment_ = alignment;
  MarkChanged();
}
void LayoutGroup::OnEnable() {
  MarkChanged();
}
void LayoutGroup::OnDisable() {
  MarkChanged();
}

// The children that a group sizes and places. An ignored one is left where it is, but Layout still
// goes through it and lays out what is below.
std::vector<RectTransform*> LayoutGroup::Children() const {
  std::vector<RectTransform*> children;
  children.reserve(Owner().Children().size());
  for (SceneObject* child : Owner().Children()) {
    if (!child->IsActive()) continue;
    const auto* element = child->Get<LayoutElement>();
    if (element && element->IsEnabled() && element->IsIgnored()) continue;
    if (auto* rect = child->Get<RectTransform>()) children.push_back(rect);
  }
  return children;
}

namespace {
void PlaceChild(RectTransform& child, Axis axis, float start, float size) {
  // Vertical places count from the top edge downwards.
  child.SetInset(axis == Axis::Horizontal ? Edge::Left : Edge::Top, start, size);
}
}  // namespace

// Rows and columns ------------------------------------------------------------------------------

void LinearLayout::SetSpacing(float units) {
  spacing_ = units;
  MarkChanged();
}
void LinearLayout::SetExpands(bool width, bool height) {
  expandWidth_ = width, expandHeight_ = height;
  MarkChanged();
}

LayoutSize LinearLayout::ChildSize(const RectTransform& child, Axis axis) const {
  LayoutSize size;
  if (SizesChildren(axis)) {
    size = Layout::SizeOf(child.Owner(), axis);
  } else {
    // A child that the layout does not size counts with the size it has now, which can be neither
    // squeezed nor stretched.
    size.minimum = size.preferred = child.Size()[static_cast<int>(axis)];
  }
  // Expanding gives a child at least one share of the spare room; a child that asks for 3 keeps
  // its 3.
  if (Expands(axis)) size.flexible = std::max(size.flexible, 1.0f);
  return size;
}

LayoutSize LinearLayout::Measure(Axis axis) {
  LayoutSize total;
  // Arrange works from this list, so it needs a Measure of the same axis before it, and finds the
  // children in the same order.
  std::vector<Child>& children = measured_[static_cast<int>(axis)];
  children.clear();
  for (RectTransform* child : Children()) children.push_back({child, ChildSize(*child, axis)});
  for (const auto& [child, size] : children) {
    // Sizes add up along the layout, while across it the largest one decides.
    if (axis == main_) {
      total.minimum += size.minimum;
      total.preferred += size.preferred;
      total.flexible += size.flexible;
    } else {
      total.minimum = std::max(total.minimum, size.minimum);
      total.preferred = std::max(total.preferred, size.preferred);
      total.flexible = std::max(total.flexible, size.flexible);
    }
  }
  float extra = Padding().Along(axis);
  // Spacing lies between children alone: three of 50 with spacing 10 and padding 5 on both sides
  // need 150 + 20 + 10 = 180.
  if (axis == main_ && !children.empty()) extra += spacing_ * static_cast<float>(children.size() - 1);
  total.minimum += extra;
  total.preferred += extra;
  return total;
}

void LinearLayout::Arrange(Axis axis) {
  const int i = static_cast<int>(axis);
  const float room = Owner().Get<RectTransform>()->Size()[i];
  const float before = axis == Axis::Horizontal ? Padding().left : Padding().top;
  const float fraction = FractionOf(ChildAlignment(), axis);

  if (axis != main_) {
    const float inner = room - Padding().Along(axis);
    for (const auto& [child, wanted] : measured_[i]) {
      // The child may have gone since it was measured.
      if (!child) continue;
      // Across the layout, a flexible child fills the inner room and another takes its preferred
      // size as far as it fits. The minimum holds even if it sticks out: with 100 inside, a
      // minimum of 120 and a preferred 140 give 120.
      float size = wanted.preferred;
      if (SizesChildren(axis))
        size = std::max(wanted.minimum, wanted.flexible > 0 ? inner : std::min(inner, wanted.preferred));
      PlaceChild(*child, axis, before + (inner - size) * fraction, size);
    }
    return;
  }

  const LayoutSize total = SizeAlong(axis);
  const float spare = room - total.preferred;
  // 1 means that the preferred sizes fit and 0 that just the minimums do. A minimum of 100 and a
  // preferred 200 in a room of 150 give 0.5, so children get the size halfway between their own
  // two. Equal totals would divide by zero and count as 1.
  const float shortage = total.preferred > total.minimum
                             ? glm::clamp((room - total.minimum) / (total.preferred - total.minimum), 0.0f, 1.0f)
                             : 1.0f;
  // A spare 60 for children with 1 and 2 shares gives them 20 and 40 more.
  const float perShare = spare > 0 && total.flexible > 0 ? spare / total.flexible : 0;
  // When no child takes the spare room, the alignment shifts the whole row instead.
  float at = before + (spare > 0 && total.flexible == 0 ? spare * fraction : 0);
  for (const auto& [child, wanted] : measured_[i]) {
    if (!child) continue;
    const float slot = glm::mix(wanted.minimum, wanted.preferred, shortage) + wanted.flexible * perShare;
    // A child that is not sized keeps its size, and the alignment places it within its slot.
    const float size = SizesChildren(axis) ? slot : wanted.preferred;
    PlaceChild(*child, axis, at + (slot - size) * fraction, size);
    at += slot + spacing_;
  }
}

// Grids -----------------------------------------------------------------------------------------

void GridLayout::SetCellSize(Vec2 size) {
  if (std::exchange(cellSize_, size) != size) MarkChanged();
}
void GridLayout::SetSpacing(Vec2 spacing) {
  spacing_ = spacing;
  MarkChanged();
}

int GridLayout::ColumnsIn(float width, int cells) const {
  if (columns_ > 0) return columns_;
  if (mostColumns_ > 0) {
    // Cells are spread evenly over the fewest rows that suffice. Five cells with at most 4 columns
    // need 2 rows and so get 3 columns: rows of 3 and 2, not 4 and 1.
    const int rows = std::max((cells + mostColumns_ - 1) / mostColumns_, 1);
    return std::max((cells + rows - 1) / rows, 1);
  }
  const float step = cellSize_.x + spacing_.x;
  // The last column needs no spacing after it, so one spacing is added to the room: cells of 50
  // with spacing 10 in 170 give 180 / 60 = 3. The small addition keeps an exact fit from being
  // rounded down.
  const float inner = width - Padding().Along(Axis::Horizontal) + spacing_.x + 0.001f;
  // At least one column, since callers divide by the result. A step of 0 would divide by zero
  // here, so it puts the cells in one row.
  return step > 0 ? glm::clamp(static_cast<int>(inner / step), 1, std::max(cells, 1)) : std::max(cells, 1);
}

LayoutSize GridLayout::Measure(Axis axis) {
  const int cells = static_cast<int>(Children().size());
  const int i = static_cast<int>(axis);
  auto room = [&](int count) {
    return Padding().Along(axis) + static_cast<float>(count) * (cellSize_[i] + spacing_[i]) -
           (count > 0 ? spacing_[i] : 0);
  };
  if (axis == Axis::Horizontal) {
    if (columns_ > 0 || mostColumns_ > 0) {
      // The width of 0 is not read, because one of the two column counts is set.
      const float width = room(columns_ > 0 ? columns_ : std::min(cells, ColumnsIn(0, cells)));
      return {width, width, 0};
    }
    // The width is still open here, so the grid asks for a square, 4 columns for 10 cells, and can
    // do with a single column.
    const int square = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(cells))));
    return {room(std::min(cells, 1)), room(square), 0};
  }
  // Run has arranged the widths before it measures heights, so this is the width that Arrange will
  // see, and both get the same columns.
  const int columns = ColumnsIn(Owner().Get<RectTransform>()->Size().x, cells);
  // Rounded up, so that a row begun counts: 7 cells in 3 columns make 3 rows.
  const float height = room((cells + columns - 1) / columns);
  return {height, height, 0};
}

void GridLayout::Arrange(Axis axis) {
  const std::vector<RectTransform*> children = Children();
  const int cells = static_cast<int>(children.size());
  if (cells == 0) return;
  const Vec2 size = Owner().Get<RectTransform>()->Size();
  const int columns = ColumnsIn(size.x, cells);
  // With fewer cells than columns just the filled ones count, so that the alignment moves what is
  // seen.
  const int used = axis == Axis::Horizontal ? std::min(columns, cells) : (cells + columns - 1) / columns;
  const int i = static_cast<int>(axis);
  const float step = cellSize_[i] + spacing_[i];
  // The steps hold one spacing too many, which is given back: three cells of 50 with spacing 10 in
  // 200 leave 200 - 180 + 10 = 30.
  const float spare = size[i] - Padding().Along(axis) - static_cast<float>(used) * step + spacing_[i];
  const float start =
      (axis == Axis::Horizontal ? Padding().left : Padding().top) + spare * FractionOf(ChildAlignment(), axis);
  for (int cell = 0; cell < cells; ++cell) {
    // Cells fill row after row: with 3 columns, cell 4 goes to column 1 of row 1, counted from 0.
    const int place = axis == Axis::Horizontal ? cell % columns : cell / columns;
    PlaceChild(*children[cell], axis, start + static_cast<float>(place) * step, cellSize_[i]);
  }
}

void ContentFitter::SetFit(Fit width, Fit height) {
  width_ = width, height_ = height;
  // The size itself is set in Layout::ArrangeBelow, which reads the two fits.
  Layout::Mark(Owner());
}
void ContentFitter::OnEnable() {
  Layout::Mark(Owner());
}

}  // namespace engine
